import { callAudio, type CallAudio } from '#/platform/callAudio';

/** The sound of one call. Two may stand at once: a group's, and a private one that came meanwhile. */
export interface CallSound {
  /** Begins the phone's call mode, unless it runs; only `speaker` changes the route afterwards. */
  session(video: boolean): void;
  /** The call goes on behind other apps. To be called when the own microphone or camera has opened. */
  goOnBehind(): void;
  /** What a caller hears while the other side rings, also behind other apps: the microphone can open there then. */
  ringback(on: boolean): void;
  ringtone(on: boolean): void;
  /** The loudspeaker; or the headset, and without one the earpiece. */
  speaker(on: boolean): void;
  /** Ends this call's tones, and the call mode with the last call that is in it. */
  stop(): void;
}

export const openCallSound = createCallSounds(callAudio);

export function createCallSounds(service: CallAudio | null): () => CallSound {
  /** The calls in call mode, each with the route it chose. */
  const routes = new Map<CallSound, boolean>();
  const ringbacks = createTone(
    () => service?.startRingback(),
    () => service?.stopRingback(),
  );
  const ringtones = createTone(
    () => service?.startRingtone(),
    () => service?.stopRingtone(),
  );

  return () => {
    const sound: CallSound = {
      session(video) {
        if (routes.has(sound)) return;
        routes.set(sound, video);
        if (routes.size > 1) return;
        attempt(() => service?.start());
        attempt(() => service?.forceSpeaker(video));
      },
      goOnBehind: () => attempt(() => service?.goOnBehind()),
      ringback(on) {
        if (on) {
          sound.session(false);
          sound.goOnBehind();
        }
        ringbacks(sound, on);
      },
      ringtone: (on) => ringtones(sound, on),
      speaker(on) {
        if (routes.has(sound)) routes.set(sound, on);
        attempt(() => service?.forceSpeaker(on));
      },
      stop() {
        const wasIn = routes.delete(sound);
        ringbacks(sound, false);
        ringtones(sound, false);
        const [route] = [...routes.values()].slice(-1);
        if (route === undefined) attempt(() => service?.stop());
        else if (wasIn) attempt(() => service?.forceSpeaker(route));
      },
    };
    return sound;
  };
}

/** Sounds for as long as one of the calls wants it. */
function createTone(start: () => void, stop: () => void) {
  const wanting = new Set<CallSound>();
  return (sound: CallSound, on: boolean) => {
    const sounded = wanting.size > 0;
    if (on) wanting.add(sound);
    else wanting.delete(sound);
    if (wanting.size > 0 !== sounded) attempt(sounded ? stop : start);
  };
}

/** A call goes on without its tones and routes. */
function attempt(act: () => void): void {
  try {
    act();
  } catch {
    // The next step may still work.
  }
}
