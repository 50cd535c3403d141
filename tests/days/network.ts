import type { Chance } from './chance';
import type { Clock, OwnTime } from './clock';
import type { Answer, DayServer, Request } from './server';

/** What befalls requests, as shares of all. */
export interface Weather {
  /** They never arrive. */
  lost: number;
  /** The server has them, and nobody hears its answer. */
  unanswered: number;
  /** They arrive twice. */
  doubled: number;
  /** They, or their answers, take seconds. */
  late: number;
}

export const FAIR: Weather = { lost: 0, unanswered: 0, doubled: 0, late: 0 };

const SOON_MS = [10, 120] as const;
const LATE_MS = [1_000, 16_000] as const;
/** Calls that change something. */
const TOLD = /(send|edit|unsend|hide|clear|delete|create|change|add|block|follow|logout|login)$/;
/** Files take their time. */
const UPLOAD = '/media/upload';
const UPLOAD_MS = [50, 2_500] as const;
const shorten = (text: string) => text.slice(0, 160);
/** After this time a phone learns that its request has failed. */
const BROKEN_MS = [20, 4_000] as const;

/** What a program sends with; `time` is its own: once that is over, no answer reaches it. */
export interface Line {
  time: OwnTime;
  name: string;
  isOnline(): boolean;
  /** The program has ended: what it was still uploading never comes whole. */
  hasEnded(): boolean;
}

export type Network = ReturnType<typeof createNetwork>;

/** All lines between the phones and the server. */
export function createNetwork(clock: Clock, server: DayServer, chance: Chance, tell: (text: string) => void) {
  const time = clock.own();
  let weather = FAIR;
  /** By phone and path: when a request got no answer last, in ms. */
  const failures = new Map<string, number>();
  /** Requests under way, but for the held ones. */
  let open = 0;

  const delay = () => {
    const [from, to] = chance.happens(weather.late) ? LATE_MS : SOON_MS;
    return chance.between(from, to);
  };

  function exchange(line: Line, request: Request, signal?: AbortSignal | null): Promise<Answer> {
    return new Promise((resolve, reject) => {
      const path = request.path.split('?', 1)[0];
      const isHeld = path === '/poll';
      const isUpload = request.path.startsWith(UPLOAD);
      const fail = () => void failures.set(`${line.name} ${path}`, clock.now());
      if (!isHeld) open += 1;
      const breakOff = (why: string) => {
        tell(`${line.name} ${path}: ${why}`);
        fail();
        close();
        line.time.setTimeout(() => reject(new TypeError('Failed to fetch')), chance.between(...BROKEN_MS));
      };
      const close = () => void (open -= isHeld ? 0 : 1);
      const abort = () => {
        fail();
        reject(new DOMException('This operation was aborted', 'AbortError'));
      };
      if (signal?.aborted) {
        close();
        return abort();
      }
      signal?.addEventListener('abort', abort);
      if (!line.isOnline()) return breakOff('no network');
      if (chance.happens(weather.lost)) return breakOff('lost on its way');

      const isUnheard = chance.happens(weather.unanswered);
      const arrive = (isCopy: boolean) => {
        if (isUpload && (!line.isOnline() || line.hasEnded()))
          return isCopy ? undefined : breakOff('cut off');
        if (!server.isUp()) return isCopy ? undefined : breakOff('nobody listens');
        server.take(request, isHeld ? (signal ?? undefined) : undefined).then(
          (answer) => {
            const isTold = answer.status >= 400 || TOLD.test(path ?? '');
            if (isTold) tell(`${line.name} ${path} is answered: ${answer.status} ${shorten(answer.text)}`);
            if (isCopy) return;
            if (isUnheard || !line.isOnline()) return breakOff(`its answer is lost (${answer.status})`);
            close();
            line.time.setTimeout(() => resolve(answer), delay());
          },
          () => isCopy || breakOff('broken off'),
        );
      };
      const takes = delay() + (isUpload ? chance.between(...UPLOAD_MS) : 0);
      if (takes >= LATE_MS[0]) tell(`${line.name} ${path}: arrives after ${takes} ms`);
      time.setTimeout(() => arrive(false), takes);
      if (!chance.happens(weather.doubled)) return;
      tell(`${line.name} ${path}: arrives twice`);
      time.setTimeout(() => arrive(true), takes + chance.between(0, 40));
    });
  }

  return {
    /** Nothing is on its way. */
    isQuiet: () => open === 0,
    failedAt: (phone: string, path: string) => failures.get(`${phone} ${path}`) ?? -Infinity,
    setWeather: (next: Weather) => void (weather = next),
    /** The part of a browser's `fetch` that the app uses. */
    fetchOn:
      (line: Line) =>
      async (address: string, options: RequestInit = {}) => {
        const { method = 'GET', headers = {}, body, signal } = options;
        const { pathname, search } = new URL(address);
        const names = Object.entries(headers as Record<string, string>).map(([name, value]) => [
          name.toLowerCase(),
          value,
        ]);
        // Reports of how long things took aren't sent on.
        if (pathname === '/debug/timing')
          return { status: 200, ok: true, text: async () => '{}', json: async () => ({}) };
        const request = {
          method,
          path: pathname + search,
          headers: Object.fromEntries(names),
          body,
        } as Request;
        const { status, text } = await exchange(line, request, signal);
        return {
          status,
          ok: status >= 200 && status < 300,
          text: async () => text,
          json: async () => JSON.parse(text) as unknown,
        };
      },
  };
}
