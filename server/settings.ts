import { existsSync } from 'node:fs';
import { delimiter, isAbsolute, join, resolve } from 'node:path';
import type { IceServer } from '#/contract/services';

/** How this server runs. Each field but the folders has a default that is safe on any machine. */
export interface Settings {
  /** 127.0.0.1 answers this machine only; 0.0.0.0 opens the server to the local network. */
  host: string;
  /** 0 takes any free port. */
  port: number;
  /** The database and the uploaded files. */
  data: string;
  /** The built web client. */
  web: string;
  /** Largest single file that is taken, in bytes. */
  uploadLimit: number;
  /** Relays that calls may go through. */
  relays: IceServer[];
  /** Command that prints the timed words of a sound file as JSON; null when there is no recogniser. */
  captions: string | null;
  /** Whom escalated child-safety reports are for. */
  safetyEmail: string;
  /** How long a call rings. */
  ringSeconds: number;
  /** How fast the stages of a new voice post pass; 1 is the pace meant for people. */
  processingPace: number;
  /** Whoever stands still for so long in the middle of a call or of its answer is cut off. */
  stalledSeconds: number;
}

/** A sentence for whoever started the server; no stack trace helps them. */
export class StartError extends Error {}

/** Ends a program that couldn't start. */
export function failToStart(error: unknown): never {
  console.error(error instanceof StartError ? error.message : error);
  process.exit(1);
}

const ROOT = resolve(__dirname, '..');
const MEGABYTE = 1024 * 1024;

export const DEFAULTS: Settings = {
  host: '127.0.0.1',
  port: 8787,
  data: join(ROOT, 'data'),
  web: join(ROOT, 'dist'),
  uploadLimit: 101 * MEGABYTE,
  relays: [],
  captions: null,
  safetyEmail: '',
  ringSeconds: 45,
  processingPace: 1,
  stalledSeconds: 30,
};

export function readSettings(env: Record<string, string | undefined>): Settings {
  const set = (name: string) => env[name]?.trim() || null;
  const number = (name: string, fallback: number, least: number, most: number, whole = true) => {
    const text = set(name);
    if (text === null) return fallback;
    const value = Number(text);
    if (value >= least && value <= most && (!whole || Number.isInteger(value))) return value;
    throw new StartError(
      `${name} must be a ${whole ? 'whole ' : ''}number from ${least} to ${most}, not "${text}".`,
    );
  };
  const folder = (name: string, fallback: string) => {
    const text = set(name);
    if (text === null) return fallback;
    return isAbsolute(text) ? text : resolve(ROOT, text);
  };
  return {
    host: set('KIVO_HOST') ?? DEFAULTS.host,
    port: number('KIVO_PORT', DEFAULTS.port, 0, 65_535),
    data: folder('KIVO_DATA', DEFAULTS.data),
    web: folder('KIVO_WEB', DEFAULTS.web),
    uploadLimit: number('KIVO_UPLOAD_MB', DEFAULTS.uploadLimit / MEGABYTE, 1, 2048) * MEGABYTE,
    relays: readRelays(set('KIVO_RELAYS')),
    captions: readCommand('KIVO_CAPTIONS', set('KIVO_CAPTIONS')),
    safetyEmail: set('KIVO_SAFETY_EMAIL') ?? '',
    ringSeconds: number('KIVO_RING_SECONDS', DEFAULTS.ringSeconds, 1, 600),
    processingPace: number('KIVO_PROCESSING_PACE', DEFAULTS.processingPace, 0.1, 1000, false),
    stalledSeconds: DEFAULTS.stalledSeconds,
  };
}

function readRelays(text: string | null): IceServer[] {
  if (text === null) return [];
  try {
    const value: unknown = JSON.parse(text);
    if (Array.isArray(value) && value.every(isRelay)) return value;
  } catch {
    // The error below says what is wanted.
  }
  throw new StartError('KIVO_RELAYS must be a JSON list of relay records, each with its "urls".');
}

function isRelay(entry: Partial<IceServer> | null): entry is IceServer {
  const urls = [entry?.urls].flat();
  return urls.length > 0 && urls.every((url) => /^(stun|turn)s?:./.test(String(url)));
}

/** The command itself is not run: it may take its time, or want a file. */
function readCommand(setting: string, text: string | null): string | null {
  const program = text?.split(/\s+/)[0];
  if (!program) return null;
  const folders = /[\\/]/.test(program) ? [''] : (process.env.PATH ?? '').split(delimiter);
  const names = [program, `${program}.exe`];
  const isThere = folders.some((folder: string) => names.some((name) => existsSync(join(folder, name))));
  if (isThere) return text;
  throw new StartError(`${setting} begins with "${program}", which is no program on this machine.`);
}
