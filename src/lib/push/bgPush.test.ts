import { beforeEach, describe, expect, test, vi } from 'vitest';
import { SERVER_URL } from '#/config';
import { payloadOf, runBgPush, sendBgTrace } from './bgPush';

const phone = vi.hoisted(() => ({
  kept: new Map<string, string>(),
  reports: [] as [kind: string, steps: Record<string, number>][],
  cached: [] as string[],
  asked: '',
  encryptionOf: undefined as string | undefined,
  session: null as object | null,
}));
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => phone.kept.get(key) ?? null,
  set: async (key: string, value: string) => void phone.kept.set(key, value),
  remove: async (key: string) => void phone.kept.delete(key),
}));
vi.mock('#/platform/appState', () => ({ activity: () => 'background', onActivity: () => () => undefined }));
vi.mock('#/platform/push', () => ({ runTaskOnPush: async () => undefined }));
vi.mock('#/sessionStore', () => ({ loadSession: async () => phone.session }));
vi.mock('#/crypto/state', () => ({ me: () => phone.encryptionOf, initE2EE: async () => undefined }));
vi.mock('../sendTiming', () => ({
  reportTiming: (_: string, kind: string, steps: Record<string, number>) => phone.reports.push([kind, steps]),
}));
vi.mock('../chat/threadCache', () => ({
  cacheIncomingDm: async (_: string, { message }: { message: { id: string } }) =>
    phone.cached.push(message.id),
  putThreadCache: (key: string, { msgs }: { msgs: unknown[] }) => phone.cached.push(`${key} ${msgs.length}`),
  groupThreadKey: (_: string, id: string) => id,
  onThreadCacheLoaded: (callback: () => void) => callback(),
  flushThreadCache: async () => undefined,
}));
vi.mock('#/social', () => ({
  social: {
    groupOpen: async () => {
      phone.asked = SERVER_URL;
      return { group: {}, members: [], messages: Array(60).fill({}) };
    },
  },
}));

const push = { type: 'dm', to: 'u1', username: 'bodil', from: 'u2', message: { id: 'm1', kind: 'text' } };
const stages = () =>
  (JSON.parse(phone.kept.get('kivo.bgtrace') ?? '[]') as { st: number }[]).map(({ st }) => st);

beforeEach(() => {
  phone.kept.clear();
  phone.reports.length = 0;
  phone.cached.length = 0;
  phone.encryptionOf = undefined;
  phone.session = { token: 'token', user: { user_id: 'u1' } };
});

describe('the record in what a push service hands over', () => {
  const loop: Record<string, unknown> = {};
  loop.data = loop;
  test.each([
    ['as it is', push, true],
    ['as text in layers', { notification: { body: JSON.stringify(push) } }, true],
    ['too deep', { data: { data: { data: { data: { data: push } } } } }, false],
    ['in a loop', loop, false],
    ['in text that isn’t JSON', 'hello', false],
  ])('%s', (_, data, found) => expect(payloadOf(data)).toEqual(found ? push : null));
});

test.each([
  ['a message', push, [1, 2, 3, 4, 5], ['m1']],
  ['a group’s newest messages', { type: 'group', to: 'u1', group_id: 'g1' }, [1, 2, 3, 4, 5], ['g1 40']],
  ['nothing for another account', { ...push, to: 'u9' }, [1, 2, 7], []],
  ['nothing without a sender', { ...push, username: undefined }, [1, 2, 3, 4, 8], []],
  ['nothing that can’t be read', 'hello', [1, 8], []],
])('it keeps %s', async (_, data, expected, cached) => {
  await runBgPush({ data, error: null });
  expect(stages()).toEqual(expected);
  expect(phone.cached).toEqual(cached);
});

test('a start for a push alone asks the server that the user signed in to', async () => {
  phone.kept.set('morvex.serverUrl', 'https://kivo.example');
  await runBgPush({ data: { type: 'group', to: 'u1', group_id: 'g1' }, error: null });
  expect(phone.asked).toBe('https://kivo.example');
});

test('sealed messages wait while another account’s keys are in use', async () => {
  phone.encryptionOf = 'u5';
  await runBgPush({ data: { ...push, message: { id: 'm2', enc: 'x' } }, error: null });
  expect(stages()).toEqual([1, 2, 3]);
  expect(phone.cached).toEqual([]);
});

test('a run that takes too long is given up, and writes nothing more', async () => {
  vi.useFakeTimers();
  phone.session = new Promise((come) => setTimeout(() => come(null), 25_000));
  const run = runBgPush({ data: push, error: null });
  await vi.advanceTimersByTimeAsync(20_000);
  await run;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(stages()).toEqual([1, 2]);
  vi.useRealTimers();
});

test('the newest 30 steps are told once', async () => {
  for (let run = 0; run < 20; run += 1) await runBgPush({ data: null, error: null });
  phone.reports.length = 0;
  await sendBgTrace('token');
  expect(phone.reports.filter(([kind]) => kind === 'bgtrace')).toHaveLength(30);
  phone.reports.length = 0;
  await sendBgTrace('token');
  expect(phone.reports.map(([kind]) => kind)).toEqual(['bgreg']);
});
