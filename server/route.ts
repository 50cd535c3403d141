import type { FastifyInstance, FastifyReply, FastifyRequest, RouteShorthandOptions } from 'fastify';
import type { Body, Nothing, Path, Reply } from '#/contract';
import type { Db } from './db';
import { Refusal } from './refusal';
import { refuseInTimeout, type Caller, type Sessions } from './sessions';

/** The fields that a call knows, with anything at all in them: each goes through a check before it is used. */
export type Unchecked<T> = { [Field in T extends unknown ? keyof T : never]?: unknown };

/** A call that answers nothing of interest may return nothing. */
export type Answer<P extends Path> = Reply<P> | (Nothing extends Reply<P> ? void : never);

export interface Open<P extends Path> {
  body: Unchecked<Body<P>>;
  /** Where the call comes from. */
  network: string;
}
export interface SignedIn<P extends Path> extends Open<P>, Caller {}
export interface SlowOpen<P extends Path> extends Open<P> {
  /** Set once the caller has hung up. */
  signal: AbortSignal;
}

interface Options {
  /** Refused while the caller's account is on a time-out. */
  stopsInTimeout?: boolean;
  /** In bytes: what is longer is refused before it is read. */
  longest?: number;
}

export interface Routes {
  /** A call of a signed-in user. What it writes is written as a whole, or not at all when it refuses. */
  route<P extends Path>(path: P, handler: (call: SignedIn<P>) => Answer<P>, options?: Options): void;
  /**
   * For a call that changes nothing, and whose answer takes long to make: it is left out once its caller has hung up. What
   * changes something is carried out: an app sends what was done last, and closes at once.
   */
  readRoute<P extends Path>(path: P, handler: (call: SignedIn<P>) => Answer<P>): void;
  /** For a call that has to wait for something: it opens its own transactions with `db.write`. */
  slowRoute<P extends Path>(
    path: P,
    handler: (call: SignedIn<P>) => Promise<Answer<P>>,
    options?: Options,
  ): void;
  /** `route` and `slowRoute` for calls that are made before there is a session. */
  openRoute<P extends Path>(path: P, handler: (call: Open<P>) => Answer<P>): void;
  slowOpenRoute<P extends Path>(
    path: P,
    handler: (call: SlowOpen<P>) => Promise<Answer<P>>,
    config?: { isForAnswer: true },
  ): void;
}

declare module 'fastify' {
  interface FastifyContextConfig {
    /** A call that needs a session. */
    isSignedIn?: boolean;
    /** Without its answer a call is worth nothing: it is left out once its caller has hung up. */
    isForAnswer?: boolean;
  }
}
const config = { isSignedIn: true };

export function createRoutes(fastify: FastifyInstance, db: Db, sessions: Sessions): Routes {
  function signedIn<P extends Path>(request: FastifyRequest, options: Options = {}): SignedIn<P> {
    const body = readBody(request);
    const caller = sessions.caller(body.token, request.headers['x-page']);
    if (options.stopsInTimeout) refuseInTimeout(caller.me);
    return { ...caller, body: body as SignedIn<P>['body'], network: networkOf(request) };
  }
  const open = <P extends Path>(request: FastifyRequest) => ({
    body: readBody(request) as Open<P>['body'],
    network: networkOf(request),
  });

  function quickRoute<P extends Path>(
    path: P,
    handler: (call: SignedIn<P>) => Answer<P>,
    how: RouteShorthandOptions,
    options?: Options,
  ): void {
    fastify.post(path, how, async (request) => {
      const call = signedIn<P>(request, options);
      return db.write(() => handler(call)) ?? {};
    });
  }

  return {
    route(path, handler, options) {
      quickRoute(path, handler, { config, bodyLimit: options?.longest }, options);
    },
    readRoute(path, handler) {
      quickRoute(path, handler, { config: { ...config, isForAnswer: true } });
    },
    slowRoute(path, handler, options) {
      fastify.post(path, { config }, async (request) => (await handler(signedIn(request, options))) ?? {});
    },
    openRoute(path, handler) {
      fastify.post(path, async (request) => db.write(() => handler(open(request))) ?? {});
    },
    slowOpenRoute(path, handler, config) {
      fastify.post(path, { config }, async (request, reply) => {
        const call = { ...open<typeof path>(request), signal: goneSignal(reply) };
        return (await handler(call)) ?? {};
      });
    },
  };
}

/** What a call ends with that was left out: nobody hears it. */
export const UNHEARD = new Refusal(400, 'The caller hung up');

/** Set when the caller hangs up before the answer is there. */
export function goneSignal({ raw }: FastifyReply): AbortSignal {
  const gone = new AbortController();
  raw.once('close', () => {
    if (!raw.writableFinished) gone.abort(UNHEARD);
  });
  return gone.signal;
}

/**
 * The caller's address, by which guesses are counted. Of an IPv6 address only its first four parts, as one customer has
 * all that begin with them. Empty for a caller who has gone. Some proxies add the port, which is left out.
 */
export function networkOf({ ip = '' }: Partial<Pick<FastifyRequest, 'ip'>>): string {
  const [old] = /\d+(\.\d+){3}/.exec(ip) ?? [];
  if (old !== undefined) return old;
  const [start = '', end] = ip.replace(/^\[|\].*$/g, '').split('::');
  const parts = start === '' ? [] : start.split(':');
  const last = end ? end.split(':') : [];
  const left = Math.max(0, 8 - parts.length - last.length);
  const filled = end === undefined ? parts : [...parts, ...Array<string>(left).fill('0'), ...last];
  return filled.slice(0, 4).join(':');
}

function readBody({ body }: FastifyRequest): Record<string, unknown> {
  if (typeof body === 'object' && body !== null && !Array.isArray(body))
    return body as Record<string, unknown>;
  throw new Refusal(400, 'That request could not be read');
}
