import { createBus } from './store';

/** The chat in which a message waits for the peer to accept: by its thread, or by the peer before there is one. */
const waiting = createBus<[threadId: string | null, userId: string | null]>();

/** The peer has to accept first. */
export class RequestWaits extends Error {}

/** A listener that gets no thread id takes the signal for its own only when the user is its peer. */
export const onRequestWait = waiting.on;
export const emitRequestWait = waiting.emit;
