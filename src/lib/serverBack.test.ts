import { expect, test, vi } from 'vitest';
import { emitServerBack, loadSurely } from './serverBack';

const rest = () => new Promise((resolve) => setTimeout(resolve));

test('what fails is loaded again whenever the server is back, until it is there', async () => {
  const load = vi.fn().mockRejectedValueOnce(new Error('No network')).mockResolvedValue('rows');
  const take = vi.fn();
  const miss = vi.fn();
  loadSurely(load, take, miss);
  await rest();
  expect(miss).toHaveBeenCalledTimes(1);
  for (let times = 0; times < 2; times += 1) {
    emitServerBack();
    await rest();
  }
  expect(load).toHaveBeenCalledTimes(2);
  expect(take.mock.calls).toEqual([['rows']]);
});

test.each([
  ['an answer', () => Promise.resolve('rows')],
  ['a failure', () => Promise.reject(new Error('No network'))],
])('%s that comes after the load was given up is ignored', async (_what, answer) => {
  const load = vi.fn(answer);
  const hear = vi.fn();
  loadSurely(load, hear, hear)();
  await rest();
  emitServerBack();
  expect(load).toHaveBeenCalledTimes(1);
  expect(hear).not.toHaveBeenCalled();
});
