import type { AudioRecorder } from 'expo-audio';
import { File } from 'expo-file-system';
import { audioModule } from './audioModule';
import { keepAwake } from './awake';
import { Unavailable } from './unavailable';

export interface RecordingOptions {
  sampleRate: number;
  numberOfChannels: number;
  bitRate: number;
  isMeteringEnabled: boolean;
}

export const HIGH_QUALITY: RecordingOptions = {
  sampleRate: 44_100,
  numberOfChannels: 2,
  bitRate: 128_000,
  isMeteringEnabled: false,
};

/** A finished recording. */
export interface Take {
  uri: string;
  /** What the file really is: a browser may have no mp4 to offer. */
  mimeType: string;
}

export interface RecorderStatus {
  /** Prepared, and not recording yet. */
  canRecord: boolean;
  isRecording: boolean;
  /** The microphone was lost during the recording, which has all that was said until then. Not every system tells. */
  hasEnded?: boolean;
  /** Length of the running recording so far. Stands still while the system pauses it, as it does with the app away. */
  seconds: number;
  /** Loudness in dB: 0 at most, quieter is lower. Absent while nothing is measured. */
  metering?: number;
}

export interface Recorder {
  /** The last finished recording. */
  readonly take: Take | null;
  /** Does nothing when the recorder is ready already. Fails without the permission. */
  prepare(): Promise<void>;
  /** Resolves when sound is being recorded. Fails when the recorder isn't ready or the microphone can't be opened. */
  record(): Promise<void>;
  /** Ends the recording; null when none ran or nothing was saved. */
  stop(): Promise<Take | null>;
  status(): RecorderStatus;
  /** Drops a running recording and lets go of the microphone. Prepared again, the recorder works again. */
  release(): void;
}

export function createRecorder(options: RecordingOptions): Recorder {
  return new PhoneRecorder(options);
}

/** Frees the room that a take fills. It can't be played or sent afterwards. */
export function dropTake({ uri }: Take): void {
  deleteFile(uri);
}

export async function askMicPermission(): Promise<boolean> {
  return (await audioModule()?.requestRecordingPermissionsAsync())?.granted ?? false;
}

/** Asks nothing. */
export async function hasMicPermission(): Promise<boolean> {
  return (await audioModule()?.getRecordingPermissionsAsync())?.granted ?? false;
}

/** What keeps this page from recording, whatever its user allows; null where nothing does, as on a phone. */
export function whyNoRecording(): Error | null {
  return null;
}

/** More than this much longer than the steady clock says, and the phone's own was set on. */
const CLOCK_SLACK_MS = 500;

/**
 * The length of a recording. The package leaves out the pauses that the system makes, but measures by the phone's
 * clock, which may be set meanwhile.
 */
class Length {
  private told = 0;
  private at = performance.now();
  private recorded = 0;

  /** `told` is the package's own measure, in milliseconds; so is the answer. */
  after(told: number): number {
    const now = performance.now();
    const passed = now - this.at;
    const claimed = told - this.told;
    this.recorded += claimed < 0 || claimed > passed + CLOCK_SLACK_MS ? passed : claimed;
    this.told = told;
    this.at = now;
    return this.recorded;
  }
}

class PhoneRecorder implements Recorder {
  take: Take | null = null;
  private recorder: AudioRecorder | null = null;
  /** True also while the system pauses the recording because the app is in the background. */
  private running = false;
  private length = new Length();
  private hasFailed = false;
  private letSleep = () => {};
  private preparing: Promise<void> = Promise.resolve();

  constructor(private readonly options: RecordingOptions) {}

  async prepare() {
    if (this.running || this.status().canRecord) return;
    const audio = audioModule();
    if (!audio) throw new Unavailable('Recording is');
    const { extension, android } = audio.RecordingPresets.HIGH_QUALITY!;
    this.recorder ??= this.listenTo(
      new audio.AudioModule.AudioRecorder({ extension, ...this.options, ...android }),
    );
    this.preparing = this.recorder.prepareToRecordAsync();
    await this.preparing;
  }

  async record() {
    if (!this.recorder || !this.status().canRecord) throw new Error('The recorder is not ready');
    this.take = null;
    this.recorder.record();
    this.running = true;
    this.hasFailed = false;
    this.length = new Length();
    this.letSleep = keepAwake();
  }

  async stop() {
    const recorder = this.recorder;
    if (!recorder || !this.running) return null;
    this.running = false;
    this.letSleep();
    // The native half answers with the address, and without one when the file can't be used.
    const ended: unknown = await recorder.stop();
    const saved = !(ended && typeof ended === 'object') || 'url' in ended;
    this.take = saved && recorder.uri ? { uri: recorder.uri, mimeType: 'audio/mp4' } : null;
    return this.take;
  }

  status(): RecorderStatus {
    const status = this.recorder?.getStatus();
    if (!status) return { canRecord: false, isRecording: false, seconds: 0 };
    return {
      canRecord: status.canRecord && !this.running,
      isRecording: status.isRecording,
      hasEnded: this.hasFailed,
      seconds: this.running ? this.length.after(status.durationMillis) / 1000 : 0,
      metering: status.metering,
    };
  }

  /** The phone's recorder may crash while somebody speaks. */
  private listenTo(recorder: AudioRecorder): AudioRecorder {
    recorder.addListener('recordingStatusUpdate', ({ hasError }) => {
      if (hasError && this.running) this.hasFailed = true;
    });
    return recorder;
  }

  release() {
    const recorder = this.recorder;
    if (!recorder) return;
    this.recorder = null;
    this.running = false;
    this.letSleep();
    // Released while it still gets ready, the recorder would keep what it is about to open.
    void this.preparing
      .catch(() => undefined)
      .then(() => {
        const unfinished = recorder.getStatus().canRecord ? recorder.uri : null;
        recorder.release();
        if (unfinished) deleteFile(unfinished);
      });
  }
}

function deleteFile(uri: string) {
  try {
    new File(uri).delete();
  } catch {
    // The system has cleared it away already.
  }
}
