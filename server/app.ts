import { Socket } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fastify as createFastify, type FastifyError, type FastifyInstance } from 'fastify';
import type { Failure } from '#/contract';
import { createProofs } from './auth/proofs';
import { createContent } from './content';
import type { Core } from './core';
import { openDatabase } from './db';
import { createPush } from './devices/push';
import { createEvents } from './events';
import { FAMILIES } from './families';
import { makeFolder } from './folder';
import { createLeftovers, LEFTOVER_STEP } from './leftovers';
import { createLimits } from './limits';
import { serveMedia } from './media/routes';
import { createMedia } from './media/store';
import { createOutbox, serveOutbox } from './outbox';
import { createPeople } from './people/people';
import { createPresence } from './people/presence';
import { Refusal } from './refusal';
import { createRoutes, networkOf, UNHEARD } from './route';
import { SHARED_STEPS } from './schema';
import { createSessions, EXPIRED, type Sessions } from './sessions';
import { DEFAULTS, StartError, type Settings } from './settings';
import { writeAnswer } from './storedJson';
import { guarded } from './timers';
import { createFairQueue, type FairQueue } from './turns';
import { isLocalName, packReplies, serveWeb } from './web';

export interface App extends Core {
  /** Answers the address that it listens on. */
  listen(): Promise<string>;
  close(): Promise<void>;
}

const JSON_LIMIT = 2 * 1024 * 1024;
/** An upload that is under way when the server stops gets no longer than this. */
const STOP_MS = 500;
/** In characters: what all callers together may leave unread. */
const UNREAD_MOST = 100_000_000;
/** Finds the token at the start of a call's body. Callers without one share the turn of their network. */
const TOKEN = /"token"\s*:\s*"([\w-]+)"/;
const TOKEN_WITHIN = 200;
/** In bytes, and above any signal of a phone call: signals must keep their order, so all belong into one queue. */
const LONG = 100_000;

/** The whole server, not yet listening. Tests start one of their own on port 0 with a folder of its own. */
export function createApp(given: Partial<Settings> = {}): App {
  const settings = { ...DEFAULTS, ...given };
  makeFolder(settings.data);
  const steps = [...SHARED_STEPS, LEFTOVER_STEP, ...FAMILIES.flatMap((family) => family.steps ?? [])];
  const db = openDatabase(join(settings.data, 'kivo.db'), steps);
  const fastify = createFastify({
    bodyLimit: JSON_LIMIT,
    forceCloseConnections: 'idle',
    // Only a proxy on this machine is believed when it names the address of the caller behind it.
    trustProxy: 'loopback',
  });
  const stops: (() => void)[] = [];

  const queue = createFairQueue();
  const events = createEvents(db, queue);
  const push = createPush(db);
  const limits = createLimits();
  const outbox = createOutbox(db);
  const sessions = createSessions(db);
  const presence = createPresence(db, events);
  const leftovers = createLeftovers(db);
  const core: Core = {
    ...createRoutes(fastify, db, sessions),
    settings,
    fastify,
    db,
    emit: events.emit,
    events,
    people: createPeople(db, events, push),
    content: createContent(),
    presence,
    push,
    media: createMedia(db, settings),
    leftovers,
    sessions,
    proofs: createProofs(db, outbox, limits),
    limits,
    outbox,
    onStop: (work) => void stops.push(work),
  };

  fastify.setReplySerializer(writeAnswer);
  answerErrors(fastify);
  readInTurn(fastify, sessions, queue);
  endStalled(fastify, settings);
  endUnread(fastify, settings);
  allowBundler(fastify);
  packReplies(fastify);
  serveMedia(core);
  serveOutbox(fastify, outbox);
  serveWeb(fastify, settings.web);
  for (const family of FAMILIES) family.routes(core);
  leftovers.goOn();

  let endLog = async (): Promise<unknown> => undefined;
  return {
    ...core,
    async listen() {
      try {
        const address = await fastify.listen({ host: settings.host, port: settings.port });
        endLog = db.keepLogAside();
        return address;
      } catch (error) {
        throw new StartError(whyNotListening(error as NodeJS.ErrnoException, settings));
      }
    },
    async close() {
      events.close();
      presence.close();
      leftovers.close();
      for (const stop of stops) stop();
      const cut = setTimeout(() => fastify.server.closeAllConnections(), STOP_MS);
      await fastify.close();
      clearTimeout(cut);
      await endLog();
      db.close();
    },
  };
}

function whyNotListening(error: NodeJS.ErrnoException, { host, port }: Settings): string {
  if (error.code === 'EADDRINUSE') {
    return `Port ${port} is in use. End what runs there, or choose another one with KIVO_PORT.`;
  }
  if (error.code === 'EADDRNOTAVAIL' || error.code === 'ENOTFOUND') {
    return `KIVO_HOST is "${host}", which is no address of this machine.`;
  }
  return `The server can't listen on ${host}:${port}: ${error.message}.`;
}

/** Callers get a sentence, never the inside of the server. */
function answerErrors(fastify: FastifyInstance): void {
  fastify.setErrorHandler((error: FastifyError | Refusal, request, reply) => {
    const status = error instanceof Refusal ? error.status : (error.statusCode ?? 500);
    // What was not read would stand in the way of the connection's next call.
    if (!request.raw.complete) reply.header('Connection', 'close');
    const answer = (text: string) => reply.code(status).send({ error: text } satisfies Failure);
    if (error instanceof Refusal) return answer(error.message);
    if (status === 413) return answer('That is too large to send');
    // The caller went away while sending.
    if (request.raw.destroyed && !request.raw.complete) return reply.code(400).send();
    if (status < 500) return answer('That request could not be read');
    // The query stays out of the log: it can carry a media key.
    console.error(request.method, request.url.split('?', 1)[0], error);
    return reply.code(500).send({ error: 'Something went wrong on the server' } satisfies Failure);
  });
}

/**
 * Reading and answering a call takes the one thread that all share, so callers take turns. Long ones, such as stories
 * full of drawings, keep nobody's short ones waiting.
 */
function readInTurn(fastify: FastifyInstance, sessions: Sessions, short: FairQueue): void {
  const long = createFairQueue({ rests: true });
  let lastBegun = Promise.resolve();
  // Taking in many long ones at once would hold up everybody, too: each begins on its own, with others in between.
  fastify.addHook('preParsing', async ({ headers }) => {
    const isLong = Number(headers['content-length']) >= LONG;
    if (isLong && headers['content-type']?.includes('json'))
      await (lastBegun = lastBegun.then(() => wait(1)));
  });
  const parse = fastify.getDefaultJsonParser('error', 'error');
  fastify.addContentTypeParser('application/json', { parseAs: 'buffer' }, (request, body: Buffer, done) => {
    const isLong = body.length >= LONG;
    const [, token] = TOKEN.exec(body.toString('latin1', 0, isLong ? body.length : TOKEN_WITHIN)) ?? [];
    // However many sessions somebody has, they are one caller.
    const owner = token === undefined ? undefined : sessions.ownerOf(token);
    // Without a session nothing this long is worth parsing.
    if (isLong && owner === undefined && request.routeOptions.config.isSignedIn) {
      return done(new Refusal(401, EXPIRED));
    }
    const queue = isLong ? long : short;
    queue(owner ?? networkOf(request), () => {
      if (request.raw.socket.destroyed && request.routeOptions.config.isForAnswer) return done(UNHEARD);
      let answer: (() => void) | undefined;
      guarded(() => parse(request, withoutNul(body.toString()), (...read) => (answer = () => done(...read))));
      // Reading a long one takes about as long as answering it: others come in between.
      if (isLong) return answer;
      answer?.();
    });
  });
}

/**
 * The database leaves NUL characters out, so they go before anything is compared: a name with one would count as
 * another.
 */
function withoutNul(json: string): string {
  if (!json.includes('\\u0000')) return json;
  return json.replace(/\\(u0000|[^])/g, (sign, escaped) => (escaped === 'u0000' ? '' : sign));
}

/** Whoever stops in the middle of sending is cut off; how long a whole call takes is not limited. */
function endStalled(fastify: FastifyInstance, settings: Settings): void {
  fastify.addHook('onRequest', async ({ raw, headers }) => {
    // Calls without a body, such as polls, may be held for long, and the sample world calls without a connection.
    const hasBody = Number(headers['content-length']) > 0 || headers['transfer-encoding'] !== undefined;
    if (!hasBody || !(raw.socket instanceof Socket)) return;
    raw.setTimeout(settings.stalledSeconds * 1000, () => raw.destroy());
    raw.once('end', () => raw.setTimeout(0));
  });
}

/**
 * An answer is held in memory until it is read, so whoever stops in the middle of reading is cut off; when too much is
 * held, who began first. Files are read from the disk piece by piece: a paused video may wait.
 */
function endUnread(fastify: FastifyInstance, settings: Settings): void {
  const reading = new Set<Socket>();
  fastify.addHook('onSend', async ({ raw: { socket } }, reply, payload) => {
    // Of a caller who has hung up, no `close` would follow any more.
    if (!(socket instanceof Socket) || socket.destroyed) return;
    if (typeof payload !== 'string' && !Buffer.isBuffer(payload)) return;
    // Once all is read, the connection may rest for longer again.
    socket.setTimeout(settings.stalledSeconds * 1000);
    let unread = 0;
    for (const each of reading) unread += each.writableLength;
    for (const each of reading) {
      if (unread <= UNREAD_MOST) break;
      unread -= each.writableLength;
      each.destroy();
    }
    reading.add(socket);
    reply.raw.once('close', () => reading.delete(socket));
  });
}

/** A page from the bundler has another port, and so another origin; pages from anywhere else are kept out. */
function allowBundler(fastify: FastifyInstance): void {
  fastify.addHook('onRequest', async (request, reply) => {
    reply.header('X-Content-Type-Options', 'nosniff');
    const { origin, host } = request.headers;
    if (!origin || request.url.startsWith('/outbox') || !isSameMachine(origin, host)) return;
    reply.headers({
      'Access-Control-Allow-Origin': origin,
      'Access-Control-Expose-Headers': 'Content-Range, Accept-Ranges',
      Vary: 'Origin',
    });
    if (request.method !== 'OPTIONS') return;
    reply.headers({
      'Access-Control-Allow-Methods': 'GET, POST',
      'Access-Control-Allow-Headers':
        'Content-Type, Range, X-Auth-Token, X-Page, X-Media-Type, X-Crop, X-Total-Size, X-Offset, X-Upload-Id',
      'Access-Control-Max-Age': '600',
    });
    return reply.code(204).send();
  });
}

function isSameMachine(origin: string, host: string | undefined): boolean {
  const page = origin.replace(/^https?:\/\//i, '');
  const nameOf = (address: string) => address.replace(/:\d+$/, '').toLowerCase();
  return nameOf(page) === nameOf(host ?? '') || (isLocalName(page) && isLocalName(host));
}
