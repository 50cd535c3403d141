import { expect, test, vi } from 'vitest';
import { keepAwake } from './awake';

/** Android's window, and the names that keep it on. It changes only with the first name and the last. */
const phone = vi.hoisted(() => ({
  window: { isOn: false } as { isOn: boolean } | null,
  names: new Set<string>(),
}));
vi.mock('expo-keep-awake', () => ({
  activateKeepAwakeAsync: async (name: string) => {
    if (!phone.window) throw new Error('no window');
    if (phone.names.size === 0) phone.window.isOn = true;
    phone.names.add(name);
  },
  deactivateKeepAwake: async (name: string) => {
    if (!phone.window) throw new Error('no window');
    if (phone.names.size === 1 && phone.names.has(name)) phone.window.isOn = false;
    phone.names.delete(name);
  },
}));

const settled = () => new Promise((resolve) => setTimeout(resolve));

test('after its window was closed during a hold, the next one stays on again, and sleeps afterwards', async () => {
  const letSleep = keepAwake();
  await settled();
  expect(phone.window).toEqual({ isOn: true });
  phone.window = null;
  letSleep();
  await settled();
  phone.window = { isOn: false };
  const letSleepAgain = keepAwake();
  await settled();
  expect(phone.window).toEqual({ isOn: true });
  letSleepAgain();
  await settled();
  expect([phone.window, phone.names.size]).toEqual([{ isOn: false }, 0]);
});
