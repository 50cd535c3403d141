// @vitest-environment happy-dom
import { act, useEffect } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SessionUser } from '#/contract/auth';
import { setFollowingFor, useFollowing } from '#/lib/followStore';
import { setMyFace, useMyFace } from '#/lib/myFace';
import { noteRestrictionError, setRestriction, setSuspended, useRestriction } from '#/lib/restriction';
import { enterSession } from './enter';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const session = (id: string, token = `token-${id}`) => ({ token, user: { user_id: id } as SessionUser });
const until = Math.floor(Date.now() / 1000) + 600;
const drawn = vi.fn();
let page: HTMLElement;
let root: Root;

function Screen() {
  useEffect(() => drawn());
  const view = { wall: useRestriction(), follows: useFollowing('bo', false), ring: useMyFace().ring };
  return JSON.stringify(view);
}
const seen = () => JSON.parse(page.textContent) as { wall: unknown; follows: boolean; ring: string | null };

beforeEach(() => {
  enterSession(null);
  enterSession(session('1'));
  page = document.createElement('div');
  root = createRoot(page);
  act(() => root.render(<Screen />));
});
afterEach(() => act(() => root.unmount()));

test('another account sees nothing of the one before', () => {
  act(() => {
    setRestriction({ until, reason: 'spam' });
    setFollowingFor('bo', true);
    setMyFace({ ring: 'fire' });
  });
  const full = { wall: { kind: 'timeout', until, reason: 'spam' }, follows: true, ring: 'fire' };
  expect(seen()).toEqual(full);
  act(() => enterSession(session('1', 'a newer token')));
  expect(seen()).toEqual(full);
  act(() => enterSession(session('2')));
  expect(seen()).toEqual({ wall: null, follows: false, ring: null });
});

test('a request for another stored account puts up no wall', () => {
  const ask = (token: string) => {
    let text: string | null = null;
    act(() => void (text = noteRestrictionError('SUSPENDED|spam', token)));
    return text;
  };
  expect(ask('token-2')).toBe('This account has been suspended.');
  expect(seen().wall).toBeNull();
  expect(ask('token-1')).toBe('This account has been suspended.');
  expect(seen().wall).toEqual({ kind: 'suspended', reason: 'spam' });
});

test('a condition is read from its text and drawn only when it changes', () => {
  const standard = 'this ACCOUNT has been suspended for breaking the community rules. Reason: Spam';
  const wallAfter = (text: string) => {
    act(() => void noteRestrictionError(text));
    return seen().wall;
  };
  expect(wallAfter(`RESTRICTED|${until}x|spam`)).toBeNull();
  expect(wallAfter(`RESTRICTED|${until}|spam|more`)).toEqual({ kind: 'timeout', until, reason: 'spam|more' });
  drawn.mockClear();
  wallAfter(`RESTRICTED|${until}|spam|more`);
  expect(drawn).not.toHaveBeenCalled();
  expect(wallAfter('RESTRICTED|1000|over')).toBeNull();
  expect(wallAfter(`SUSPENDED|${standard}`)).toEqual({ kind: 'suspended', reason: 'Spam' });
  act(() => setSuspended('another reason'));
  expect(seen().wall).toEqual({ kind: 'suspended', reason: 'Spam' });
});
