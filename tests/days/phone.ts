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
  /** The open chat shows something new. */
  drawn(): void;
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
    /** Files that go with the app. */
    cache: Map<string, Uint8Array>;
    show(isVisible: boolean): void;
    isShown(): boolean;
  } | null = null;
  let isOnline = true;
  let picks: () => string[] = () => [];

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
    const cache = new Map<string, Uint8Array>();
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
      fetch: network.fetchOn({ name, time, isOnline: () => isOnline, hasEnded: () => run?.time !== time }),
      MessageChannel: channelOn(time),
      window,
      document,
      HTMLElement: class {},
      device: {
        secrets: kept.secrets,
        documents: kept.documents,
        cache,
        pick() {
          const picked = picks();
          picks = () => [];
          return picked;
        },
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
      cache,
      isShown: () => document.visibilityState === 'visible',
      show(isVisible) {
        document.visibilityState = isVisible ? 'visible' : 'hidden';
        for (const listener of [...listeners]) listener();
        if (isVisible) words.drawn();
      },
    };
    return app;
  }

  const hasKept = (text: string) => [...kept.texts.values()].some((stored) => stored.includes(text));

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
    /** The camera or the recorder writes a file. Its size tells it from all others. */
    take(size: number): string {
      const address = `taken:${size}`;
      run?.cache.set(address, new Uint8Array(size));
      return address;
    },
    /** When the app opens the library next, its user picks what `choose` answers. */
    willPick: (choose: () => string[]) => void (picks = choose),
    sizeOf: (address = '') => (run?.cache.get(address) ?? kept.documents.get(address))?.length,
    /** Whether a restart finds a text. */
    hasKept,
    hasKeptFile: (size: number) =>
      [...kept.documents].some(([address, { length }]) => length === size && hasKept(address)),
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
