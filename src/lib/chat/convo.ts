import type { ChatPeer } from '#/contract/chat';
import type { UserSummary } from '#/contract/user';
import type { Person } from '../person';

/** Whom one writes with. Names change hands: the chat is that of the `user_id`, and the name is only shown. */
export type Peer = Person & Pick<UserSummary, 'user_id'>;

/** What the reader calls them. */
export function peerName({ nickname, name, username }: Peer & Partial<ChatPeer>): string {
  return nickname || name || username;
}

/** The open conversation. */
export interface Convo {
  /** null until the conversation has loaded. */
  thread_id: string | null;
  user: Peer;
  fromProfile?: true;
  block?: 'me' | 'them' | null;
}
