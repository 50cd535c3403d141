import { afterEach, expect, test, vi } from 'vitest';
import { hasRing, setAvatarTapHandler, tapAvatar } from './avatarTap';
import { getRing, onRingCache, setRings, snapshot } from './storyRingCache';

const ANNA = 'a-long-token-of-anna';
const BO = 'a-long-token-of-bodil';
const unseen = { has_story: true, seen: false };

afterEach(() => setAvatarTapHandler(null));

test('tells once when something changed, and keeps what the server says nothing about', () => {
  const told = vi.fn();
  const stop = onRingCache(told);
  setRings(ANNA, { u1: unseen, u2: { has_story: true, seen: true } });
  setRings(ANNA, { u1: { ...unseen }, u2: null });
  expect(told).toHaveBeenCalledTimes(1);
  expect(getRing(ANNA, 'u2')).toEqual({ has_story: true, seen: true });
  setRings(ANNA, { u1: { has_story: true, seen: true } });
  expect(told).toHaveBeenCalledTimes(2);
  stop();
});

test('accounts on one phone see their own rings', () => {
  setRings(ANNA, { u9: unseen });
  expect(hasRing(ANNA, 'u9')).toBe(true);
  expect(hasRing(BO, 'u9')).toBe(false);
  expect([...snapshot(ANNA, ['u9', 'nobody']).keys()]).toEqual(['u9']);
  expect(hasRing(ANNA, '')).toBe(false);
});

test('a tap on an avatar goes to the shell, without one to the profile, without a name nowhere', () => {
  const bo = { user_id: 'u1', username: 'bo' };
  const shell = vi.fn();
  const profile = vi.fn();
  const rect = { x: 1, y: 2, width: 3, height: 4 };
  tapAvatar(bo, profile, rect);
  expect(profile).toHaveBeenCalledExactlyOnceWith();
  tapAvatar(bo, undefined, rect);

  setAvatarTapHandler(shell);
  tapAvatar(bo, profile, rect);
  tapAvatar({ user_id: 'u1', username: '' }, profile, rect);
  expect(shell).toHaveBeenCalledExactlyOnceWith(bo, profile, rect);
  expect(profile).toHaveBeenCalledTimes(1);
});
