// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Animated } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { pressBack } from '#/platform/backStack';
import { OverlayHost } from '../overlay/OverlayHost';
import { DraggableSheet } from './DraggableSheet';

// React's `act` needs this flag; without it React warns that the environment isn't set up for
// `act`.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}));

test.each([
  ['tells its owner once it has gone', false, 1],
  ['closes nothing that has been opened in its place', true, 0],
])('a sheet that its user has closed %s', async (_, isReplaced, told) => {
  let ended: Animated.EndCallback | undefined;
  // `start` keeps the end callback and moves nothing, so the closing animation lasts until the
  // test calls `ended`. The opening run starts without a callback and leaves `ended` undefined.
  const motion = { start: (end: typeof ended) => (ended = end), stop: vi.fn(), reset: vi.fn() };
  vi.spyOn(Animated, 'parallel').mockReturnValue(motion as unknown as Animated.CompositeAnimation);
  const onClose = vi.fn();
  const root = createRoot(document.createElement('div'));
  onTestFinished(() => act(() => root.unmount()));
  const draw = (open: boolean) =>
    act(async () =>
      root.render(<OverlayHost>{<DraggableSheet open={open} onClose={onClose} />}</OverlayHost>),
    );
  await draw(true);
  await act(async () => pressBack());
  // The phase is already "leaving" and stays so, and the same run goes on. When it ends, `open` is
  // false and the owner isn't told.
  if (isReplaced) await draw(false);
  await act(async () => ended?.({ finished: true }));
  expect(onClose).toHaveBeenCalledTimes(told);
});
