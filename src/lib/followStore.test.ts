import { beforeEach, expect, test, vi } from 'vitest';
import { askedNow } from './asked';
import {
  followingNow,
  noteFollowing,
  onFollowChange,
  resetFollowing,
  setFollowingFor,
  tryFollowing,
} from './followStore';

beforeEach(resetFollowing);

test('a fresh record corrects a pressed button, an older one does not, and neither counts as a press', async () => {
  const heard = vi.fn();
  const stop = onFollowChange(heard);
  const before = askedNow();
  let answer = (_: { following: boolean }) => {};
  const sent = tryFollowing('bo', true, () => new Promise<{ following: boolean }>((done) => (answer = done)));
  const meanwhile = askedNow();
  noteFollowing([['bo', false]], before);
  noteFollowing([['bo', false]], meanwhile);
  expect(followingNow('bo')).toBe(true);
  answer({ following: true });
  await sent;
  noteFollowing([['bo', false]], meanwhile);
  expect(followingNow('bo')).toBe(true);
  noteFollowing([['bo', false]], askedNow());
  expect(followingNow('bo')).toBe(false);
  expect(heard.mock.calls).toEqual([['bo', true]]);
  stop();
});

test.each([
  ['refused', async () => Promise.reject(new Error()), false],
  ['only asked for, as the account is private', async () => ({ following: false }), false],
  ['answered without a word about it', async () => ({}), true],
])('a follow that is %s', async (_, send, stands) => {
  await tryFollowing('bo', true, send);
  expect(followingNow('bo')).toBe(stands);
});

test.each([
  ['both are refused', [false, false], false],
  ['only the first one is taken', [true, false], true],
])('two quick presses end at what the server has: %s', async (_, taken, stands) => {
  const send = (isTaken: boolean) => async () => (isTaken ? {} : Promise.reject(new Error()));
  await Promise.all(taken.map((isTaken, at) => tryFollowing('bo', at === 0, send(isTaken))));
  expect(followingNow('bo')).toBe(stands);
});

test('a late refusal changes neither a newer press nor another account', async () => {
  const refusals: (() => void)[] = [];
  const press = (on: boolean) =>
    tryFollowing(
      'bo',
      on,
      () => new Promise<object>((_, refuse) => refusals.push(() => refuse(new Error()))),
    );
  const first = press(true);
  setFollowingFor('bo', true);
  refusals[0]!();
  await first;
  expect(followingNow('bo')).toBe(true);
  const second = press(false);
  resetFollowing();
  refusals[1]!();
  await second;
  expect(followingNow('bo')).toBe(false);
});
