import * as kv from '#/platform/kv';
import { watchOtherTabs } from '#/platform/otherTabs';
import { accountTag } from './accountTag';
import { CACHE_KEYS } from './cacheKeys';
import { isOver } from './sessionEnd';
import { withoutMediaSecrets } from './withoutMediaSecrets';

/**
 * The lists that are kept, each with the number of its form. Whoever changes what records of a list hold gives it the
 * next number: a phone that is updated would else draw records that lack a field, and fail at every start.
 */
const FORMS = { face: 1, home: 1, 'voice-queue': 1, moments: 1, chats: 1 };

export type SnapName = keyof typeof FORMS;

/** A list as it was last seen, painted at the next start until the fresh one is there. */
interface SnapEntry {
  at: number;
  form?: number;
  v: unknown;
}

const KEY = CACHE_KEYS.snaps;
const KEPT = 24;
const SAVE_AFTER_MS = 1_200;
const SIX_HOURS_MS = 21_600_000;

/** null marks what was taken out, so that a later load doesn't bring it back. */
const entries = new Map<string, SnapEntry | null>();
/** Lists that were changed here and not stored since: of the others, another tab has newer ones. */
const changed = new Set<string>();
const changedElsewhere = watchOtherTabs(KEY);
let loading: Promise<void> | null = null;
let loaded = false;
let saving: ReturnType<typeof setTimeout> | undefined;

/** The caller knows what it put under the name. A maximum age of 0 takes any. */
export function getSnap<T>(
  token: string | null | undefined,
  name: SnapName,
  maxAgeMs = SIX_HOURS_MS,
): T | null {
  void snapsLoaded();
  const entry = entries.get(keyOf(token, name));
  if (!entry?.v || entry.form !== FORMS[name] || (maxAgeMs !== 0 && Date.now() - entry.at > maxAgeMs))
    return null;
  return entry.v as T;
}

export function putSnap(token: string | null | undefined, name: SnapName, value: unknown): void {
  if (!token || isOver(token)) return;
  change(keyOf(token, name), value == null ? null : { at: Date.now(), form: FORMS[name], v: value });
  clearTimeout(saving);
  saving = setTimeout(() => void save(), SAVE_AFTER_MS);
}

/** Drops the lists of a session that is over. */
export function forgetSnaps(token: string): void {
  for (const name of Object.keys(FORMS)) change(keyOf(token, name as SnapName), null);
  clearTimeout(saving);
  void save();
}

function change(key: string, entry: SnapEntry | null): void {
  entries.set(key, entry);
  changed.add(key);
}

export function snapsLoaded(): Promise<void> {
  return (loading ??= load());
}

export function snapsReady(): boolean {
  return loaded;
}

async function load(): Promise<void> {
  await takeStored();
  loaded = true;
}

async function takeStored(): Promise<void> {
  try {
    const stored = JSON.parse((await kv.get(KEY)) ?? '{}') as Record<string, SnapEntry | null>;
    for (const key of entries.keys()) if (!changed.has(key)) entries.delete(key);
    for (const [key, entry] of Object.entries(stored)) if (!changed.has(key)) entries.set(key, entry);
  } catch {
    // Nothing to paint with; the lists come from the server.
  }
}

async function save(): Promise<void> {
  await snapsLoaded();
  if (changedElsewhere()) await takeStored();
  changed.clear();
  const newest = [...entries]
    .filter((pair): pair is [string, SnapEntry] => pair[1] !== null)
    .sort(([, a], [, b]) => (b.at || 0) - (a.at || 0))
    .slice(0, KEPT);
  try {
    await kv.set(KEY, JSON.stringify(Object.fromEntries(newest), withoutMediaSecrets));
  } catch {
    // Tried again after the next change.
  }
}

function keyOf(token: string | null | undefined, name: SnapName): string {
  return `${accountTag(token)}|${name}`;
}
