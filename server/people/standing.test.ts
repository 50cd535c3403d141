import { expect, onTestFinished, test, vi } from 'vitest';
import { startServer } from '../../tests/server';
import { createApp } from '../app';
import { endAccount } from './standing';

test('a large account is out of reach at once, and goes on going after a restart', async () => {
  const server = await startServer();
  onTestFinished(() => server.close());
  const [ann, ben] = [await server.newAccount('Ann'), await server.newAccount('Ben')];
  const [id, viewer] = [ann.user.user_id, ben.user.user_id];
  const post = { caption: '', topic: '', duration_s: 0, created_at: 0, ready_at: 0 };
  const { db, people, leftovers, sessions } = server.app;
  for (let n = 0; n < 30; n += 1) db.insert('voice_posts', { ...post, id: `post${n}`, author_id: id });
  leftovers.close();
  db.write(() => endAccount(server.app, id));
  expect(people.canSee(viewer, id)).toBe(false);
  expect(() => sessions.caller(ann.token)).toThrow(/expired/);
  expect(people.byId(id)).toMatchObject({ email: null });

  const next = createApp({ port: 0, data: server.app.settings.data });
  onTestFinished(() => next.close());
  await vi.waitFor(() => expect(next.people.byId(id)).toBeUndefined(), 15_000);
  expect(next.people.byId(viewer)).toBeDefined();
});
