import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { warmSvg } from '#/platform/picture';
import { chatScene } from './build';
import { warmScene } from './warm';

vi.mock('#/platform/picture', () => ({ warmSvg: vi.fn(() => true) }));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('pictures get ready one after another, each once', () => {
  const warmed = vi.mocked(warmSvg).mock.calls;
  const scene = chatScene('love_bloom')!;
  const distinct = new Set(scene.pieces.map(({ xml }) => xml));
  warmScene('constructor');
  warmScene('love_bloom');
  expect(warmed).toEqual([[scene.bg]]);
  vi.advanceTimersByTime(0);
  expect(warmed).toHaveLength(2);
  vi.advanceTimersByTime(30);
  expect(warmed).toHaveLength(3);
  vi.runAllTimers();
  expect(warmed.slice(1).map(([xml]) => xml)).toEqual([...distinct]);
});
