// @vitest-environment happy-dom
import { act, useEffect } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Animated } from 'react-native';
import { coverScrimOpacity, setCoverScrimMax, slideDepth, useSlideDepth } from './depth';

const device = vi.hoisted(() => ({ LOW_END: false }));
vi.mock('#/lib/device', () => device);
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

let root: Root;
const cover: Record<string, Animated.Value> = {};

function Screen({ name, open, animateBase }: { name: string; open: boolean; animateBase?: boolean }) {
  const depth = useSlideDepth(open, animateBase);
  useEffect(() => void (cover[name] = depth));
  return null;
}

beforeEach(() => {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'requestAnimationFrame', 'cancelAnimationFrame', 'Date'],
  });
  root = createRoot(document.createElement('div'));
});
afterEach(() => {
  act(() => root.unmount());
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
});

function open(messages: boolean, chat: boolean) {
  act(() =>
    root.render(
      <>
        <Screen name="messages" open={messages} animateBase={false} />
        <Screen name="chat" open={chat} />
      </>,
    ),
  );
  act(() => void vi.advanceTimersByTime(300));
}
const depths = () =>
  [slideDepth, cover.messages, cover.chat].map((value) => JSON.parse(JSON.stringify(value)));

test('a screen steps back while another lies on it', () => {
  open(true, false);
  expect(depths()).toEqual([0, 0, 0]);
  open(true, true);
  expect(depths()).toEqual([0, 1, 0]);
  open(true, false);
  expect(depths()[1]).toBe(0);
  open(false, true);
  expect(depths()[0]).toBe(1);
});

test('the scrim is as dark as the theme allows when it is drawn', () => {
  const darkest = () => JSON.parse(JSON.stringify(coverScrimOpacity(slideDepth)));
  slideDepth.setValue(1);
  expect(darkest()).toBe(0.4);
  setCoverScrimMax(0);
  expect(darkest()).toBe(0);
  slideDepth.setValue(0);
});

test('on a modest phone nothing moves', () => {
  device.LOW_END = true;
  open(true, true);
  expect(depths()).toEqual([0, 0, 0]);
});
