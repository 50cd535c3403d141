import type { AlertButton } from '#/lib/appAlert';
import type { Chance } from './chance';
import type { App } from './client';
import type { Clock, OwnTime } from './clock';
import type { Network } from './network';
import type { Programs } from './parts';
import { mathOf } from './server';

/** What lies on a phone while no app runs. */
export interface Kept {
  texts: Map<string, string>;
  secrets: Map<string, string>;
  documents: Map<string, Uint8Array>;
}

export const newKept = (from?: Kept): Kept => ({
  texts: new Map(from?.texts),
  secrets: new Map(from?.secrets),
  documents: new Map(from?.documents),
});

const STORE_MS = [1, 3] as const;

export type Phone = ReturnType<typeof createPhone>;
export type Modules = ReturnType<Programs['client']>;

/** What the app says above its pages. */
export interface Words {
  toast(text: string): void;
  alert(title: string, buttons: AlertButton[]): void;
}

interface Surroundings {
  programs: Programs;
  clock: Clock;
  network: Network;
  chance: Chance;
  tell(text: string): void;
  words: Words;
  onKill?(): void;
}

/** One phone: its stores stay, and the app on it is started and ended. */
export function createPhone(
  name: string,
  kept: Kept,
  { programs, clock, network, chance, tell, words, onKill }: Surroundings,
) {
  let run: {
    app: App;
    modules: Modules;
    time: OwnTime;
    show(isVisible: boolean): void;
    isShown(): boolean;
  } | null = null;
  let isOnline = true;

  function start(): App {
    const time = clock.own();
    const listeners = new Set<() => void>();
    const document = {
      visibilityState: 'visible',
      addEventListener: (event: string, call: () => void) =>
        event === 'visibilitychange' && listeners.add(call),
      removeEventListener: (_: string, call: () => void) => listeners.delete(call),
    };
    const window = { addEventListener: () => undefined, removeEventListener: () => undefined };
    let freeAt = 0;
    const world = {
      ...time,
      ...window,
      Math: mathOf(chance),
      console: {
        ...console,
        warn: (...words: unknown[]) => tell(`${name} warns: ${words.map(String).join(' ')}`),
      },
      performance: { now: clock.now },
      crypto: {
        getRandomValues(bytes: Uint8Array) {
          bytes.set(chance.bytes(bytes.length));
          return bytes;
        },
      },
      fetch: network.fetchOn({ name, time, isOnline: () => isOnline }),
      MessageChannel: channelOn(time),
      window,
      document,
      HTMLElement: class {},
      device: {
        secrets: kept.secrets,
        documents: kept.documents,
        ...words,
        inStore: <T>(work: (texts: Map<string, string>) => T) =>
          new Promise<T>((resolve) => {
            freeAt = Math.max(freeAt, clock.now()) + chance.between(...STORE_MS);
            time.setTimeout(() => resolve(work(kept.texts)), freeAt - clock.now());
          }),
      },
    };
    const modules = programs.client(world);
    const app = modules.startApp();
    run = {
      app,
      modules,
      time,
      isShown: () => document.visibilityState === 'visible',
      show(isVisible) {
        document.visibilityState = isVisible ? 'visible' : 'hidden';
        for (const listener of [...listeners]) listener();
      },
    };
    return app;
  }

  return {
    name,
    kept,
    start,
    app: () => run?.app ?? null,
    modules: () => run?.modules ?? null,
    isOnline: () => isOnline,
    setOnline: (on: boolean) => void (isOnline = on),
    /** The app is in front, or still there behind another one. */
    show: (isVisible: boolean) => run?.show(isVisible),
    isShown: () => run?.isShown() ?? false,
    /** As when the system ends the app. */
    kill(): void {
      if (run) onKill?.();
      run?.time.end();
      run = null;
    },
  };
}

/** A browser's MessageChannel, by which programs wait for the next turn of its loop. */
function channelOn(time: OwnTime) {
  return class {
    port1 = { onmessage: null as (() => void) | null, close: () => undefined };
    port2 = { postMessage: () => void time.setTimeout(() => this.port1.onmessage?.(), 0) };
  };
}
