import { spawn, spawnSync } from 'node:child_process';
import { createTurns } from '../turns';

export interface FirstLook {
  /** null where the file doesn't say, as in a browser's recording. */
  duration_s: number | null;
}

/** What a look into a video may take of the processor; on a busy machine that lasts longer. */
const WORK_SECONDS = 20;
/** Whoever sent the video waits no longer than a minute. */
const LIMIT_MS = 50_000;
/** Pixels of one frame: the largest that phones film have 33 million. Many frames are held at once. */
const MOST_POINTS = 36_000_000;
let found: boolean | undefined;

/** Whether videos can be cut and looked into on this machine. */
export function hasFfmpeg(): boolean {
  found ??= spawnSync('ffmpeg', ['-version'], { stdio: 'ignore' }).status === 0;
  return found;
}

interface Bounds {
  /** For work that takes longer than reading a length or taking the first picture. */
  limitMs?: number;
  signal?: AbortSignal;
}

/** Runs ffmpeg with a list of arguments, never through a shell. Answers what it reported. */
export function runFfmpeg(args: string[], { limitMs, signal }: Bounds = {}): Promise<string> {
  // A file of a few bytes can name a size that takes gigabytes.
  const bounded = args.flatMap((arg) => (arg === '-i' ? ['-max_pixels', `${MOST_POINTS}`, arg] : [arg]));
  return new Promise((resolve, reject) => {
    const work = limitMs === undefined ? ['-timelimit', `${WORK_SECONDS}`] : [];
    const child = spawn('ffmpeg', ['-hide_banner', '-nostdin', '-y', ...work, ...bounded], {
      stdio: ['ignore', 'ignore', 'pipe'],
      timeout: limitMs ?? LIMIT_MS,
      killSignal: 'SIGKILL',
      signal,
    });
    let report = '';
    child.stderr.setEncoding('utf8').on('data', (text: string) => (report = (report + text).slice(-100_000)));
    child.on('error', reject);
    child.on('close', (code) => {
      if (code === 0) resolve(report);
      else reject(new Error(`ffmpeg ended with ${code}: ${report.slice(-500)}`));
    });
  });
}

/** Each run may need hundreds of megabytes. One is kept for others than who has sent many videos. */
const inTurn = createTurns(3, 2);

/** Writes the first picture of somebody's video as a JPEG. */
export async function takePoster(
  video: string,
  poster: string,
  whose: string,
  signal?: AbortSignal,
): Promise<FirstLook> {
  // With more threads, frames that nobody asked for would be worked on ahead, and held.
  const one = ['-threads', '1', '-i', video, '-frames:v', '1'];
  const args = [...one, '-q:v', '3', '-f', 'image2', poster];
  const report = await inTurn(() => runFfmpeg(args, { signal }), whose, signal);
  return { duration_s: lengthIn(report) };
}

/** What a report says of the length of the first file, in seconds. */
export function lengthIn(report: string): number | null {
  const time = /Duration: (\d+):(\d+):([\d.]+)/.exec(report);
  return time && Number(time[1]) * 3600 + Number(time[2]) * 60 + Number(time[3]);
}
