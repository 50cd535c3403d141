import { loadServerUrl } from '#/config';
import type { PushData } from '#/contract/events';
import { initE2EE, me } from '#/crypto/state';
import { activity } from '#/platform/appState';
import * as kv from '#/platform/kv';
import { hidePushes } from '#/platform/push';
import { isTaskDefined, isTaskRegistered, type TaskInput } from '#/platform/tasks';
import { loadSession } from '#/sessionStore';
import { social } from '#/social';
import { reportTiming } from '../sendTiming';
import {
  cacheIncomingDm,
  flushThreadCache,
  groupThreadKey,
  onThreadCacheLoaded,
  putThreadCache,
} from '../chat/threadCache';
import { BG_NOTIF_TASK, bgPushRefused } from './bgTask';
import { isLeaving, loadGoodbyes, sayGoodbyes } from './goodbyes';

const TRACE_KEY = 'kivo.bgtrace';
const TRACE_LENGTH = 30;
const BUDGET_MS = 20_000;
const CACHE_WAIT_MS = 4000;
const GROUP_MESSAGES = 40;
const DEEPEST = 4;
const WRAPPERS = ['data', 'dataString', 'body', 'notification', 'request', 'content'];

/** How far a run came; the server's operators read these numbers. */
const STAGE = { started: 1, found: 2, mine: 3, cacheReady: 4, cached: 5, notMine: 7, unknown: 8, failed: 9 };

interface TraceEntry {
  at: number;
  st: number;
  ms?: number;
  app?: number;
}

/** Puts the message of a push that came while the app was closed where the chats open from. */
export async function runBgPush({ data, error }: TaskInput): Promise<void> {
  await trace(STAGE.started, { app: appState() });
  let patience: ReturnType<typeof setTimeout> | undefined;
  let ended = false;
  const note = async (st: number, ms: number) => (ended ? undefined : trace(st, { ms }));
  try {
    if (error) return await trace(STAGE.failed);
    const push = payloadOf(data);
    if (!push) return await trace(STAGE.unknown);
    await trace(STAGE.found);
    await Promise.race([
      cachePush(push, note),
      new Promise<void>((end) => (patience = setTimeout(end, BUDGET_MS))),
    ]);
  } catch {
    await trace(STAGE.failed);
  } finally {
    ended = true;
    clearTimeout(patience);
  }
}

/** Tells the server how the last runs went, and whether the system knows the task. */
export async function sendBgTrace(token: string): Promise<void> {
  try {
    const entries = await readTrace();
    await kv.remove(TRACE_KEY);
    for (const { at, st, ms = 0, app = 0 } of entries) {
      reportTiming(token, 'bgtrace', { st, agoS: Math.round((Date.now() - at) / 1000), ms, app });
    }
    const reg = await isTaskRegistered(BG_NOTIF_TASK).then(Number, () => -1);
    const defined = Number(isTaskDefined(BG_NOTIF_TASK));
    reportTiming(token, 'bgreg', { reg, defined, regErr: Number(bgPushRefused()) });
  } catch {
    // Diagnostics are best effort.
  }
}

/** Push services wrap the record in layers of their own, some of them as text. */
export function payloadOf(data: unknown): PushData | null {
  const seen = new Set<object>();
  const search = (value: unknown, depth: number): PushData | null => {
    if (!value || depth > DEEPEST) return null;
    if (typeof value === 'string') return search(parse(value), depth + 1);
    if (typeof value !== 'object' || seen.has(value)) return null;
    seen.add(value);
    const record = value as Record<string, unknown>;
    if (record.type && record.to) return record as unknown as PushData;
    for (const wrapper of WRAPPERS) {
      const found = search(record[wrapper], depth + 1);
      if (found) return found;
    }
    return null;
  };
  return search(data, 0);
}

/** `note` is told how far the work has come, and after how many milliseconds. */
async function cachePush(push: PushData, note: (stage: number, ms: number) => Promise<void>): Promise<void> {
  const began = Date.now();
  const ms = () => Date.now() - began;
  const { type, to, message, from, username, group_id } = push;
  // Started for a push alone, the logic doesn't know yet which server the session belongs to.
  await loadServerUrl();
  await loadGoodbyes();
  if (isLeaving(to)) {
    await hidePushes((push) => push.to === to);
    await sayGoodbyes();
    return note(STAGE.notMine, ms());
  }
  const session = await loadSession();
  const report = (stage: number) =>
    reportTiming(session?.token, 'bgpush', { stage, ms: ms(), grp: Number(type === 'group') });
  report(0);
  if (!session?.token || session.user?.user_id !== to) return note(STAGE.notMine, ms());
  await note(STAGE.mine, ms());

  if (message?.enc || type === 'group') {
    const inUse = me();
    if (inUse && inUse !== to) return;
    await initE2EE(session.token, to);
  }
  if (!(await cacheLoaded())) return note(STAGE.failed, ms());
  await note(STAGE.cacheReady, ms());

  if (type === 'dm' && message && from && username) {
    await cacheIncomingDm(session.token, { message, from }, social.dmDecryptIncoming);
  } else if (type === 'group' && group_id) {
    const page = await social.groupOpen(session.token, group_id, 0, GROUP_MESSAGES, true);
    const { group, members, messages } = page;
    putThreadCache(groupThreadKey(session.token, group_id), {
      group,
      members,
      msgs: messages.slice(-GROUP_MESSAGES),
    });
  } else {
    return note(STAGE.unknown, ms());
  }
  report(1);
  await flushThreadCache();
  await note(STAGE.cached, ms());
}

function cacheLoaded(): Promise<boolean> {
  return new Promise((answer) => {
    const patience = setTimeout(() => answer(false), CACHE_WAIT_MS);
    onThreadCacheLoaded(() => {
      clearTimeout(patience);
      answer(true);
    });
  });
}

async function trace(st: number, more: Pick<TraceEntry, 'ms' | 'app'> = {}): Promise<void> {
  try {
    const entries = [...(await readTrace()), { at: Date.now(), st, ...more }];
    await kv.set(TRACE_KEY, JSON.stringify(entries.slice(-TRACE_LENGTH)));
  } catch {
    // Diagnostics are best effort.
  }
}

async function readTrace(): Promise<TraceEntry[]> {
  const entries = parse((await kv.get(TRACE_KEY)) ?? '[]');
  return Array.isArray(entries) ? (entries as TraceEntry[]) : [];
}

function appState(): number {
  try {
    return activity() === 'active' ? 1 : 2;
  } catch {
    return 0;
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text) as unknown;
  } catch {
    return null;
  }
}
