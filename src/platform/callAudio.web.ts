import type { CallAudio } from './callAudio';
import { beginTone, endTone, onNextTouch } from './mediaElement';
import { stayAwake } from './stayAwake';

interface Note {
  at: number;
  seconds: number;
  hertz: number[];
}

interface Tone {
  /** Length of a round in seconds; it goes on from the start. */
  round: number;
  notes: Note[];
}

const RINGBACK: Tone = { round: 5, notes: [{ at: 0, seconds: 1.5, hertz: [440, 480] }] };
const RINGTONE: Tone = {
  round: 3.2,
  notes: [659.25, 830.61, 987.77, 1318.51, 987.77, 830.61].map((pitch, index) => ({
    at: index * 0.22,
    seconds: index === 5 ? 0.7 : 0.3,
    hertz: [pitch, pitch / 2],
  })),
};
const SAMPLE_RATE = 16_000;
const VOLUME = 0.25;
const FADE_S = 0.02;

const ringback = player(RINGBACK);
const ringtone = player(RINGTONE);
let letSleep = () => {};

/** The browser routes a call's sound itself: there is no earpiece to choose. */
export const callAudio: CallAudio | null = {
  start: () => {
    letSleep = stayAwake();
  },
  stop: () => letSleep(),
  goOnBehind: () => {},
  forceSpeaker: () => {},
  startRingtone: ringtone.start,
  stopRingtone: ringtone.stop,
  startRingback: ringback.start,
  stopRingback: ringback.stop,
};

function player(tone: Tone) {
  let stopPlaying: (() => void) | null = null;
  return {
    start: () => {
      stopPlaying ??= play(tone);
    },
    stop: () => {
      stopPlaying?.();
      stopPlaying = null;
    },
  };
}

function play(tone: Tone): () => void {
  const context = beginTone();
  const source = context.createBufferSource();
  source.buffer = render(context, tone);
  source.loop = true;
  source.connect(context.destination);
  source.start();
  // A page that nobody has touched yet stays silent until somebody does.
  const stopWaiting = onNextTouch(() => void context.resume());
  return () => {
    stopWaiting();
    source.stop();
    endTone();
  };
}

function render(context: AudioContext, { round, notes }: Tone): AudioBuffer {
  const buffer = context.createBuffer(1, Math.round(round * SAMPLE_RATE), SAMPLE_RATE);
  const samples = buffer.getChannelData(0);
  for (const { at, seconds, hertz } of notes) {
    const first = Math.round(at * SAMPLE_RATE);
    const count = Math.round(seconds * SAMPLE_RATE);
    for (let i = 0; i < count; i += 1) {
      const time = i / SAMPLE_RATE;
      const fade = Math.min(1, time / FADE_S, (seconds - time) / FADE_S);
      const wave = hertz.reduce((sum, pitch) => sum + Math.sin(2 * Math.PI * pitch * time), 0) / hertz.length;
      samples[first + i]! += VOLUME * fade * wave;
    }
  }
  return buffer;
}
