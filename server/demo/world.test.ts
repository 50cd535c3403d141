import { afterAll, beforeAll, expect, test } from 'vitest';
import { startServer, type TestServer } from '../../tests/server';
import { createSampleWorld, isEmptyWorld, sampleSignIn } from './world';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

test('a world that was left half made is made anew, and one with people in it is left alone', async () => {
  const { app } = server;
  const { user } = await server.newAccount('Maya');
  expect(isEmptyWorld(app)).toBe(false);
  app.db.run("UPDATE accounts SET email = 'maya@kivo.example' WHERE id = ?", user.user_id);
  expect(isEmptyWorld(app)).toBe(true);

  await createSampleWorld(app);
  expect(isEmptyWorld(app)).toBe(false);
  expect(sampleSignIn(app)?.usernames).toHaveLength(8);
  expect(app.people.byId(user.user_id)).toBeUndefined();
  app.db.run("UPDATE accounts SET username = 'my_' || username");
  expect(isEmptyWorld(app), 'people made the sample accounts their own').toBe(false);

  const chats = app.db.all<{ hours: number }>(
    'SELECT (unixepoch() - max(created_at)) / 3600 AS hours FROM messages GROUP BY chat_id',
  );
  expect(new Set(chats.map(({ hours }) => Math.floor(hours))).size, 'each chat ended at its own time').toBe(
    5,
  );
  const unseen = `SELECT 1 FROM messages JOIN group_members ON group_id = chat_id
    WHERE created_at <= cleared_before`;
  expect(app.db.all(unseen)).toEqual([]);
  const unreadAnswers = `SELECT 1 FROM messages
    JOIN (SELECT thread_id AS chat, user_id, read_at FROM thread_sides
      UNION ALL SELECT group_id, user_id, read_at FROM group_members) ON chat = chat_id AND user_id = sender_id
    WHERE kind = 'text' AND read_at < created_at`;
  expect(app.db.all(unreadAnswers), 'whoever answers has read what came before').toEqual([]);
}, 60_000);
