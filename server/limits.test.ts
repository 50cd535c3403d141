import { expect, onTestFinished, test, vi } from 'vitest';
import { createLimits } from './limits';

test('however many secrets are locked, guesses at the next one are counted, and no lock is washed away', () => {
  const limits = createLimits(3);
  const guess = (secret: string, times: number) => {
    for (let at = 0; at < times; at += 1) {
      limits.guess(secret, 'home');
      limits.guessedWrong(secret);
    }
  };
  for (const madeUp of ['a', 'b', 'c']) guess(madeUp, 20);
  guess('mira', 20);
  expect(() => limits.guess('mira', 'home')).toThrow('tried too often');
  for (const madeUp of ['d', 'e', 'f', 'g']) guess(madeUp, 1);
  expect(() => limits.guess('mira', 'home')).toThrow('tried too often');

  for (const madeUp of ['a', 'b', 'c', 'mira'])
    for (let at = 0; at < 200; at += 1) limits.guessedWrong(madeUp);
  expect(() => limits.refuseWorn('mira')).toThrow('tried too often');
});

test.each([-86_400_000, 86_400_000])('a lock lasts as long when the clock is set by %i ms', (ms) => {
  const limits = createLimits();
  for (let times = 0; times < 20; times += 1) limits.guess('mira', 'home');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms });
  onTestFinished(() => void vi.useRealTimers());
  expect(() => limits.guess('mira', 'home')).toThrow('Wait 10 minutes');
});
