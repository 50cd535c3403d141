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
  expect(await server.newAccount('Ann')).toMatchObject({ user: { username: 'ann' } });

  const next = createApp({ port: 0, data: server.app.settings.data });
  onTestFinished(() => next.close());
  await vi.waitFor(() => expect(next.people.byId(id)).toBeUndefined(), 15_000);
  expect(next.people.byId(viewer)).toBeDefined();
});

test('all who had asked follow an account that becomes public; those left wait on where it is private again', async () => {
  const server = await startServer();
  onTestFinished(() => server.close());
  const { db, people } = server.app;
  const { token, user } = await server.newAccount('Ida');
  const setPrivate = (on: boolean) =>
    server.app.fastify.inject({ method: 'POST', url: '/account/privacy', payload: { token, private: on } });
  await setPrivate(true);
  for (let n = 0; n < 100; n += 1) {
    db.run(
      `INSERT INTO accounts (id, username, name, password, birth_date, created_at, invite_code)
       VALUES (:id, :id, '', '', '1990-01-01', 0, :id)`,
      { id: `fan${n}` },
    );
    db.insert('follow_requests', { follower_id: `fan${n}`, followed_id: user.user_id, created_at: 0 });
  }
  server.app.leftovers.close();
  await setPrivate(false);
  await setPrivate(true);
  const some = people.followerCount(user.user_id);
  expect(some).toBeGreaterThan(0);
  expect(some).toBeLessThan(100);
  const next = createApp({ port: 0, data: server.app.settings.data });
  onTestFinished(() => next.close());
  await vi.waitFor(() => expect(db.get('SELECT 1 FROM leftovers')).toBeUndefined(), 15_000);
  expect(people.followerCount(user.user_id)).toBe(some);
  await next.fastify.inject({ method: 'POST', url: '/account/privacy', payload: { token, private: false } });
  await vi.waitFor(() => expect(people.followerCount(user.user_id)).toBe(100), 15_000);
});
