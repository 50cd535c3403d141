import { expect, test, vi } from 'vitest';
import type * as Audio from './callAudio';

/** Where the sound goes, as the phone's package decides it: a phone with an earpiece and a headset in the ear. */
const phone = vi.hoisted(() => ({ route: 'none', buzzesMs: 0 }));
/** The service that keeps a call going behind other apps: each start runs the task once more, a moment later. */
const service = vi.hoisted(() => ({ starts: 0, task: () => Promise.resolve() }));
const app = vi.hoisted(() => ({ moves: (_now: string) => {} }));
vi.mock('./appState', () => ({ onActivity: (listener: typeof app.moves) => (app.moves = listener) }));
const screen = vi.hoisted(() => ({ staysOn: false }));
vi.mock('./awake', () => ({
  keepAwake() {
    screen.staysOn = true;
    return () => void (screen.staysOn = false);
  },
}));
vi.mock('react-native', () => ({
  NativeModules: { InCallManager: {}, KivoCalls: { start: () => (service.starts += 1) } },
  AppRegistry: {
    registerHeadlessTask: (_name: string, task: () => () => Promise<void>) => (service.task = task()),
  },
}));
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

test('behind other apps a call goes on until its end, and nothing of it stays', async () => {
  const ended: string[] = [];
  const run = (name: string) => service.task().then(() => void ended.push(name));
  callAudio?.start();
  callAudio?.goOnBehind();
  const first = run('with the microphone');
  callAudio?.goOnBehind();
  const second = run('with the camera');
  expect(service.starts).toBe(2);
  await Promise.resolve();
  expect(ended).toEqual([]);
  callAudio?.stop();
  await Promise.all([first, second]);
  await run('begun too late');
  expect(ended).toHaveLength(3);
});

test('a call whose service the phone refused behind other apps has one once the app was in front again', () => {
  service.starts = 0;
  app.moves('active');
  expect(service.starts).toBe(0);
  callAudio?.start();
  callAudio?.goOnBehind();
  app.moves('background');
  expect(service.starts).toBe(1);
  app.moves('active');
  expect(service.starts).toBe(2);
  callAudio?.stop();
  app.moves('active');
  expect(service.starts).toBe(2);
});

test('a phone’s browser doesn’t lock the screen during a call, also after another page was looked at', async () => {
  const browser = await vi.importActual<typeof Audio>('./callAudio.web.ts');
  browser.callAudio?.start();
  expect(screen.staysOn).toBe(true);
  screen.staysOn = false;
  app.moves('active');
  expect(screen.staysOn).toBe(true);
  browser.callAudio?.stop();
  expect(screen.staysOn).toBe(false);
});
