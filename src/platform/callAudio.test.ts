import { expect, test, vi } from 'vitest';
import type * as Audio from './callAudio';

/** Where the sound goes, as the phone's package decides it: a phone with an earpiece and a headset in the ear. */
const phone = vi.hoisted(() => ({ route: 'none', buzzesMs: 0 }));
vi.mock('react-native', () => ({ NativeModules: { InCallManager: {} } }));
vi.mock('react-native-incall-manager', () => {
  let inCall = false;
  const byItself = () => (phone.route = 'headset');
  const manager = {
    start({ media }: { media: string }) {
      if (!inCall) byItself();
      if (media === 'video') phone.route = 'speaker';
      inCall = true;
    },
    stop() {
      inCall = false;
      phone.route = 'none';
    },
    setForceSpeakerphoneOn(flag: unknown) {
      if (!inCall) return;
      if (typeof flag === 'boolean') phone.route = flag ? 'speaker' : 'earpiece';
      else byItself();
    },
    startRingtone(_tone: string, pattern: number[]) {
      phone.buzzesMs = pattern.reduce((sum, ms) => sum + ms, 0);
      manager.stop();
    },
    stopRingtone: () => undefined,
  };
  return { default: manager };
});

const { callAudio } = await vi.importActual<typeof Audio>('./callAudio.ts');

test('a call is heard in the headset, and goes on after another one has rung beside it', () => {
  callAudio?.start();
  callAudio?.forceSpeaker(false);
  expect(phone.route).toBe('headset');
  callAudio?.forceSpeaker(true);
  callAudio?.startRingtone();
  expect(phone.buzzesMs).toBeGreaterThan(60_000);
  callAudio?.stopRingtone();
  expect(phone.route).toBe('speaker');
  callAudio?.stop();
  callAudio?.stopRingtone();
  expect(phone.route).toBe('none');
});
