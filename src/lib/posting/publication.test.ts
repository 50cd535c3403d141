import { beforeEach, expect, test, vi } from 'vitest';
import { accountInForce, tokenInForce } from '../accountInForce';
import { NoAnswer } from '../insist';
import { emitServerBack } from '../serverBack';
import { followGivenUp, newPublication, takeBackGivenUp } from './publication';

const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, value: string) => void kept.set(key, value),
  remove: async (key: string) => void kept.delete(key),
}));
const takeBack = vi.hoisted(() => vi.fn());
vi.mock('#/social', () => ({ social: { takeBack } }));

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));
const enter = (user: string) => {
  accountInForce.set(user);
  tokenInForce.set(`token of ${user}`);
};
type Send = () => Promise<string>;
const lost: Send = async () => {
  throw new NoAnswer('The connection is slow');
};
const refused: Send = async () => {
  throw new Error('That file is gone');
};

beforeEach(() => {
  kept.clear();
  takeBack.mockReset().mockResolvedValue({});
  enter('ann');
});

test.each<[string, Send[], number]>([
  ['whose answer was lost is taken back', [lost], 1],
  ['that was refused after a lost answer is taken back', [lost, refused], 1],
  ['that was refused isn’t', [refused], 0],
  ['that is out stays', [lost, async () => 'post'], 0],
])('what is given up and %s', async (_, tries, times) => {
  const publication = newPublication();
  const ids = new Set<string>();
  for (const send of tries) await publication.publish((id) => (ids.add(id), send())).catch(() => undefined);
  publication.giveUp();
  publication.giveUp();
  await settled();
  expect(takeBack.mock.calls).toEqual(times ? [['token of ann', ...ids]] : []);
});

test('behind another account’s app it is taken back at once, and never sent again', async () => {
  const publication = newPublication();
  await publication.publish(lost).catch(() => undefined);
  enter('bo');
  publication.giveUp();
  await settled();
  expect(takeBack).toHaveBeenCalledExactlyOnceWith('token of ann', expect.any(String));
  const send = vi.fn();
  await expect(publication.publish(send)).rejects.toThrow('cancelled');
  expect(send).not.toHaveBeenCalled();
});

test('without a connection it is taken back later, also after a restart, for its own account alone', async () => {
  const publication = newPublication();
  await publication.publish(lost).catch(() => undefined);
  takeBack.mockImplementation(lost);
  publication.giveUp();
  await settled();
  takeBack.mockClear();

  enter('bo');
  followGivenUp('bo', () => 'token of bo')();
  await settled();
  expect(takeBack).not.toHaveBeenCalled();

  enter('ann');
  const stop = followGivenUp('ann', () => 'a newer token');
  await settled();
  takeBack.mockResolvedValue({});
  emitServerBack();
  await settled();
  emitServerBack();
  await settled();
  expect(takeBack.mock.calls.map(([token]) => token as string)).toEqual(['a newer token', 'a newer token']);
  stop();
});

test.each([
  ['refuses', refused, false],
  ['doesn’t answer', lost, true],
])('one that the server %s keeps no other from being taken back', async (_, reply, isOpen) => {
  takeBack.mockImplementation(lost);
  for (let count = 0; count < 3; count += 1) {
    const publication = newPublication();
    await publication.publish(lost).catch(() => undefined);
    publication.giveUp();
  }
  await settled();
  const [first, ...others] = takeBack.mock.calls.map(([, id]) => id as string);
  takeBack.mockReset().mockImplementation((__, id) => (id === first ? reply() : Promise.resolve({})));
  const failure = await takeBackGivenUp('ann', 'token of ann').catch((error: unknown) => error);
  expect(failure instanceof NoAnswer).toBe(isOpen);
  expect(others).toHaveLength(2);
  expect(takeBack.mock.calls.map(([, id]) => id as string)).toEqual([first, ...others]);
  takeBack.mockReset().mockResolvedValue({});
  await takeBackGivenUp('ann', 'token of ann');
  expect(takeBack.mock.calls.map(([, id]) => id as string)).toEqual([first]);
});
