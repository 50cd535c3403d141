import type {
  ChatGroup,
  DmMessage,
  GroupChat,
  GroupMember,
  GroupPage,
  MessageLikes,
  MessageMeta,
  SentKind,
} from './chat';
import type { Known } from './dm';
import type { HeldLists, Nothing, Retried } from './index';

/** How a group stands after its administration changed it. */
export interface GroupState {
  group: ChatGroup;
  members: GroupMember[];
}

export interface GroupCalls {
  '/groups/list': { body: object; reply: { groups: GroupChat[] } };
  '/groups/open': {
    body: {
      group_id: string;
      after: number;
      limit: number;
      peek: boolean;
      before?: number;
      held?: HeldLists<'messages' | 'members'>;
    };
    reply: GroupPage;
  };
  '/groups/send': {
    body: Retried & {
      group_id: string;
      text: string;
      kind?: SentKind;
      media_id?: string;
      duration_s?: number;
      reply_to?: string;
      meta: MessageMeta | null;
    };
    reply: { message: DmMessage };
  };
  '/groups/create': { body: Retried & { name: string; user_ids: string[] }; reply: { group: ChatGroup } };
  '/groups/update': {
    body: { group_id: string; name?: string; avatar_ref?: string; remove_avatar?: true };
    reply: GroupState;
  };
  '/groups/add': { body: { group_id: string; user_ids: string[] }; reply: GroupState };
  '/groups/remove': { body: { group_id: string; user_id: string }; reply: GroupState };
  /** Keeps a member from writing for so many seconds; 0 lifts it. */
  '/groups/mute': { body: { group_id: string; user_id: string; seconds: number }; reply: GroupState };
  '/groups/admin': { body: { group_id: string; user_id: string; on: boolean }; reply: GroupState };
  /** Mutes the caller's own notifications of the group. */
  '/groups/silence': { body: { group_id: string; on: boolean }; reply: Nothing };
  /** Clears the caller's copy of the chat. */
  '/groups/clear': { body: Known & { group_id: string }; reply: Nothing };
  '/groups/leave': { body: { group_id: string }; reply: Nothing };
  /** Deletes the group for everyone. */
  '/groups/delete': { body: { group_id: string }; reply: Nothing };
  '/groups/look': { body: { group_id: string; theme: string; font: string }; reply: Nothing };
  '/groups/typing': { body: { group_id: string; stop: boolean }; reply: Nothing };
  '/groups/unsend': { body: { group_id: string; message_id?: string; client_id?: string }; reply: Nothing };
  '/groups/like': {
    body: { group_id: string; message_id: string; on: boolean };
    reply: { likes: MessageLikes };
  };
  /** An empty emoji takes the reaction back. */
  '/groups/react': {
    body: { group_id: string; message_id: string; emoji: string };
    reply: { likes: MessageLikes };
  };
}
