import { beforeEach, expect, test, vi } from 'vitest';

const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/page', () => ({ endsUnasked: true }));
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, value: string) => void kept.set(key, value),
  remove: async (key: string) => void kept.delete(key),
}));
vi.mock('#/media', () => ({}));
vi.mock('#/social', () => ({ social: {} }));
vi.mock('#/platform/random', () => ({ randomBytes: (count: number) => new Uint8Array(count) }));

/** A start of the app, which remembers nothing but what was kept. */
async function start() {
  vi.resetModules();
  const [{ createPosting, hasUnfinishedPosts }, { tellLostPost }, { accountInForce }, { Alert }] =
    await Promise.all([
      import('./job'),
      import('./lostPost'),
      import('../accountInForce'),
      import('../appAlert'),
    ]);
  const alert = vi.spyOn(Alert, 'alert');
  accountInForce.set('ann');
  let finish = () => {};
  const work = () => new Promise<void>((done) => (finish = done));
  const posting = createPosting({ prefix: 'p', firstStage: '', laterStage: '', failure: '', work });
  return {
    post: () => posting.start({ token: 't' }),
    finish: () => finish(),
    async alerts(owner: string) {
      await tellLostPost(owner, () => hasUnfinishedPosts(owner));
      return alert.mock.calls.length;
    },
  };
}
beforeEach(() => kept.clear());

test('a post that ended with the app is told once at the next start, to its author', async () => {
  const first = await start();
  first.post();
  expect(await first.alerts('ann')).toBe(0);

  const second = await start();
  expect(await second.alerts('ben')).toBe(0);
  expect(await second.alerts('ann')).toBe(1);
  expect(await second.alerts('ann')).toBe(1);
});

test('a post that got through is no news at the next start', async () => {
  const first = await start();
  first.post();
  first.finish();
  await vi.waitFor(() => expect(kept.size).toBe(0));
  expect(await (await start()).alerts('ann')).toBe(0);
});
