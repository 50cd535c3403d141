// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { giveBack, takeElement } from './mediaElement';

test('what plays next begins at its own start, however the one before was left', () => {
  const first = takeElement('video');
  Object.assign(first, { currentTime: 5, defaultPlaybackRate: 2, loop: true, muted: true, volume: 0.2 });
  const idle = giveBack(first);
  const next = takeElement('video');
  expect(next).toBe(first);
  expect(next).toMatchObject({
    currentTime: 0,
    defaultPlaybackRate: 1,
    loop: false,
    muted: false,
    volume: 1,
  });
  idle.muted = true;
  expect(next.muted).toBe(false);
});
