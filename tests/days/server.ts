import { createHash, createHmac, scryptSync, timingSafeEqual } from 'node:crypto';
import { createRequire } from 'node:module';
import * as sqlite from '@photostructure/sqlite';
import * as fastify from 'fastify';
import type { App } from '../../server/app';
import type { Chance } from './chance';
import type { Clock } from './clock';
import type { Programs } from './parts';

const newId = (chance: Chance) => Buffer.from(chance.bytes(10)).toString('hex');
/** The framework reads the body of a request in the next round. */
const BODY_ROUNDS = 2;
/** Of a file that is loaded. Nobody looks at it, and reading it from the disk would take a time that isn't the day's. */
const FILE_PATH = /^\/media\/[0-9a-f]{20}\b/;
const realRequire = createRequire(__filename);

export interface Request {
  method: string;
  path: string;
  headers: Record<string, string>;
  body?: string | Uint8Array;
}

export interface Answer {
  status: number;
  text: string;
}

export type DayServer = ReturnType<typeof createServer>;

type Work = (...given: unknown[]) => unknown;

/**
 * The framework takes longer to learn its routes than a day takes, so it keeps them: a server that starts anew gives
 * each of them what it leads to from then on.
 */
const listener = (() => {
  const real = fastify.fastify({ bodyLimit: 2 * 1024 * 1024 });
  const works: Work[] = [];
  let count = 0;
  const register = (name: string, given: unknown[]) => {
    const place = count;
    count += 1;
    const isKnown = place < works.length;
    works[place] = given.pop() as Work;
    const call = (...args: unknown[]) => works[place]!(...args);
    if (!isKnown) (real[name as 'get'] as Work).call(real, ...given, call);
  };
  const learns = new Set([
    'get',
    'post',
    'addHook',
    'addContentTypeParser',
    'setErrorHandler',
    'setNotFoundHandler',
    'setReplySerializer',
  ]);
  const shown = new Proxy(real, {
    get: (_, name: string) =>
      learns.has(name) ? (...given: unknown[]) => register(name, given) : real[name as 'server'],
  });
  return {
    fastify() {
      count = 0;
      return shown;
    },
  };
})();

/** The real server on the data in a folder: it can be stopped, and starts anew on what it has written. */
export function createServer({ server }: Programs, clock: Clock, chance: Chance, folder: string) {
  let app: App | null = null;
  let time = clock.own();

  class Database extends sqlite.DatabaseSync {
    constructor(file: string, options: sqlite.DatabaseSyncOptions) {
      super(file, options);
      this.function('unixepoch', () => Math.floor(clock.now() / 1000));
      this.function('unixepoch', (_: 'subsec') => clock.now() / 1000);
    }
    /** The machine itself goes on when the server stops: nothing need wait for its disk. */
    override exec(sql: string) {
      super.exec(sql.replace('synchronous = NORMAL', 'synchronous = OFF'));
    }
  }
  const modules = new Map<string, unknown>([
    ['@photostructure/sqlite', { ...sqlite, DatabaseSync: Database }],
    ['node:crypto', cryptoOf(chance)],
    ['node:os', { uptime: () => clock.now() / 1000 }],
    ['fastify', listener],
  ]);

  return {
    isUp: () => app !== null,
    app: () => app,
    start(): void {
      time = clock.own();
      const world = { ...time, Math: mathOf(chance), console, performance: { now: clock.now } };
      const { createApp } = server(world, (name) => modules.get(name) ?? realRequire(name));
      app = createApp({ data: folder, web: folder, processingPace: 50 });
    },
    /** The framework takes its time once. */
    async ready(): Promise<void> {
      this.start();
      await app!.fastify.ready();
    },
    /** At once, as when its machine loses power. */
    stop(): void {
      time.end();
      app?.db.close();
      app = null;
    },
    async take({ method, path, headers, body }: Request, signal?: AbortSignal): Promise<Answer> {
      if (!app) throw new Error('nobody listens');
      if (path.startsWith('/media/upload'))
        return receive(app, headers, { id: newId(chance), size: body?.length ?? 0 }, clock.now());
      if (FILE_PATH.test(path)) return { status: 404, text: '{}' };
      clock.allowRounds(BODY_ROUNDS);
      const url = path;
      const payload = typeof body === 'string' || !body ? body : Buffer.from(body);
      const reply = await app.fastify.inject({ method: method as 'POST', url, headers, payload, signal });
      return { status: reply.statusCode, text: reply.payload };
    },
  };
}

/** Files are taken without a look at them: that needs other threads, whose order is nobody's to choose. */
function receive(
  { db, sessions }: App,
  headers: Record<string, string>,
  { id, size }: { id: string; size: number },
  at: number,
): Answer {
  try {
    const { me } = sessions.caller(headers['x-auth-token']);
    const type = headers['x-media-type'] ?? '';
    const kind = /^(image|audio)/.exec(type)?.[0] ?? 'file';
    db.insert('media', { id, owner_id: me.id, kind, type, size, created_at: at / 1000 });
    return { status: 200, text: JSON.stringify({ media_id: id, kind, received: size, done: true }) };
  } catch (error) {
    const { status, message } = error as { status?: number; message: string };
    if (!status) throw error;
    return { status, text: JSON.stringify({ error: message }) };
  }
}

/** Real hashes, but the day's own dice, no work on other threads, and passwords that cost little. */
function cryptoOf(chance: Chance) {
  const randomBytes = (count: number) => Buffer.from(chance.bytes(count));
  return {
    createHash,
    createHmac,
    timingSafeEqual,
    randomBytes,
    randomInt: (most: number) => Math.floor(chance.next() * most),
    scrypt: (password: string, salt: Buffer, length: number, done: (error: null, key: Buffer) => void) =>
      done(null, scryptSync(password, salt, length, { N: 2 })),
  };
}

export function mathOf({ next }: Chance): Math {
  return Object.defineProperties(
    {},
    {
      ...Object.getOwnPropertyDescriptors(Math),
      random: { value: next },
    },
  ) as Math;
}
