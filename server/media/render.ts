import type { StoredPiece } from '#/contract/overlays';
import { lengthIn, runFfmpeg } from './video';

/** What is left of a video, in playing order, and whether its sound is off. */
export interface Cut {
  segments: StoredPiece[];
  mute: boolean;
}

interface Piece {
  start: number;
  end: number;
  volume: number;
  speed: number;
}

/** A stretch of the source that is read once, for pieces that follow each other in it. */
interface Stretch {
  start: number;
  end: number;
}

const LIMIT_MS = 15 * 60_000;
const FRAMES = 30;
const LARGEST_SIDE = 1920;
/** Pieces that begin this close to the end hold no picture. */
const LAST_MOMENT = 0.05;

/** Writes an MP4 file with the kept pieces one after another, each at its volume and speed. */
export async function renderCut(source: string, cut: Cut, to: string, signal?: AbortSignal): Promise<void> {
  const report = await runFfmpeg(['-i', source, '-map', '0:v:0', '-frames:v', '1', '-f', 'null', '-']);
  const length = lengthIn(report) ?? Infinity;
  const hasSound = !cut.mute && /Stream #0:.*: Audio:/.test(report);
  const pieces = cut.segments
    .map(toPiece)
    .filter(({ start }) => start < length - LAST_MOMENT)
    .map((piece) => ({ ...piece, end: Math.min(piece.end, length) }));
  if (pieces.length === 0) throw new Error('nothing of the video is left');
  // Other pictures may not fit into an MP4 file, as those of some cameras.
  const fits = /Input #0, mov[^]*Video: (h264|hevc)/.test(report);
  const isKept = !hasSound && fits && isWhole(pieces, length);
  const args = isKept ? silenced(source) : cutUp(source, pieces, hasSound);
  // Fails where nothing but sound is left, which may go on after the last picture.
  const whole = ['-abort_on', 'empty_output_stream', '-movflags', '+faststart', '-f', 'mp4', to];
  await runFfmpeg([...args, ...whole], { limitMs: LIMIT_MS, signal });
}

function toPiece([start, end, volume = 1, speed = 1]: StoredPiece): Piece {
  return { start, end, volume, speed: speed > 0 ? speed : 1 };
}

function isWhole(pieces: Piece[], length: number): boolean {
  const [first, ...others] = pieces;
  return (
    first !== undefined &&
    others.length === 0 &&
    first.start <= LAST_MOMENT &&
    first.end >= length - LAST_MOMENT &&
    first.speed === 1
  );
}

/** The pictures stay as they are, which takes no time. */
function silenced(source: string): string[] {
  return ['-i', source, '-map', '0:v:0', '-c', 'copy'];
}

function cutUp(source: string, pieces: Piece[], hasSound: boolean): string[] {
  const stretches: Stretch[] = [];
  const chains = pieces.map((piece, index) => {
    const last = stretches.at(-1);
    // A piece from before the last one is read apart, or all between them would have to be held in memory.
    const stretch = last && piece.start >= last.end ? last : { start: piece.start, end: piece.end };
    if (stretch !== last) stretches.push(stretch);
    stretch.end = piece.end;
    return chainsOf(piece, index, stretches.length - 1, stretch.start, hasSound);
  });
  const labels = pieces.map((_, index) => (hasSound ? `[v${index}][a${index}]` : `[v${index}]`)).join('');
  const joined = `${labels}concat=n=${pieces.length}:v=1:a=${hasSound ? 1 : 0}[v]${hasSound ? '[a]' : ''}`;
  // Frames are decoded ahead on every thread, and held: side by side that takes gigabytes.
  const threads = stretches.length > 1 ? ['-threads', '1'] : [];
  const read = ({ start, end }: Stretch) => ['-ss', `${start}`, '-t', `${end - start}`, '-i', source];
  return [
    ...stretches.flatMap((stretch) => [...threads, ...read(stretch)]),
    '-filter_complex',
    [...chains, joined].join(';'),
    '-map',
    '[v]',
    ...(hasSound ? ['-map', '[a]', '-c:a', 'aac', '-b:a', '160k'] : []),
    '-c:v',
    'libx264',
    '-preset',
    'veryfast',
    '-crf',
    '21',
  ];
}

function chainsOf(
  { start, end, volume, speed }: Piece,
  index: number,
  input: number,
  from: number,
  hasSound: boolean,
) {
  const range = `start=${start - from}:end=${end - from}`;
  const size = `min(${LARGEST_SIDE},iw)':h='min(${LARGEST_SIDE},ih)`;
  const pictures = [
    `[${input}:v:0]trim=${range}`,
    `setpts=(PTS-${start - from}/TB)/${speed}`,
    // Where pictures begin late, the first one is held. At the end of the source the last one may be, for too long.
    `fps=${FRAMES}:start_time=0`,
    `trim=duration=${(end - start) / speed}`,
    `scale=w='${size}':force_original_aspect_ratio=decrease:force_divisible_by=2`,
    'setsar=1',
    `format=yuv420p[v${index}]`,
  ];
  if (!hasSound) return pictures.join(',');
  const sound = [
    `[${input}:a:0]atrim=${range}`,
    `asetpts=PTS-${start - from}/TB`,
    // Sound that begins late or ends early is filled up with silence, or the pieces would slip apart.
    'aresample=48000:async=1:first_pts=0',
    `apad=whole_dur=${end - start}`,
    'asetpts=N/SR/TB',
    ...tempos(speed).map((tempo) => `atempo=${tempo}`),
    `volume=${volume}`,
    `aformat=channel_layouts=stereo[a${index}]`,
  ];
  return `${pictures.join(',')};${sound.join(',')}`;
}

/** One step of the filter changes the speed by no more than a factor of two without losing sound. */
function tempos(speed: number): number[] {
  if (speed > 2) return [2, ...tempos(speed / 2)];
  if (speed < 0.5) return [0.5, ...tempos(speed / 0.5)];
  return speed === 1 ? [] : [speed];
}
