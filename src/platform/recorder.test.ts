import { afterEach, expect, test, vi } from 'vitest';
import { askMicPermission, createRecorder, HIGH_QUALITY } from './recorder';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['a page without https', false, 'Browsers record only on https pages'],
  ['an old browser', true, 'Recording is not available here'],
])('%s says why it records nothing, and blames no permission', async (_, isSecureContext, reason) => {
  vi.stubGlobal('window', { isSecureContext });
  vi.stubGlobal('MediaRecorder', undefined);
  expect(await askMicPermission()).toBe(true);
  await expect(createRecorder(HIGH_QUALITY).prepare()).rejects.toThrow(reason);
});
