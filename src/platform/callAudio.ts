import InCallManager from 'react-native-incall-manager';
import { NativeModules } from 'react-native';
import { callMode } from './callMode';

/** Where a call's sound goes, and the tones around it. */
export interface CallAudio {
  /** Begins the phone's call mode. */
  start(): void;
  stop(): void;
  /** The loudspeaker; or the headset, and without one the earpiece. */
  forceSpeaker(on: boolean): void;
  /** Rings and vibrates until it is stopped. */
  startRingtone(): void;
  stopRingtone(): void;
  /** What a caller hears while the other side rings. */
  startRingback(): void;
  stopRingback(): void;
}

/** Pause, buzz, pause … for longer than any call rings: the package plays it once. */
const VIBRATION_MS = [1, ...Array<number>(119).fill(1000)];
const UNTIL_STOPPED = -1;
/** Anything but true and false leaves the choice to the phone: a headset, else the earpiece. "Off" is always the earpiece. */
const BY_ITSELF = null as unknown as boolean;

let speaker = false;

function enter() {
  // As a call without video, also one that has it: the phone's own choice would be the loudspeaker then.
  InCallManager.start({ media: 'audio', auto: true, ringback: '' });
}

function route() {
  InCallManager.setForceSpeakerphoneOn(speaker || BY_ITSELF);
}

const phone: CallAudio = {
  start() {
    callMode.on = true;
    enter();
  },
  stop() {
    callMode.on = false;
    InCallManager.stop();
  },
  forceSpeaker(on) {
    speaker = on;
    route();
  },
  startRingtone: () => InCallManager.startRingtone('_DEFAULT_', VIBRATION_MS, 'default', UNTIL_STOPPED),
  stopRingtone() {
    InCallManager.stopRingtone();
    if (!callMode.on) return;
    // The phone has left the mode of the call that was running, to ring.
    enter();
    route();
  },
  startRingback: () => InCallManager.startRingback('_DTMF_'),
  stopRingback: () => InCallManager.stopRingback(),
};

/** Null when the platform has no routing service. */
export const callAudio: CallAudio | null = NativeModules.InCallManager ? phone : null;
