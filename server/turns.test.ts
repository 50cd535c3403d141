import { expect, test } from 'vitest';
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
