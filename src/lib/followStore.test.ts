import { beforeEach, expect, test, vi } from 'vitest';
import { askedNow } from './asked';
import {
  followingNow,
  noteFollowing,
  onFollowChange,
  pressFollow,
  resetFollowing,
  setFollowingFor,
  type Tie,
  withTie,
} from './followStore';

beforeEach(resetFollowing);

test('a fresh record corrects a pressed button, an older one does not, and neither counts as a press', async () => {
  const heard = vi.fn();
  const stop = onFollowChange(heard);
  const before = askedNow();
  let answer = (_: { following: boolean }) => {};
  const sent = pressFollow(
    'bo',
    'follows',
    () => new Promise<{ following: boolean }>((done) => (answer = done)),
  );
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
  expect(heard).toHaveBeenCalledTimes(1);
  stop();
});

test('somebody private who was asked stays so until a profile or list says otherwise: posts can’t tell', () => {
  const bo = { user_id: 'bo', is_following: false, requested: false };
  noteFollowing([['bo', false, true]], askedNow());
  noteFollowing([['bo', false]], askedNow());
  expect(withTie(bo).requested).toBe(true);
  noteFollowing([['bo', false, false]], askedNow());
  expect(withTie(bo).requested).toBe(false);
});

test.each([
  ['refused', async () => Promise.reject(new Error()), false],
  ['only asked for, as the account is private', async () => ({ following: false }), false],
  ['answered without a word about it', async () => ({}), true],
])('a follow that is %s', async (_, send, stands) => {
  await pressFollow('bo', 'follows', send);
  expect(followingNow('bo')).toBe(stands);
});

test.each([
  ['both are refused', [false, false], false],
  ['only the first one is taken', [true, false], true],
])('two quick presses end at what the server has: %s', async (_, taken, stands) => {
  const send = (isTaken: boolean) => async () => (isTaken ? {} : Promise.reject(new Error()));
  await Promise.all(
    taken.map((isTaken, at) => pressFollow('bo', at === 0 ? 'follows' : 'none', send(isTaken))),
  );
  expect(followingNow('bo')).toBe(stands);
});

test('a late refusal changes neither a newer press nor another account', async () => {
  const refusals: (() => void)[] = [];
  const press = (tie: Tie) =>
    pressFollow(
      'bo',
      tie,
      () => new Promise<object>((_, refuse) => refusals.push(() => refuse(new Error()))),
    );
  const first = press('follows');
  setFollowingFor('bo', true);
  refusals[0]!();
  await first;
  expect(followingNow('bo')).toBe(true);
  const second = press('none');
  resetFollowing();
  refusals[1]!();
  await second;
  expect(followingNow('bo')).toBe(false);
});
