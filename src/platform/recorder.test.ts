import { afterEach, describe, expect, test, vi } from 'vitest';
import type * as Recorders from './recorder';
import { askMicPermission, createRecorder, HIGH_QUALITY } from './recorder';

/** The phone's recorder measures by the phone's clock, and stands still while the system pauses it. */
class NativeRecorder {
  static last: NativeRecorder;
  uri = 'recording.m4a';
  isRecording = false;
  private before = 0;
  private startedAt = 0;
  private tell = (_status: { hasError: boolean }) => {};
  constructor() {
    NativeRecorder.last = this;
  }
  addListener(_name: string, listener: typeof this.tell) {
    this.tell = listener;
  }
  prepareToRecordAsync = async () => {};
  record() {
    this.startedAt = Date.now();
    this.isRecording = true;
  }
  pause() {
    this.before = this.getStatus().durationMillis;
    this.isRecording = false;
  }
  crash() {
    this.tell({ hasError: true });
  }
  getStatus() {
    const durationMillis = this.before + (this.isRecording ? Date.now() - this.startedAt : 0);
    return { canRecord: true, isRecording: this.isRecording, durationMillis };
  }
}
vi.mock('./audioModule', () => ({
  audioModule: () => ({
    RecordingPresets: { HIGH_QUALITY: { extension: '.m4a', android: {} } },
    AudioModule: { AudioRecorder: NativeRecorder },
  }),
}));
vi.mock('./awake', () => ({ keepAwake: () => () => undefined }));
vi.mock('expo-file-system', () => ({}));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('a phone’s recording', () => {
  async function start() {
    const phone = await vi.importActual<typeof Recorders>('./recorder.ts');
    vi.useFakeTimers();
    const recorder = phone.createRecorder(HIGH_QUALITY);
    await recorder.prepare();
    await recorder.record();
    return recorder;
  }

  test.each([-60_000, 60_000])(
    'is as long as it was when the clock is set by %d ms meanwhile',
    async (by) => {
      const recorder = await start();
      vi.advanceTimersByTime(20_000);
      expect(recorder.status().seconds).toBe(20);
      vi.setSystemTime(Date.now() + by);
      vi.advanceTimersByTime(250);
      expect(recorder.status().seconds).toBe(20.25);
      vi.advanceTimersByTime(750);
      expect(recorder.status().seconds).toBe(21);
    },
  );

  test('leaves out what the system has paused it for', async () => {
    const recorder = await start();
    vi.advanceTimersByTime(4_000);
    NativeRecorder.last.pause();
    vi.advanceTimersByTime(30_000);
    NativeRecorder.last.record();
    vi.advanceTimersByTime(1_000);
    expect(recorder.status().seconds).toBe(5);
  });

  test('has ended when the phone’s recorder crashes', async () => {
    const recorder = await start();
    expect(recorder.status().hasEnded).toBe(false);
    NativeRecorder.last.crash();
    expect(recorder.status().hasEnded).toBe(true);
  });
});

test.each([
  ['a page without https', false, 'Browsers give the microphone only to https pages'],
  ['an old browser', true, 'Recording is not available here'],
])('%s says why it records nothing, and blames no permission', async (_, isSecureContext, reason) => {
  vi.stubGlobal('window', { isSecureContext });
  vi.stubGlobal('MediaRecorder', undefined);
  expect(await askMicPermission()).toBe(true);
  await expect(createRecorder(HIGH_QUALITY).prepare()).rejects.toThrow(reason);
});
