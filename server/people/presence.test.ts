import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { PollEvent } from '#/contract/events';
import { skip } from '../../tests/later';
import { startServer, type TestServer } from '../../tests/server';
import { deleteAccount } from './standing';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));
afterAll(() => server.close());

const never = new AbortController().signal;

test('the people somebody follows hear of each change, while the setting allows it', async () => {
  const { app } = server;
  const [ann, bo, cy] = await Promise.all(
    ['Ann', 'Bob', 'Cyd'].map(async (name) => (await server.newAccount(name)).user.user_id),
  );
  app.db.run('INSERT INTO follows VALUES (?, ?, 0)', ann!, bo!);
  let cursor = 0;
  const told = async (userId = bo!) => {
    const batch = await app.events.wait({ userId, page: '', after: cursor, ms: 0, signal: never });
    cursor = Math.max(cursor, batch.cursor);
    return batch.events.map(
      (event: PollEvent) => event.type === 'presence' && [event.online, event.settings],
    );
  };

  app.presence.ping(ann!, 'phone');
  app.presence.ping(ann!, 'phone');
  app.presence.ping(ann!, 'tablet');
  expect(await told(cy)).toEqual([]);
  cursor = 0;
  expect(await told()).toEqual([[true, undefined]]);
  expect(app.presence.seenBy(bo!, ann!)).toEqual({ online: true, last_seen: expect.any(Number) });
  expect(app.presence.seenBy(cy!, ann!)).toEqual({ online: false, last_seen: null });

  app.presence.leave(ann!, 'phone');
  expect(await told()).toEqual([]);
  skip(26_000);
  await vi.waitFor(async () => expect(await told()).toEqual([[false, undefined]]), 15_000);

  app.presence.ping(ann!, 'phone');
  await told();
  app.db.run('UPDATE accounts SET activity_status = 0 WHERE id = ?', ann!);
  app.presence.settingsChanged(ann!);
  app.presence.leave(ann!, 'phone');
  expect(await told()).toEqual([[false, true]]);

  app.db.run('UPDATE accounts SET activity_status = 1 WHERE id = ?', ann!);
  app.presence.ping(ann!, 'phone');
  await told();
  deleteAccount(app, ann!);
  expect(await told()).toEqual([[false, undefined]]);
});

test('whoever pings from ever new pages keeps nobody waiting once they are silent', async () => {
  const { app } = server;
  const [ann, bo] = await Promise.all(
    ['Ana', 'Bea'].map(async (name) => (await server.newAccount(name)).user.user_id),
  );
  app.db.run('INSERT INTO follows VALUES (?, ?, 0)', ann!, bo!);
  const isOnline = () => app.presence.seenBy(bo!, ann!).online;
  app.db.write(() => {
    for (let page = 0; page < 20_000; page += 1) app.presence.ping(ann!, `phone.${page}`);
  });
  expect(isOnline()).toBe(true);
  skip(26_000);
  const start = performance.now();
  await vi.waitFor(() => expect(isOnline()).toBe(false), 15_000);
  expect(performance.now() - start).toBeLessThan(5_000);
});
