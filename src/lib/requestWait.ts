import { createBus } from './store';

/** The chat in which a message waits for the peer to accept: by its thread, or by the peer before there is one. */
const waiting = createBus<[threadId: string | null, username: string | null]>();

/** The peer has to accept first. */
export class RequestWaits extends Error {}

/** A listener that gets no thread id takes the signal for its own only when the username is its peer's. */
export const onRequestWait = waiting.on;
export const emitRequestWait = waiting.emit;
