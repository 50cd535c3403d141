import { expect, test, vi } from 'vitest';
import { emitServerBack } from '#/lib/serverBack';
import { createTagPage } from './tagPage';

const server = vi.hoisted(() => ({ asked: [] as (string | null)[], isThere: true }));
vi.mock('#/social', () => ({
  social: {
    async visualTag(_token: string, tag: string, before: string | null) {
      server.asked.push(before);
      if (!server.isThere) throw new Error('offline');
      const ids = before ? 'bc' : 'ab';
      return { tag, count: 3, posts: [...ids].map((id) => ({ id })), next_before: before ? null : '7' };
    },
  },
}));

test('a further page that failed comes once the server is back', async () => {
  const page = createTagPage(() => 'token');
  const shown = () =>
    page.state
      .get()
      ?.posts?.map(({ id }) => id)
      .join('');
  page.open('sea');
  await vi.waitFor(() => expect(shown()).toBe('ab'), 15_000);
  server.isThere = false;
  page.more();
  page.more();
  await vi.waitFor(() => expect(page.state.get()?.loading).toBe(false), 15_000);
  expect(shown()).toBe('ab');
  server.isThere = true;
  emitServerBack();
  await vi.waitFor(() => expect(shown()).toBe('abc'), 15_000);
  page.more();
  page.close();
  expect(server.asked).toEqual([null, '7', '7']);
});
