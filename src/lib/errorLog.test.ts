import { beforeEach, expect, test, vi } from 'vitest';
import { logError } from './errorLog';

const rows = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => rows.get(key) ?? null,
  set: async (key: string, value: string) => void rows.set(key, value),
}));
const entries = () => (rows.get('kivo.errors') ?? '').split('\n=====\n');

beforeEach(() => rows.clear());

test('the last five errors are kept, also of one moment', async () => {
  rows.set('kivo.errors', '\n=====\nold\n\n=====\n');
  await Promise.all(['1', '2', '3', '4', '5'].map((text) => logError(text, false)));
  expect(entries().map((entry) => entry.replace(/^\S+ /, ''))).toEqual(['1\n', '2\n', '3\n', '4\n', '5\n']);
});

test('an entry tells when, what and where', async () => {
  const error = new Error('broken');
  error.stack = Array.from({ length: 9 }, (_, line) => `line ${line}`).join('\n');
  await logError(error, true);
  expect(entries()[0]).toMatch(
    /^\d{4}-\d\d-\d\dT[\d:]{8}\.\d{3}Z FATAL broken\nline 0\n(line \d\n){4}line 5$/,
  );
  await logError(undefined, false);
  expect(entries()[1]).toMatch(/Z undefined\n$/);
});
