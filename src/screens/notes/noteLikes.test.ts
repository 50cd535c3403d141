import { beforeEach, expect, test, vi } from 'vitest';
import { noteLikes, type LikableNote } from './noteLikes';

const sent = vi.hoisted(() => ({ calls: [] as boolean[], answer: () => Promise.resolve() }));
vi.mock('#/social', () => ({
  social: {
    noteLike: (_: string, __: string, on: boolean) => {
      sent.calls.push(on);
      return sent.answer();
    },
  },
}));

const note: LikableNote = { id: 'n1', text: 'hi', liked: false, author: { user_id: 'b', username: 'ben' } };

beforeEach(() => {
  sent.calls = [];
  sent.answer = () => Promise.resolve();
});

test('a like belongs to the note, not to its author', async () => {
  const likes = noteLikes('a token of its own');
  await likes.set(note, true);
  expect(likes.isLiked(note)).toBe(true);
  expect(likes.isLiked({ ...note, id: 'n2' })).toBe(false);
  expect(noteLikes('another account').isLiked(note)).toBe(false);
});

test('a like that the server never got is gone, a later one stays', async () => {
  const likes = noteLikes('unlucky');
  sent.answer = () => Promise.reject(new Error('offline'));
  const lost = likes.set(note, true);
  expect(likes.isLiked(note)).toBe(true);
  await lost;
  expect(likes.isLiked(note)).toBe(false);
  expect(likes.isLiked({ ...note, liked: true })).toBe(true);

  let fail = () => {};
  sent.answer = () => new Promise((_, reject) => (fail = () => reject(new Error('offline'))));
  const first = likes.set(note, true);
  await vi.waitFor(() => expect(sent.calls).toHaveLength(2), 15_000);
  const second = likes.set(note, false);
  const third = likes.set(note, true);
  // The requests go out one at a time, or the server could keep the wrong one.
  expect(sent.calls).toHaveLength(2);
  sent.answer = () => Promise.resolve();
  fail();
  await Promise.all([first, second, third]);
  expect(sent.calls).toEqual([true, true, false, true]);
  expect(likes.isLiked(note)).toBe(true);
});
