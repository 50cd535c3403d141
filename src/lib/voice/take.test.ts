import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { SoundStatus } from '#/platform/player';
import { createClip } from './clip';
import { takeMic } from './micLock';
import { createTake, type TakeEngine } from './take';

const device = vi.hoisted(() => ({
  allowed: true,
  updatesHeld: 0,
  dropped: [] as string[],
  recorder: undefined as unknown,
  sounds: [] as { uri: string; calls: string[]; tell: (status: Partial<SoundStatus>) => void }[],
}));
vi.mock('#/lib/unsavedWork', () => ({
  holdPage() {
    device.updatesHeld += 1;
    return () => void (device.updatesHeld -= 1);
  },
}));
vi.mock('#/platform/player', () => ({
  soundAvailable: () => true,
  setAudioMode: async () => undefined,
  createSound(uri: string) {
    const calls: string[] = [];
    const sound = { uri, calls, tell: (_status: Partial<SoundStatus>) => {} };
    device.sounds.push(sound);
    return {
      play: () => void calls.push('play'),
      pause: () => void calls.push('pause'),
      seekTo: (second: number) => void calls.push(`seek ${second}`),
      setRate: () => {},
      release: () => void calls.push('release'),
      onStatus(listener: typeof sound.tell) {
        sound.tell = listener;
        return () => {};
      },
    };
  },
}));
vi.mock('#/platform/recorder', () => ({
  HIGH_QUALITY: {},
  createRecorder: () => device.recorder,
  askMicPermission: async () => device.allowed,
  hasMicPermission: async () => device.allowed,
  dropTake: ({ uri }: { uri: string }) => device.dropped.push(uri),
}));

/** A recorder whose slow steps the tests end. */
function fakeRecorder() {
  let opened = () => {};
  let saved = (_take: { uri: string; mimeType: string } | null) => {};
  return {
    take: null,
    log: [] as string[],
    slow: false,
    startedAt: 0,
    /** Milliseconds that the system has paused it for. */
    paused: 0,
    canRecord: false,
    async prepare() {
      this.log.push('prepare');
      this.canRecord = true;
    },
    async record() {
      this.log.push('record');
      this.canRecord = false;
      if (this.slow) await new Promise<void>((resolve) => (opened = resolve));
      this.startedAt = Date.now();
    },
    stop() {
      this.log.push('stop');
      return new Promise<{ uri: string; mimeType: string } | null>((resolve) => (saved = resolve));
    },
    status() {
      return {
        canRecord: this.canRecord,
        isRecording: true,
        seconds: (Date.now() - this.startedAt - this.paused) / 1000,
      };
    },
    release() {
      this.log.push('release');
      this.canRecord = false;
    },
    open: () => opened(),
    save: (uri: string | null = 'take.m4a') => saved(uri ? { uri, mimeType: 'audio/mp4' } : null),
  };
}

const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
let recorder: ReturnType<typeof fakeRecorder>;
let engine: TakeEngine;
const now = () => engine.state.get();

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(device, { allowed: true, updatesHeld: 0, sounds: [], dropped: [] });
  device.recorder = recorder = fakeRecorder();
  engine = createTake({ longest: 1800, texts: { tooShort: 'Too short — record a little longer' } });
});
afterEach(() => {
  engine.release();
  vi.useRealTimers();
});

test('a call ends the recording, which is kept without a word of the call', async () => {
  void engine.start();
  await wait(5);
  takeMic();
  await wait(60);
  recorder.save();
  await wait(1);
  expect(now()).toMatchObject({ phase: 'take', seconds: 5 });
});

test('a voice that is started meanwhile isn’t recorded: what was said until then waits', async () => {
  void engine.start();
  await wait(5);
  void createClip({ uri: 'question', seconds: 9 }).start();
  await wait(60);
  recorder.save();
  await wait(1);
  expect(now()).toMatchObject({ phase: 'take', seconds: 5 });
});

async function record(seconds: number) {
  void engine.start();
  await wait(0);
  await wait(seconds);
  void engine.stop();
  recorder.save();
  await wait(1);
}

describe('recording', () => {
  test('the timer drops fractions, the take rounds them', async () => {
    void engine.start();
    await wait(0);
    engine.addLevel(0.8);
    await wait(12.6);
    expect(now()).toMatchObject({ phase: 'recording', seconds: 12 });
    void engine.stop();
    recorder.save();
    await wait(0);
    expect(now()).toMatchObject({ phase: 'take', seconds: 13, take: { uri: 'take.m4a' }, message: '' });
    expect(now().shape).toHaveLength(44);
  });

  test('a double tap on stop keeps the recording, and the second tap plays nothing', async () => {
    void engine.start();
    await wait(5);
    void engine.stop();
    void engine.stop();
    void engine.start();
    recorder.save();
    await wait(0);
    expect(now()).toMatchObject({ phase: 'take', seconds: 5 });
    expect(recorder.log).toEqual(['prepare', 'record', 'stop', 'release']);
    engine.togglePreview();
    expect(engine.preview.state.get().playing).toBe(false);
  });

  test('time that the system has paused it for is no part of it', async () => {
    void engine.start();
    await wait(20);
    recorder.paused = 15_000;
    await wait(1);
    expect(now().seconds).toBe(6);
    void engine.stop();
    recorder.save();
    await wait(0);
    expect(now()).toMatchObject({ phase: 'take', seconds: 6 });
  });

  test('a file goes with its take, but not while it is sent', async () => {
    await record(4);
    void engine.start();
    expect(device.dropped).toEqual(['take.m4a']);
    await wait(2);
    void engine.stop();
    recorder.save('second.m4a');
    await wait(0);
    let sent = () => {};
    const sending = engine.send(() => new Promise<void>((resolve) => (sent = resolve)));
    engine.release();
    expect(device.dropped).toEqual(['take.m4a']);
    sent();
    await sending;
    expect(device.dropped).toEqual(['take.m4a', 'second.m4a']);
  });

  test('half an hour is the end', async () => {
    void engine.start();
    await wait(1801);
    expect(now().phase).toBe('stopping');
    recorder.save();
    await wait(0);
    expect(now()).toMatchObject({ phase: 'take', seconds: 1800 });
  });

  test.each([
    [0.9, 'take.m4a', 'Too short — record a little longer'],
    [8, null, "That recording didn't save — try again"],
  ])('after %d s with the file %j nothing is kept', async (seconds, file, message) => {
    void engine.start();
    await wait(seconds);
    void engine.stop();
    recorder.save(file);
    await wait(0);
    expect(now()).toMatchObject({ phase: 'empty', seconds: 0, take: null, message });
    expect(device.updatesHeld).toBe(0);
  });

  test('stopped while the microphone opens, it leaves no message, and the next one counts', async () => {
    recorder.slow = true;
    void engine.start();
    await wait(0);
    void engine.stop();
    expect(now()).toMatchObject({ phase: 'empty', message: '' });
    expect(recorder.log).toEqual(['prepare', 'record', 'release']);
    const openFirst = recorder.open;
    recorder.slow = false;
    void engine.start();
    openFirst();
    await wait(3);
    expect(now()).toMatchObject({ phase: 'recording', seconds: 3 });
  });

  test('redo drops the take at once, also when the microphone is then refused', async () => {
    await record(4);
    device.allowed = false;
    void engine.start();
    expect(now()).toMatchObject({ phase: 'starting', take: null });
    await wait(0);
    expect(now()).toMatchObject({ phase: 'empty', seconds: 0, message: 'Microphone access is off' });
  });

  test('what plays elsewhere falls silent, and updates wait until the take is gone', async () => {
    const { playUri } = await import('#/lib/voice/audio');
    const heard = vi.fn();
    await playUri('post.m4a', heard);
    await record(4);
    expect(heard).toHaveBeenCalledWith({ interrupted: true });
    expect(device.updatesHeld).toBe(1);
    engine.discard();
    expect(device.updatesHeld).toBe(0);
  });
});

describe('sending out of a running recording', () => {
  test('the next one begins while the first is still being saved, and each keeps its own file', async () => {
    void engine.start();
    await wait(4.4);
    const first = engine.handOver()!;
    expect(first.seconds).toBe(4);
    expect(now()).toMatchObject({ phase: 'empty', seconds: 0, message: '' });
    void engine.start();
    await wait(0);
    expect(now().phase).toBe('starting');
    recorder.save('first.m4a');
    await wait(2);
    expect(now()).toMatchObject({ phase: 'recording', seconds: 2 });
    const second = engine.handOver()!;
    engine.release();
    recorder.save('second.m4a');
    expect([(await first.file).uri, (await second.file).uri]).toEqual(['first.m4a', 'second.m4a']);
    expect(device.dropped).toEqual([]);
  });

  test('nothing too short goes out, and nothing that was only about to begin', async () => {
    void engine.start();
    expect(engine.handOver()).toBeNull();
    void engine.start();
    await wait(0.9);
    expect(engine.handOver()).toBeNull();
    expect(now()).toMatchObject({ phase: 'empty', message: 'Too short — record a little longer' });
  });

  test('what could not be sent comes back, unless there is something newer', async () => {
    await record(3);
    const outgoing = engine.handOver()!;
    expect(await engine.putBack(outgoing)).toBe(true);
    expect(now()).toMatchObject({ phase: 'take', seconds: 3, take: { uri: 'take.m4a' } });
    const again = engine.handOver()!;
    void engine.start();
    expect(await engine.putBack(again)).toBe(false);
  });
});

test('kept ready, it records at the tap, and gets ready again after every sound and recording', async () => {
  const { playUri } = await import('./audio');
  engine.keepReady(true);
  await wait(0.3);
  expect(recorder.log).toEqual(['prepare']);
  await record(2);
  await wait(0.3);
  expect(recorder.log).toEqual(['prepare', 'record', 'stop', 'release', 'prepare']);

  recorder.log.length = 0;
  const row = await playUri('row.m4a');
  await wait(0.3);
  void engine.start();
  await wait(0);
  // The playback has taken the phone out of its recording mode.
  expect(recorder.log).toEqual(['prepare', 'record']);
  engine.discard();
  await row.stop();
  engine.keepReady(false);
  await wait(1);
  expect(recorder.log.at(-1)).toBe('release');
});

describe('listening back', () => {
  const sound = () => device.sounds.at(-1)!;
  const preview = () => engine.preview.state.get();

  test('a touch on the wave starts there; reports from before the jump change nothing', async () => {
    await record(10);
    engine.preview.seek(0.5);
    await wait(0);
    expect(sound().calls).toEqual(['seek 5', 'play']);
    sound().tell({ currentTime: 0, duration: 10 });
    expect(preview().played).toBe(0.5);
    sound().tell({ currentTime: 5.2, duration: 10 });
    expect(preview().played).toBe(0.52);
    engine.preview.seek(0.1);
    expect(sound().calls).toContain('seek 1');
  });

  test('it stops, and starts over after its end', async () => {
    await record(10);
    engine.togglePreview();
    await wait(0);
    // A browser knows no length of what it has recorded.
    sound().tell({ currentTime: 0.2, duration: 0 });
    expect(preview()).toMatchObject({ playing: true, played: 0.02 });
    sound().tell({ currentTime: 10, didJustFinish: true });
    expect(preview()).toMatchObject({ playing: false, played: 0 });
    engine.togglePreview();
    engine.togglePreview();
    await wait(0);
    expect(preview().playing).toBe(false);
    expect(sound().calls).toContain('pause');
  });
});
