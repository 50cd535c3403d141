import type { CallEvent } from '#/contract/events';
import type { PollHandlers } from '../pollHandlers';
import { emitCallEvent } from './callBus';

const pass = (event: CallEvent) => emitCallEvent(event);

/** What runs between the parties of a call; the shell itself knows who is in which. */
export const callEvents: PollHandlers = {
  signal: pass,
  group_signal: pass,
  group_call_join: pass,
  group_call_leave: pass,
  group_call_mute: pass,
  group_call_muted: pass,
};
