import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { PollEvent } from '#/contract/events';
import { openDatabase, type Db } from './db';
import { createEvents, type Events } from './events';
import { SHARED_STEPS } from './schema';

let folder: string;
let db: Db;
let events: Events;
const open = () => {
  db = openDatabase(join(folder, 'kivo.db'), SHARED_STEPS);
  events = createEvents(db);
};
const close = () => {
  events.close();
  db.close();
};
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kivo-events-'));
  open();
});
afterEach(() => {
  vi.useRealTimers();
  close();
  rmSync(folder, { recursive: true });
});

const group = (group_id: string): PollEvent => ({ type: 'group', group_id });
const wait = (after: number, { userId = 'ann', page = 'phone', ms = 5000, signal = never } = {}) =>
  events.wait({ userId, page, after, ms, signal });
const never = new AbortController().signal;

describe('the event log', () => {
  test('tells where it stands first, then what came after', async () => {
    events.emit('ann', group('old'));
    const start = await wait(-1);
    expect(start.events).toEqual([]);
    events.emit(['ann', 'bo'], group('new'));
    expect((await wait(start.cursor)).events).toEqual([group('new')]);
    // Reading takes nothing away: another tab gets the same.
    expect((await wait(start.cursor)).events).toEqual([group('new')]);
  });

  test('tells thousands, and lets others in between', async () => {
    const followers = Array.from({ length: 1500 }, (_, index) => `fan ${index}`);
    events.emit(followers, group('new'));
    const last = wait(0, { userId: 'fan 1499' });
    expect(db.get('SELECT count(*) AS n FROM events')).toEqual({ n: 500 });
    expect((await last).events).toEqual([group('new')]);
    expect(db.get('SELECT count(DISTINCT account_id) AS n FROM events')).toEqual({ n: 1500 });
  });

  test('hands out no more than a phone can take at once, and the rest with the next polls', async () => {
    const sent = Array.from({ length: 60 }, (_, index) => group(`${index} ${'x'.repeat(20_000)}`));
    for (const event of sent) events.emit('ann', event, 'tablet');
    events.emit('ann', group('y'.repeat(900_000)));
    const got: PollEvent[] = [];
    const sizes: number[] = [];
    for (let after = 0; got.length <= sent.length;) {
      const batch = await wait(after);
      got.push(...batch.events);
      sizes.push(JSON.stringify(batch.events).length);
      after = batch.cursor;
    }
    expect(got.slice(0, -1)).toEqual(sent);
    expect(sizes.slice(0, -1).every((size) => size < 510_000)).toBe(true);
    // A page that made most of the changes isn't left waiting behind them.
    expect((await wait(0, { page: 'tablet' })).events).toHaveLength(1);
  });

  test('has somebody who asks much wait for their own turn', async () => {
    events.emit(['ann', 'ben'], group('1'));
    const order: string[] = [];
    const asked = [...Array<string>(10).fill('ann'), 'ben'];
    await Promise.all(asked.map((userId) => wait(0, { userId }).then(() => order.push(userId))));
    expect(order.indexOf('ben')).toBe(1);
  });

  test('holds a poll until something comes, which goes out at once, and what follows quickly together', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    const held = wait(0);
    events.emit('bo', group('not for ann'));
    db.write(() => ['1', '2'].forEach((id) => events.emit('ann', group(id))));
    const first = await held;
    expect(first.events).toEqual([group('1'), group('2')]);
    const next = wait(first.cursor);
    for (const id of ['3', '4']) {
      await vi.advanceTimersByTimeAsync(3);
      events.emit('ann', group(id));
    }
    await vi.advanceTimersByTimeAsync(100);
    expect((await next).events).toEqual([group('3'), group('4')]);
  });

  test.each([
    ['the page that made the change', 'phone.one', ['phone.two', 'tablet']],
    ['all of a session whose pages have no names', 'phone', ['tablet']],
  ])('leaves out %s', async (_, page, told) => {
    const silent = wait(0, { ms: 80, page });
    const others = told.map((other) => wait(0, { page: other }));
    events.emit('ann', group('1'), page);
    const batches = await Promise.all(others);
    for (const batch of batches) expect(batch.events).toEqual([group('1')]);
    expect(await silent).toEqual({ cursor: batches[0]?.cursor, events: [] });
  });

  test('says nothing of a change that was taken back', async () => {
    const held = wait(0, { ms: 80 });
    const work = () =>
      db.write(() => {
        events.emit('ann', group('1'));
        throw new Error('no');
      });
    expect(work).toThrow('no');
    expect((await held).events).toEqual([]);
  });

  test('ends a poll at once when it is released or its reader has gone', async () => {
    const gone = new AbortController();
    const both = Promise.all([wait(0), wait(0, { signal: gone.signal })]);
    gone.abort();
    events.release('ann');
    expect((await both).map((batch) => batch.events)).toEqual([[], []]);
  });

  test('goes on counting after a restart, also when its rows are gone', async () => {
    events.emit('ann', group('1'));
    const { cursor } = await wait(-1);
    db.run('DELETE FROM events');
    close();
    open();
    expect(await wait(cursor + 100)).toEqual({ cursor, events: [] });
    events.emit('ann', group('2'));
    expect((await wait(cursor)).events).toEqual([group('2')]);
  });

  test('keeps the last ten minutes, and of each user the last thousand events', () => {
    close();
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
    open();
    const kept = () =>
      db.all('SELECT account_id AS user, count(*) AS n, min(body) AS first FROM events GROUP BY account_id');
    events.emit('ben', group('1'));
    vi.advanceTimersByTime(300_000);
    events.emit('ben', group('2'));
    for (let number = 1000; number < 2003; number += 1) events.emit('ann', group(String(number)));
    vi.advanceTimersByTime(305_000);
    expect(kept()).toEqual([
      { user: 'ann', n: 1000, first: JSON.stringify(group('1003')) },
      { user: 'ben', n: 1, first: JSON.stringify(group('2')) },
    ]);
    vi.advanceTimersByTime(305_000);
    expect(kept()).toEqual([]);
    close();
    vi.useRealTimers();
    open();
  });
});
