import type { PollReply, PushData } from './events';
import type { Nothing } from './index';

/** The few calls that are plain GETs: path -> {query, reply}. Numbers travel as decimal texts. */
export interface Gets {
  '/healthz': { query: object; reply: Nothing };
  '/auth/username_available': { query: { u: string }; reply: { available: boolean } };
  /** With the token in the header X-Auth-Token, and `PageHeader`. `after` -1 asks for the newest cursor; `wait` in seconds. */
  '/poll': { query: { user_id: string; after: number; wait: number }; reply: PollReply };
  /** Stands in for a push service: `device` is the push token. */
  '/dev/push': { query: { device: string; wait: number }; reply: { pushes: PushData[] } };
}
