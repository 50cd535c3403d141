import { expect, test, vi } from 'vitest';
import { createFairQueue, createTurns } from './turns';

test('whoever has much waiting holds up nobody else', async () => {
  const order: string[] = [];
  const sent = [...Array(5).fill('ann'), 'ben', 'ann', 'cleo'] as string[];
  const inTurn = createTurns(1);
  await Promise.all(sent.map((whose) => inTurn(async () => void order.push(whose), whose)));
  // The first one began at once, before the others came.
  expect(order.slice(0, 4)).toEqual(['ann', 'ann', 'ben', 'cleo']);
  expect(order).toHaveLength(sent.length);

  order.length = 0;
  const queue = createFairQueue();
  await Promise.all(
    sent.map((whose) => new Promise<void>((done) => queue(whose, () => (order.push(whose), done())))),
  );
  expect(order.slice(0, 3)).toEqual(['ann', 'ben', 'cleo']);
  expect(order).toHaveLength(sent.length);
});

test('one person never has all places, and what nobody waits for any more is left out', async () => {
  const inTurn = createTurns(3, 2);
  const begun: string[] = [];
  const ends: (() => void)[] = [];
  const hangUp = new AbortController();
  const begin = (whose: string, signal?: AbortSignal) =>
    inTurn(() => new Promise<void>((end) => void (begun.push(whose), ends.push(end))), whose, signal);
  const works = [begin('ann'), begin('ann'), begin('ann', hangUp.signal), begin('ann'), begin('ben')];
  const all = Promise.allSettled(works);
  expect(begun).toEqual(['ann', 'ann', 'ben']);

  hangUp.abort();
  ends[2]!();
  await works[4];
  expect(begun).toHaveLength(3);
  ends[0]!();
  await vi.waitFor(() => expect(begun).toHaveLength(4));
  ends[1]!();
  ends[3]!();
  expect((await all).map(({ status }) => status === 'fulfilled')).toEqual([true, true, false, true, true]);
});

test("after somebody's long work others come first", async () => {
  const queue = createFairQueue();
  const order: string[] = [];
  const work = (whose: string, ms = 0) =>
    new Promise<void>((done) => {
      queue(whose, () => {
        const end = performance.now() + ms;
        while (performance.now() < end);
        order.push(whose);
        done();
      });
    });
  const [first, second] = [work('ann', 30), work('ann')];
  await first;
  await Promise.all([second, work('ben')]);
  expect(order).toEqual(['ann', 'ben', 'ann']);
});

test('whoever goes on with long work while others ask leaves most of the time to them', async () => {
  const queue = createFairQueue({ mostAtOnce: 20 });
  const work = (whose: string, ms: number) =>
    new Promise<number>((done) => {
      queue(whose, () => {
        const start = performance.now();
        while (performance.now() - start < ms);
        done(start);
      });
    });
  const [, first, second] = await Promise.all([work('ben', 0), work('ann', 30), work('ann', 0)]);
  expect(second - first).toBeGreaterThan(80);
  // Short ones, too, once there were many.
  const [, third, fourth] = await Promise.all([work('ben', 0), work('ann', 6), work('ann', 0)]);
  expect(fourth - third).toBeGreaterThan(15);
});

test('between long works there is time for others', async () => {
  const queue = createFairQueue({ rests: true });
  const times: number[] = [];
  const work = () => {
    times.push(performance.now());
    while (performance.now() - times.at(-1)! < 20);
    times.push(performance.now());
  };
  await Promise.all([1, 2].map(() => new Promise<void>((done) => queue('ann', () => (work(), done())))));
  // Timers may be a moment early.
  expect(times[2]! - times[1]!).toBeGreaterThan(18);
});

test('others come in the middle of a work in two parts, but not the same caller', async () => {
  const queue = createFairQueue();
  const order: string[] = [];
  await new Promise<void>((done) => {
    queue('ann', () => {
      order.push('read');
      setImmediate(() => order.push('somebody else'));
      return () => void order.push('answered');
    });
    queue('ann', () => (order.push('next'), done()));
  });
  expect(order).toEqual(['read', 'somebody else', 'answered', 'next']);
});
