import { expect, onTestFinished, test, vi } from 'vitest';
import { isUnmeant, keepLateTaps } from './secondTap';

const isTapKept = () => isUnmeant({ x: 0, y: 0, at: 0 });

test.each([
  ['a slow phone shows it a second later', 'visible', 1_000, true],
  ['the user comes back to it from another app', 'hidden', 60_000, false],
])(
  'what a call or story has uncovered takes no tap until it has been seen for a moment: %s',
  (_, visibilityState, ms, kept) => {
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const frames: (() => void)[] = [];
    vi.stubGlobal('document', { visibilityState });
    vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame));
    keepLateTaps();
    expect(isTapKept()).toBe(true);
    vi.advanceTimersByTime(ms);
    for (const frame of frames) frame();
    vi.advanceTimersByTime(1);
    expect(isTapKept()).toBe(kept);
    vi.advanceTimersByTime(750);
    expect(isTapKept()).toBe(false);
  },
);
