import type { DmMessageEvent } from '#/contract/events';
import { resolveChatMedia } from '#/crypto/chatMedia';
import { social } from '#/social';
import type { EventAccount, EventOf, PollHandlers } from '../pollHandlers';
import { answerMessages } from './autoReply';
import { directChanged, groupChanged } from './conversation/open';
import { emitIncomingDm } from './incomingBus';
import { chatList } from './list/chatList';
import {
  emitPeerRead,
  notifyGroupTyping,
  notifyPresence,
  notifyTyping,
  notifyTypingStop,
} from './liveSignals';
import { cacheIncomingDm } from './threadCache';
import { warmChatNow } from './warmChat';

export const chatEvents: PollHandlers = {
  dm: (event, account) => (event.from === account.userId ? takeOwn(event, account) : takeDm(event, account)),
  group({ group_id }, { token }) {
    // An open chat loads itself.
    if (group_id && !groupChanged(token, group_id)) void warmChatNow(token, 'group', group_id);
  },
  typing: ({ from }) => notifyTyping(from),
  typing_stop: ({ from }) => notifyTypingStop(from),
  group_typing: ({ group_id, from, name }) => notifyGroupTyping({ group_id, from, name, stop: false }),
  group_typing_stop: ({ group_id, from, name }) => notifyGroupTyping({ group_id, from, name, stop: true }),
  presence: (event) => notifyPresence(event),
};

/** The user did this in another app of the account. */
function takeOwn({ thread_id, read_at }: EventOf<'dm'>, { token }: EventAccount): void {
  if (read_at) chatList(token).markRead(thread_id);
  else directChanged(token, thread_id);
}

function takeDm(event: EventOf<'dm'>, { token, userId }: EventAccount): void {
  if (!event.from) return;
  notifyTypingStop(event.from, true);
  if (event.message) {
    takeMessage(token, event);
    void answerMessages(token, userId, event.ts);
  } else if (event.sender && !directChanged(token, event.thread_id)) {
    void warmChatNow(token, 'dm', { ...event.sender, user_id: event.from });
  }
  if (event.read_at) emitPeerRead(event.thread_id, event.from, event.read_at);
}

function takeMessage(token: string, event: DmMessageEvent): void {
  const { message, from, kind } = event;
  emitIncomingDm(event);
  void cacheIncomingDm(token, event, social.dmDecryptIncoming);
  if (kind !== 'image' && kind !== 'voice') return;
  // Gets the file ready before the chat is opened. Videos are too large for that.
  void social
    .dmDecryptIncoming(message, from)
    .then((readable) => readable && resolveChatMedia(readable))
    .catch(() => undefined);
}
