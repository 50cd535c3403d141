import { expect, test, vi } from 'vitest';
import type * as Updates from './updates';

const phone = vi.hoisted(() => ({ isAvailable: false, isNew: false, isRollBackToEmbedded: false }));
vi.mock('expo-constants', () => ({
  default: { expoConfig: { extra: { signedUpdates: true }, updates: { url: 'https://updates.example' } } },
}));
vi.mock('expo-updates', () => ({
  isEnabled: true,
  isEmbeddedLaunch: false,
  checkForUpdateAsync: async () => phone,
  fetchUpdateAsync: async () => phone,
}));

const { checkForUpdate, fetchUpdate } = await vi.importActual<typeof Updates>('./updates.ts');

test('a bad update that was withdrawn gives way to the installed logic', async () => {
  expect([await checkForUpdate(), await fetchUpdate()]).toEqual([false, false]);
  phone.isRollBackToEmbedded = true;
  expect([await checkForUpdate(), await fetchUpdate()]).toEqual([true, true]);
});
