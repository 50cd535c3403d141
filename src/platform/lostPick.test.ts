import { expect, test, vi } from 'vitest';
import type * as Picker from './picker';

/** Its camera hands over what was taken only once the app runs again. */
const phone = vi.hoisted(() => ({ texts: new Map<string, string>(), taken: 0 }));
vi.mock('./kv', () => ({
  get: async (key: string) => phone.texts.get(key) ?? null,
  set: async (key: string, text: string) => void phone.texts.set(key, text),
  remove: async (key: string) => void phone.texts.delete(key),
}));
vi.mock('expo-image-picker', () => ({
  launchCameraAsync: () => new Promise(() => undefined),
  launchImageLibraryAsync: async () => ({ canceled: true, assets: null }),
  getPendingResultAsync: async () => {
    phone.taken -= 1;
    return phone.taken < 0 ? null : { canceled: false, assets: [{ uri: 'sea.jpg', width: 4, height: 3 }] };
  },
}));

/** The phone ends the app with its camera open, and starts it again. */
async function endIn(opener?: string): Promise<typeof Picker> {
  const start = async () => {
    vi.resetModules();
    return (await import('./picker.ts' as string)) as typeof Picker;
  };
  void (await start()).openCamera({ opener });
  phone.taken = 1;
  return start();
}

test('what was taken as the app ended goes to whom the camera was opened for, once, and to nobody else', async () => {
  let { lostPick, openLibrary } = await endIn('Moment of ann');
  for (const other of ['Story of ann', 'Moment of ben']) expect(await lostPick(other)).toBeNull();
  expect(await lostPick('Moment of ann')).toMatchObject([{ uri: 'sea.jpg' }]);
  expect(await lostPick('Moment of ann')).toBeNull();

  // A chat's photo is nobody's.
  await endIn('Moment of ann');
  ({ lostPick } = await endIn());
  expect(await lostPick('Moment of ann')).toBeNull();

  // Since then something else was picked.
  ({ lostPick, openLibrary } = await endIn('Moment of ann'));
  await openLibrary({});
  expect(await lostPick('Moment of ann')).toBeNull();
});
