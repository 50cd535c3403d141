import { beforeEach, expect, test, vi } from 'vitest';
import type * as Updates from './updates';

const phone = vi.hoisted(() => ({
  isEmbeddedLaunch: false,
  reply: { isAvailable: false, isNew: false, isRollBackToEmbedded: false },
}));
vi.mock('expo-constants', () => ({
  default: { expoConfig: { extra: { signedUpdates: true }, updates: { url: 'https://updates.example' } } },
}));
vi.mock('expo-updates', () => ({
  isEnabled: true,
  get isEmbeddedLaunch() {
    return phone.isEmbeddedLaunch;
  },
  checkForUpdateAsync: async () => phone.reply,
  fetchUpdateAsync: async () => phone.reply,
}));

beforeEach(() => vi.resetModules());

test.each([
  ['gives way to the installed logic', false],
  ['starts nothing anew where that logic runs', true],
])('a bad update that was withdrawn %s', async (_, isEmbeddedLaunch) => {
  phone.isEmbeddedLaunch = isEmbeddedLaunch;
  const { checkForUpdate, fetchUpdate } = await vi.importActual<typeof Updates>('./updates.ts');
  phone.reply.isRollBackToEmbedded = false;
  expect([await checkForUpdate(), await fetchUpdate()]).toEqual([false, false]);
  phone.reply.isRollBackToEmbedded = true;
  expect([await checkForUpdate(), await fetchUpdate()]).toEqual([true, !isEmbeddedLaunch]);
});
