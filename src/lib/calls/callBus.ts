import type { CallEvent } from '#/contract/events';
import { createBus } from '../store';

const calls = createBus<[CallEvent]>();

/** What concerns a running call; each call screen takes the events of its own call. */
export const onCallEvent = calls.on;
export const emitCallEvent = calls.emit;
