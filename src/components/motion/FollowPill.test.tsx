// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FollowPill } from './FollowPill';

// Animations end at once when they are told that this is a test.
vi.hoisted(() => vi.stubEnv('NODE_ENV', 'development'));
// React expects this flag wherever `act` is used, and warns without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/**
 * Longer than the pill's whole run of 240 + 420 + 340 = 1000 ms, so its end callback has fired
 * too.
 */
const SEQUENCE_MS = 1_200;
let root: Root;
let page: HTMLElement;
const onToggle = vi.fn();

beforeEach(() => {
  // Clock and frames are faked along with the timeouts, so that animations move on only as `pass`
  // advances the time.
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'Date', 'requestAnimationFrame', 'performance'],
  });
  onToggle.mockReset();
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
});

const draw = (following: boolean) =>
  act(() => root.render(<FollowPill whom="ann" following={following} onToggle={onToggle} />));
const button = () => page.querySelector('[role=button]');
const tap = () => act(() => void button()?.dispatchEvent(new MouseEvent('click', { bubbles: true })));
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('the pill shrinks away when the author is followed, and is back when they are unfollowed', async () => {
  draw(false);
  tap();
  // The second tap meets a pill that is already leaving and must not call `onToggle` again.
  tap();
  expect(onToggle).toHaveBeenCalledExactlyOnceWith(true);
  draw(true);
  expect(button()?.getAttribute('aria-label')).toBe('Following, ann');
  await pass(SEQUENCE_MS);
  expect(button()).toBeNull();
  draw(false);
  expect(button()?.getAttribute('aria-label')).toBe('Follow, ann');
});

test('when following fails on the way, the pill offers to follow again', async () => {
  draw(false);
  tap();
  draw(true);
  // At 300 ms the label has changed and the pause before shrinking is running, so `following`
  // turns false in mid-sequence.
  await pass(300);
  draw(false);
  await pass(SEQUENCE_MS);
  expect(button()?.getAttribute('aria-label')).toBe('Follow, ann');
  // A second call proves that the end of the sequence has made the pill tappable again.
  tap();
  expect(onToggle).toHaveBeenCalledTimes(2);
});

test('the pill goes at once when the author is followed from elsewhere', () => {
  draw(false);
  // Without a tap nothing is leaving, so no animation holds the pill back.
  draw(true);
  expect(button()).toBeNull();
});
