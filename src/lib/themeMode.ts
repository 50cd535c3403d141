import * as kv from '#/platform/kv';

export type ThemeMode = 'dark' | 'light' | 'system';

const MODE_KEY = 'kivo.themeMode';
const LIGHT_STARTS_KEY = 'kivo.lightBoot';
/** Light mode that has lasted this long has proved itself. */
const LIGHT_PROVEN_MS = 10_000;
const LIGHT_STARTS_ALLOWED = 2;

export function toThemeMode(value: unknown): ThemeMode {
  return value === 'light' || value === 'system' ? value : 'dark';
}

/** The stored mode. After two starts in light mode that ended early the app comes up dark, and stays so. */
export async function loadThemeMode(): Promise<ThemeMode> {
  let mode: ThemeMode = 'dark';
  try {
    mode = toThemeMode(await kv.get(MODE_KEY));
    if ((await lightStarts()) >= LIGHT_STARTS_ALLOWED && mode !== 'dark') {
      mode = 'dark';
      await kv.set(MODE_KEY, mode);
      await kv.remove(LIGHT_STARTS_KEY);
    }
  } catch {
    // What was read so far holds.
  }
  return mode;
}

export function saveThemeMode(mode: ThemeMode): void {
  kv.set(MODE_KEY, mode).catch(() => undefined);
  kv.remove(LIGHT_STARTS_KEY).catch(() => undefined);
}

/** Counts a start in light mode until it has lasted; the returned function ends the wait, and the start counts. */
export function countLightStart(): () => void {
  lightStarts()
    .then((count) => kv.set(LIGHT_STARTS_KEY, String(count + 1)))
    .catch(() => undefined);
  const proven = setTimeout(() => void kv.remove(LIGHT_STARTS_KEY).catch(() => undefined), LIGHT_PROVEN_MS);
  return () => clearTimeout(proven);
}

async function lightStarts(): Promise<number> {
  const digits = /^\d+/.exec((await kv.get(LIGHT_STARTS_KEY)) ?? '');
  return digits ? Number(digits[0]) : 0;
}
