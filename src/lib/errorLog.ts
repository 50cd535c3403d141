import { onUncaughtError } from '#/platform/errors';
import * as kv from '#/platform/kv';
import { createQueue } from './queue';

const KEY = 'kivo.errors';
const SEPARATOR = '\n=====\n';
const KEPT = 5;
const STACK_LINES = 6;

const inTurn = createQueue();

/** Errors that nobody caught don't end the app. The last of them stay on the phone for whoever looks into it. */
export function keepErrorLog(): void {
  try {
    onUncaughtError((error, fatal) => void logError(error, fatal));
  } catch {
    // The app does without the log.
  }
}

/** Entries are written one after the other, so that errors of the same moment all find their place. */
export function logError(error: unknown, fatal: boolean): Promise<void> {
  const at = new Date();
  return inTurn(() => append(entryOf(error, fatal, at))).catch(() => undefined);
}

async function append(entry: string): Promise<void> {
  const held = ((await kv.get(KEY)) ?? '').split(SEPARATOR).filter(Boolean);
  await kv.set(KEY, [...held.slice(1 - KEPT), entry].join(SEPARATOR));
}

function entryOf(error: unknown, fatal: boolean, at: Date): string {
  const { message, stack } = (error ?? {}) as Partial<Error>;
  const lines = String(stack ?? '').split('\n');
  return `${at.toISOString()} ${fatal ? 'FATAL ' : ''}${message || String(error)}\n${lines.slice(0, STACK_LINES).join('\n')}`;
}
