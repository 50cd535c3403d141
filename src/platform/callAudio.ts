import InCallManager from 'react-native-incall-manager';
import { NativeModules } from 'react-native';

/** Where a call's sound goes, and the tones around it. */
export interface CallAudio {
  /** Begins the phone's call mode; the routing follows headsets by itself. */
  start(video: boolean): void;
  stop(): void;
  /** The loudspeaker, or the earpiece. */
  forceSpeaker(on: boolean): void;
  /** Rings and vibrates until it is stopped. */
  startRingtone(): void;
  stopRingtone(): void;
  /** What a caller hears while the other side rings. */
  startRingback(): void;
  stopRingback(): void;
}

const VIBRATION_MS = [1, 1000, 1000];
const UNTIL_STOPPED = -1;

const phone: CallAudio = {
  start: (video) => InCallManager.start({ media: video ? 'video' : 'audio', auto: true, ringback: '' }),
  stop: () => InCallManager.stop(),
  forceSpeaker: (on) => InCallManager.setForceSpeakerphoneOn(on),
  startRingtone: () => InCallManager.startRingtone('_DEFAULT_', VIBRATION_MS, 'default', UNTIL_STOPPED),
  stopRingtone: () => InCallManager.stopRingtone(),
  startRingback: () => InCallManager.startRingback('_DTMF_'),
  stopRingback: () => InCallManager.stopRingback(),
};

/** Null when the platform has no routing service. */
export const callAudio: CallAudio | null = NativeModules.InCallManager ? phone : null;
