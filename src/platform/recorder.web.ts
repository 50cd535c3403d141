import { browserPermission, isRefusal } from './browserPermission';
import type { Recorder, RecorderStatus, RecordingOptions, Take } from './recorder';
import { stayAwake } from './stayAwake';
import { Unavailable } from './unavailable';

/** What the phone records comes first, so that one kind of file serves everybody. */
const TYPES = [
  'audio/mp4;codecs=mp4a.40.2',
  'audio/mp4',
  'audio/webm;codecs=opus',
  'audio/webm',
  'audio/ogg',
];
const SILENCE_DB = -160;
const OFF = 'Microphone access is off';
const NOT_FOUND = 'No microphone was found, or another program holds it.';
const INSECURE = 'Browsers give the microphone only to https pages. Open Kivo at its https address.';

export const HIGH_QUALITY: RecordingOptions = {
  sampleRate: 44_100,
  numberOfChannels: 2,
  bitRate: 128_000,
  isMeteringEnabled: false,
};

export function createRecorder(options: RecordingOptions): Recorder {
  return new BrowserRecorder(options);
}

export function dropTake({ uri }: Take): void {
  URL.revokeObjectURL(uri);
}

export async function askMicPermission(): Promise<boolean> {
  // No permission would help here; `prepare` says what does.
  if (!canOpenMicrophone()) return true;
  if (await hasMicPermission()) return true;
  try {
    closeStream(await navigator.mediaDevices.getUserMedia({ audio: true }));
    return true;
  } catch (error) {
    // Any other reason is told by `record`.
    return !isRefusal(error);
  }
}

export async function hasMicPermission(): Promise<boolean> {
  return (await browserPermission('microphone')) === 'granted';
}

export function whyNoRecording(): Error | null {
  if (canOpenMicrophone()) return null;
  return window.isSecureContext ? new Unavailable('Recording is') : new Error(INSECURE);
}

function canOpenMicrophone(): boolean {
  return typeof MediaRecorder !== 'undefined' && navigator.mediaDevices !== undefined;
}

class BrowserRecorder implements Recorder {
  take: Take | null = null;
  private ready = false;
  private opening: object | null = null;
  private running: Recording | null = null;

  constructor(private readonly options: RecordingOptions) {}

  /** The microphone opens with `record`: browsers show an open one to the user, who isn't recording yet. */
  async prepare() {
    if (this.running || this.opening) return;
    const reason = whyNoRecording();
    if (reason) throw reason;
    if ((await browserPermission('microphone')) === 'denied') throw new Error(OFF);
    this.ready = true;
  }

  async record() {
    if (!this.ready) throw new Error('The recorder is not ready');
    this.ready = false;
    this.take = null;
    const opening = (this.opening = {});
    try {
      const recording = await Recording.open(this.options);
      if (this.opening === opening) this.running = recording;
      else recording.drop();
    } finally {
      if (this.opening === opening) this.opening = null;
    }
  }

  async stop() {
    this.opening = null;
    const recording = this.running;
    this.running = null;
    if (!recording) return null;
    this.take = await recording.finish();
    return this.take;
  }

  status(): RecorderStatus {
    const { running } = this;
    return {
      canRecord: this.ready,
      isRecording: running !== null,
      hasEnded: running?.hasEnded(),
      seconds: running?.seconds() ?? 0,
      metering: running?.level(),
    };
  }

  release() {
    this.ready = false;
    this.opening = null;
    this.running?.drop();
    this.running = null;
  }
}

class Recording {
  private readonly chunks: Blob[] = [];
  private readonly stopped: Promise<void>;
  private readonly meter: Meter | null;
  private readonly startedAt: number;
  private endedAt: number | null = null;
  private readonly letSleep: () => void;

  static async open(options: RecordingOptions): Promise<Recording> {
    const channelCount = options.numberOfChannels;
    const stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount } }).catch((error) => {
      throw new Error(isRefusal(error) ? OFF : NOT_FOUND);
    });
    try {
      return new Recording(stream, options);
    } catch (error) {
      closeStream(stream);
      throw error;
    }
  }

  private constructor(
    private readonly stream: MediaStream,
    options: RecordingOptions,
    private readonly recorder = new MediaRecorder(stream, {
      mimeType: TYPES.find((type) => MediaRecorder.isTypeSupported(type)),
      audioBitsPerSecond: options.bitRate,
    }),
  ) {
    recorder.addEventListener('dataavailable', ({ data }) => this.chunks.push(data));
    this.stopped = new Promise((resolve) => recorder.addEventListener('stop', () => resolve()));
    recorder.addEventListener('stop', () => (this.endedAt = performance.now()));
    recorder.start();
    this.startedAt = performance.now();
    this.meter = options.isMeteringEnabled ? new Meter(stream) : null;
    this.letSleep = stayAwake();
  }

  seconds(): number {
    return ((this.endedAt ?? performance.now()) - this.startedAt) / 1000;
  }

  hasEnded(): boolean {
    return this.endedAt !== null;
  }

  level(): number | undefined {
    return this.meter?.read();
  }

  async finish(): Promise<Take | null> {
    // A microphone that was unplugged has ended the recorder already; what came before counts.
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    await this.stopped;
    this.close();
    const mimeType = this.recorder.mimeType.split(';')[0] || 'audio/webm';
    const blob = new Blob(this.chunks, { type: mimeType });
    return blob.size > 0 ? { uri: URL.createObjectURL(blob), mimeType } : null;
  }

  drop() {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    this.close();
  }

  private close() {
    this.letSleep();
    this.meter?.close();
    closeStream(this.stream);
  }
}

/** The loudest sample of the last moments, as the phone's recorder measures it. */
class Meter {
  private readonly context = new AudioContext();
  private readonly analyser = this.context.createAnalyser();
  private readonly samples: Float32Array<ArrayBuffer>;

  constructor(stream: MediaStream) {
    this.analyser.fftSize = 4096;
    this.samples = new Float32Array(this.analyser.fftSize);
    this.context.createMediaStreamSource(stream).connect(this.analyser);
  }

  read(): number {
    this.analyser.getFloatTimeDomainData(this.samples);
    let peak = 0;
    for (const sample of this.samples) peak = Math.max(peak, Math.abs(sample));
    return peak > 0 ? Math.max(SILENCE_DB, Math.min(0, 20 * Math.log10(peak))) : SILENCE_DB;
  }

  close() {
    void this.context.close();
  }
}

function closeStream(stream: MediaStream) {
  stream.getTracks().forEach((track) => track.stop());
}
