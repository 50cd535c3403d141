import type { Gets } from '#/contract/gets';
import type { Family } from './core';
import { now } from './ids';
import { refuse } from './refusal';
import { timeOutOf } from './sessions';

const LONGEST_WAIT_S = 30;

interface Query {
  user_id?: unknown;
  after?: unknown;
  wait?: unknown;
}

export const poll: Family = {
  routes({ fastify, events, sessions }) {
    fastify.get<{ Querystring: Query }>('/poll', async (request, reply): Promise<Gets['/poll']['reply']> => {
      const token = request.headers['x-auth-token'];
      const { me, page } = sessions.caller(token, request.headers['x-page']);
      const { user_id: userId, after = -1, wait = 0 } = request.query;
      if (userId !== undefined && userId !== me.id) refuse(403, 'That session belongs to somebody else');
      if (!Number.isInteger(Number(after))) refuse(400, 'That request could not be read');

      const gone = new AbortController();
      reply.raw.on('close', () => gone.abort());
      const batch = await events.wait({
        userId: me.id,
        page,
        after: Number(after),
        signal: gone.signal,
        ms: Math.min(Math.max(Number(wait) || 0, 0), LONGEST_WAIT_S) * 1000,
      });
      const answer = { ...batch, now: now() };
      // The session may have ended while it was held, and nothing is told to one that has.
      if (gone.signal.aborted) return answer;
      const timeOut = timeOutOf(sessions.caller(token).me);
      // A time-out may have begun after the app asked for its session and before this first poll.
      const isFirst = Number(after) < 0;
      return isFirst && timeOut ? { ...answer, events: [{ type: 'restricted', ...timeOut }] } : answer;
    });
  },
};
