import type { CallEvent } from '#/contract/events';
import { onCallEvent } from './callBus';

let heard: CallEvent[] = [];
let stopListening = () => {};

/**
 * Others offer their media as soon as the server has let the user into a group's call, which may be long before its
 * reply arrives and the call opens here.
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
