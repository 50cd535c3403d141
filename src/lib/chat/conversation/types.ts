import type {
  Block,
  ChatGroup,
  ChatPeer,
  DmMessage,
  GroupMember,
  MessageQuote,
  NoteReply,
} from '#/contract/chat';
import type { GroupCallStatus } from '#/contract/calls';
import type { Readable } from '../../store';
import type { Outgoing } from '../../voice/take';
import type { Peer } from '../convo';

/** A message as a chat draws it, whoever sent it and however far it has come. */
export interface ChatRow extends DmMessage {
  /** The server's id. Until there is one it begins with "tmp": such a row can't be quoted, liked or edited. */
  id: string;
  /** The row's key in lists: the same from the tap to the end, also when the server's id comes. */
  _key: string;
  /** Of own rows that the server hasn't confirmed; absent on all others. */
  state?: 'sending' | 'failed';
  /** 0 to 100 while its file uploads. */
  uploadPct?: number;
  /** The picked or recorded file on this phone. `useFileAddress` makes it drawable. */
  localUri?: string;
  /** When its bubble took off from the composer, in ms: the row ends that flight. Absent when none flew. */
  flownAt?: number;
  /** When somebody else's row came into the open chat, in ms: it slides in at that moment, and never again. */
  arrivedAt?: number;
  /** When the server took its new words, in ms: a load that began before may have the old ones. */
  editedAt?: number;
  /** Fades out; 440 ms later the row is gone. */
  vanishing?: boolean;
}

/** "kept": painted from this phone. "loaded": as the server has it. "gone": there is no such chat any more. */
export type Phase = 'empty' | 'kept' | 'loaded' | 'gone';

/** What a screen draws. A new record at each change; rows that didn't change stay the same objects. */
export interface ConversationState<Head> {
  phase: Phase;
  /** Oldest first, albums not yet collapsed (`collapseAlbums`). */
  rows: ChatRow[];
  older: 'more' | 'loading' | 'all';
  /** What only this kind of chat has. */
  head: Head;
  theme: string;
  font: string;
  replyTo: MessageQuote | null;
  editing: { id: string; text: string } | null;
  /** What the field must show from now on: it takes `text` whenever `change` is another number. */
  field: { text: string; change: number };
  /** Why something wasn't sent, above the composer; "" for nothing. Direct chats mark the row instead. */
  status: string;
  /** About a pick that was too large; "" again after 3.2 s. */
  notice: string;
}

export interface DirectHead {
  threadId: string | null;
  /** At least who it is. */
  peer: Peer & Partial<ChatPeer> & { last_seen?: number | null };
  /** "me" blocked them, or "them" blocked me. */
  block: Block;
  /** false: a request that waits for the reader's answer. */
  accepted: boolean;
  /** The reader's own request waits for the peer's answer. */
  waiting: boolean;
  /** Unix seconds up to which the peer has read; 0 for nothing. */
  peerReadAt: number;
}

export interface GroupHead {
  /** null until anything is known. */
  group: ChatGroup | null;
  members: GroupMember[];
  call: GroupCallStatus | null;
}

export type AttachSource = 'photo' | 'video' | 'gallery';

/**
 * One chat of one account. It lives outside the screens: what was sent goes on when the chat closes, and what wasn't
 * is there again after a restart. Nothing here fails to its caller unless it says so.
 */
export interface Conversation<Head> extends Readable<ConversationState<Head>> {
  /** Of the account and the chat: whatever a screen holds for a chat belongs to one key. */
  readonly key: string;
  /** Own rows whose bubbles fly from the composer at this moment; each joins `rows` when it lands. */
  readonly flying: Readable<ChatRow[]>;

  /** The chat is on show, until the returned function is called: it loads, stays fresh and counts as read. */
  open(): () => void;
  /** Something lies over the open chat: it goes on, but nothing counts as read. */
  setCovered(covered: boolean): void;
  /** The list moves under a finger, or flings: no load disturbs it where the chat wants that. */
  setMoving(moving: boolean): void;
  /** The keyboard rises: loads wait for it. */
  fieldFocused(): void;
  /** Loads, as after a pull. With `since`, a load that has begun in the last so many ms is enough. */
  refresh(since?: number): Promise<void>;
  loadOlder(): Promise<void>;

  /** Every change of the field. Tells the others who types, and keeps what was typed for this chat. */
  type(text: string): void;
  /** What stands in the field. A new field, after a recording or the next opening, begins with it. */
  typed(): string;
  /** By how many UTF-16 units it is more than one message takes. */
  excess(): number;
  /** The user is led away, and the chat will close: it keeps the message that they were about to answer or change. */
  leadAway(): void;
  /** Sends the text, or saves it while a message is edited. `fly`: the list can show its bubble's flight. */
  send(text: string, fly?: boolean): void;
  sendVoice(recording: Pick<Outgoing, 'seconds' | 'file'>, fly?: boolean): void;
  /** The user is led away from a recording: the next opening has it, as long as the app runs. */
  keepTake(recording: Outgoing): void;
  /** Gives that recording back, once. */
  keptTake(): Outgoing | null;
  /** Lets the user pick or take photos and videos and sends them; says what is too large. */
  attach(source: AttachSource, fly?: boolean): Promise<void>;
  /** Sends a failed row again; of an album every failed picture. */
  retry(row: ChatRow): void;

  reply(row: ChatRow): void;
  edit(row: ChatRow): void;
  /** Neither answers nor edits any more. */
  dropTarget(): void;
  /** A heart, or none. */
  toggleLike(row: ChatRow): void;
  /** null takes the reaction back, as the own one does when it is picked again. */
  react(row: ChatRow, emoji: string | null): void;
  /** Takes own messages back for everybody; of an album every picture. */
  unsend(row: ChatRow): void;

  /** Lays what a page has learnt over the head: an answer of the server, or a change shown ahead of it. */
  patchHead(patch: Partial<Head>): void;
  /** Puts a failure above the composer, until something is sent. */
  setStatus(text: string): void;
  /** Shows another look at once. The caller tells the server; until it is `saved`, loads don't bring back the old one. */
  setLook(look: { theme?: string; font?: string }, saved?: Promise<unknown>): void;
}

/** What is shared from elsewhere in the app. */
export interface SharedPost {
  /** "text" passes on words alone, as with a profile's address. */
  kind: 'post' | 'moment' | 'text';
  post_id?: string;
  text?: string;
  /** Drawn until the server's row is there. */
  post?: DmMessage['post'];
  moment?: DmMessage['moment'];
  /** The note that a text answers. */
  note_reply?: NoteReply;
  /** Whether its author still looks at where it was sent from. If not, the chat tells why an answer is refused. */
  isWatched?: () => boolean;
}

export interface DirectChat extends Conversation<DirectHead> {
  /** Deletes for oneself only. */
  hide(row: ChatRow): void;
  /** Resolves when the server has it; fails with a sentence for the user, and the row stays, marked. */
  share(shared: SharedPost): Promise<void>;
}

export type GroupChat = Conversation<GroupHead>;
