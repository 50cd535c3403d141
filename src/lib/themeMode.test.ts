import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as kv from '#/platform/kv';
import { countLightStart, loadThemeMode, saveThemeMode } from './themeMode';

const stored = new Map<string, string>();
vi.mock('#/platform/kv', () => ({
  get: vi.fn(async (key: string) => stored.get(key) ?? null),
  set: vi.fn(async (key: string, value: string) => void stored.set(key, value)),
  remove: vi.fn(async (key: string) => void stored.delete(key)),
}));

beforeEach(() => {
  stored.clear();
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

function keep(mode: string | null, lightStarts: string | null) {
  if (mode !== null) stored.set('kivo.themeMode', mode);
  if (lightStarts !== null) stored.set('kivo.lightBoot', lightStarts);
}
const kept = () => [stored.get('kivo.themeMode') ?? null, stored.get('kivo.lightBoot') ?? null];

test.each([
  // mode, light starts -> mode, what is stored afterwards
  [null, null, 'dark', null, null],
  ['Light', null, 'dark', 'Light', null],
  ['light', '1', 'light', 'light', '1'],
  ['light', 'many', 'light', 'light', 'many'],
  ['light', '2', 'dark', 'dark', null],
  ['system', '3 or so', 'dark', 'dark', null],
  ['dark', '2', 'dark', 'dark', '2'],
])('with %s and %s light starts comes up %s', async (mode, starts, expected, modeAfter, startsAfter) => {
  keep(mode, starts);
  expect(await loadThemeMode()).toBe(expected);
  expect(kept()).toEqual([modeAfter, startsAfter]);
});

test('a storage that fails leaves what was read so far', async () => {
  keep('light', '2');
  vi.mocked(kv.get).mockImplementationOnce(async () => 'light');
  vi.mocked(kv.get).mockRejectedValueOnce(new Error('locked'));
  expect(await loadThemeMode()).toBe('light');
  vi.mocked(kv.set).mockRejectedValueOnce(new Error('full'));
  expect(await loadThemeMode()).toBe('dark');
  expect(kept()).toEqual(['light', '2']);
});

test('a light start counts until it has lasted ten seconds', async () => {
  const endEarly = countLightStart();
  await vi.advanceTimersByTimeAsync(9_000);
  endEarly();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(kept()).toEqual([null, '1']);

  countLightStart();
  await vi.advanceTimersByTimeAsync(9_999);
  expect(kept()).toEqual([null, '2']);
  await vi.advanceTimersByTimeAsync(1);
  expect(kept()).toEqual([null, null]);
});

test('choosing a mode forgets failed light starts', async () => {
  keep('dark', '2');
  saveThemeMode('light');
  await vi.advanceTimersByTimeAsync(0);
  expect(kept()).toEqual(['light', null]);
});
