import type { PollHandlers } from '../pollHandlers';
import { notifyGroupTyping, notifyPresence, notifyTyping, notifyTypingStop } from './liveSignals';

export const chatEvents: PollHandlers = {
  typing: ({ from }) => notifyTyping(from),
  typing_stop: ({ from }) => notifyTypingStop(from),
  group_typing: ({ group_id, from, name }) => notifyGroupTyping({ group_id, from, name, stop: false }),
  group_typing_stop: ({ group_id, from, name }) => notifyGroupTyping({ group_id, from, name, stop: true }),
  presence: (event) => notifyPresence(event),
};
