import InCallManager from 'react-native-incall-manager';
import { AppRegistry, NativeModules } from 'react-native';
import { onActivity } from './appState';
import { callMode } from './callMode';

/** Where a call's sound goes, and the tones around it. */
export interface CallAudio {
  /** Begins the phone's call mode. */
  start(): void;
  stop(): void;
  /**
   * From here on the call goes on while other apps are in front, until `stop`. Called when it rings at the other side,
   * and when the microphone or the camera opens; behind other apps, it counts from the app's next time in front on.
   */
  goOnBehind(): void;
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

/** The app's own service for calls; an installed app that is older than this code has none. */
const service = NativeModules.KivoCalls as { start(): void } | undefined;
/** While the service's tasks run, the phone keeps it and the app's timers going. */
const tasks = new Set<() => void>();
let goesOn = false;
if (service) {
  AppRegistry.registerHeadlessTask(
    'KivoCall',
    () => () => new Promise<void>((end) => (goesOn ? void tasks.add(end) : end())),
  );
  // While other apps are in front, the phone refuses to start the service and may have ended it.
  onActivity((now) => {
    if (now === 'active' && goesOn) service.start();
  });
}

function endTasks() {
  goesOn = false;
  tasks.forEach((end) => end());
  tasks.clear();
}

function enter() {
  // Video calls start as sound alone, too: else the phone would choose the loudspeaker.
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
    endTasks();
    InCallManager.stop();
  },
  goOnBehind() {
    goesOn = true;
    service?.start();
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
