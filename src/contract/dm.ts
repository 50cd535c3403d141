import type { DmChatRow, DmMessage, DmPage, MessageLikes, MessageMeta, SentKind } from './chat';
import type { HeldLists, Nothing, Retried } from './index';
import type { Named } from './user';

/** One of these at a time. */
export interface DmFlags {
  pinned?: boolean;
  muted_msgs?: boolean;
  muted_calls?: boolean;
  /** Off the list until the next message. */
  hidden?: true;
  /** Deletes the caller's copy of the messages. */
  clear?: true;
  /** Accepts a message request. */
  accepted?: true;
}

/** A call may arrive late: what is to go is what its caller knew of. */
export interface Known {
  /** Unix seconds of the newest message that they had. Later ones stay. */
  until?: number;
}

export interface DmCalls {
  '/dm/list': { body: object; reply: { chats: DmChatRow[]; requests: DmChatRow[] } };
  '/dm/open': {
    /** Only without `peek` the chat is made when missing, and marked read. */
    body: Named & { limit?: number; peek?: true; before?: number; held?: HeldLists<'messages'> };
    reply: DmPage;
  };
  '/dm/send': {
    /** The thread names the chat, else the person does. */
    body: Retried & {
      thread_id: string | null;
      username: string | null;
      user_id?: string;
      kind: SentKind;
      text: string;
      meta: MessageMeta | null;
      media_id: string | null;
      story_id: string | null;
      post_id: string | null;
      duration_s: number;
      note_reply: boolean;
      reply_to: string | null;
    };
    reply: { thread_id: string; message: DmMessage; waiting_accept: boolean };
  };
  '/dm/edit': { body: { message_id: string; text: string }; reply: { message: DmMessage } };
  '/dm/read': { body: { thread_id: string }; reply: Nothing };
  /** With a `client_id`, also takes back a message that the caller doesn't know to have arrived. */
  '/dm/unsend': { body: { message_id?: string; client_id?: string }; reply: Nothing };
  /** Takes the message out of the caller's view only. */
  '/dm/hide': { body: { message_id: string }; reply: Nothing };
  '/dm/like': { body: { message_id: string; on: boolean }; reply: { likes: MessageLikes } };
  /** An empty emoji takes the reaction back. */
  '/dm/react': { body: { message_id: string; emoji: string }; reply: { likes: MessageLikes } };
  '/dm/typing': { body: { thread_id: string; stop: boolean }; reply: Nothing };
  '/dm/flag': { body: DmFlags & Known & { thread_id: string }; reply: Nothing };
  /** Declines a message request. */
  '/dm/reject': { body: { thread_id: string }; reply: Nothing };
  '/dm/theme': { body: { thread_id: string; theme?: string; font?: string }; reply: Nothing };
  /** An empty nickname clears it. */
  '/dm/nickname': { body: Named & { nickname: string }; reply: { nickname: string | null } };
}
