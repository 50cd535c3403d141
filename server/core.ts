import type { FastifyInstance } from 'fastify';
import type { Proofs } from './auth/proofs';
import type { Content } from './content';
import type { Db, Step } from './db';
import type { Push } from './devices/push';
import type { Events } from './events';
import type { Leftovers } from './leftovers';
import type { Limits } from './limits';
import type { Media } from './media/store';
import type { Outbox } from './outbox';
import type { People } from './people/people';
import type { Presence } from './people/presence';
import type { Routes } from './route';
import type { Sessions } from './sessions';
import type { Settings } from './settings';

/** What every family of calls works with. */
export interface Core extends Routes {
  settings: Settings;
  /** For addresses outside the contract, such as pages and files. */
  fastify: FastifyInstance;
  db: Db;
  /** Sends an event to the polls of one user or several, once the call has done its work. */
  emit: Events['emit'];
  events: Events;
  people: People;
  /** Each family adds its kinds when its routes are made. */
  content: Content;
  presence: Presence;
  push: Push;
  media: Media;
  leftovers: Leftovers;
  sessions: Sessions;
  proofs: Proofs;
  limits: Limits;
  outbox: Outbox;
  /** Runs when the server stops: timers end here. */
  onStop(work: () => void): void;
}

/** One family of calls: the tables that only it changes, and its routes. */
export interface Family {
  /** Applied in this order, each once. Add a step for a change; never edit one that has been released. */
  steps?: Step[];
  routes(core: Core): void;
}
