import { expect, test } from 'vitest';
import { createQueue, createTurns } from './turns';

test('whoever has much waiting holds up nobody else', async () => {
  const order: string[] = [];
  const sent = [...Array(5).fill('ann'), 'ben', 'ann', 'cleo'] as string[];
  const inTurn = createTurns(1);
  await Promise.all(sent.map((whose) => inTurn(async () => void order.push(whose), whose)));
  // The first one began at once, before the others came.
  expect(order.slice(0, 4)).toEqual(['ann', 'ann', 'ben', 'cleo']);
  expect(order).toHaveLength(sent.length);

  order.length = 0;
  const queue = createQueue();
  await Promise.all(
    sent.map((whose) => new Promise<void>((done) => queue(whose, () => (order.push(whose), done())))),
  );
  expect(order.slice(0, 3)).toEqual(['ann', 'ben', 'cleo']);
  expect(order).toHaveLength(sent.length);
});
