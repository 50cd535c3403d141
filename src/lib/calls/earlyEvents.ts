import type { CallEvent } from '#/contract/events';
import { onCallEvent } from './callBus';

let heard: CallEvent[] = [];
let stopListening = () => {};

/**
 * Keeps what the others in a group's call say until it opens here: they offer their media as soon as the server has let
 * the user in, which may be long before its reply arrives.
 */
export function listenAhead(): void {
  takeEarlyEvents();
  stopListening = onCallEvent((event) => heard.push(event));
}

/** What was said meanwhile; from now on the call listens itself, or there is none. */
export function takeEarlyEvents(): CallEvent[] {
  stopListening();
  const events = heard;
  heard = [];
  return events;
}
