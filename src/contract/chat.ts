import type { MomentPost } from './moments';
import type { StoryRingStatus } from './stories';
import type { UserSummary } from './user';

export type MessageKind =
  | 'text'
  | 'image'
  | 'video'
  | 'voice'
  | 'post'
  | 'moment'
  | 'story'
  | 'call'
  | 'nickname'
  | 'theme'
  | 'system';

/** Kinds that a person sends; the server writes the rows of the other kinds itself. */
export type SentKind = Exclude<MessageKind, 'nickname' | 'theme' | 'system'>;

/** One message of a direct or group chat, told from its reader's side. */
export interface DmMessage {
  id: string;
  /** In groups `sender` says who "them" is. */
  from: 'me' | 'them';
  kind: MessageKind;
  /** A caption for media; for "nickname" the new nickname; for "theme" a theme id or "font:<font id>". */
  text: string;
  /** Unix seconds, with a fraction. */
  created_at: number;
  media_id: string | null;
  duration_s: number;
  post_id?: string;
  /** Absent once the post is gone. */
  post?: SharedVoicePost;
  /** Absent once the Moment is gone. */
  moment?: MomentPost;
  story_id?: string;
  reply: MessageQuote | null;
  likes: MessageLikes;
  unsent: boolean;
  /** In groups; in direct chats only on "nickname" and "theme" rows. */
  sender?: UserSummary;
  /** Only for its author: the id that their phone gave it. */
  client_id?: string;
  /** The sender's `meta`, relayed unchanged. */
  pmeta: MessageMeta | null;
  /** Only on messages that were sent sealed. */
  enc?: Envelope;

  // Set on the phone when the message is made readable; the server never sends these.
  media_secret?: MediaSecret;
  note_reply?: NoteReply;
  enc_n?: string;
  undecryptable?: boolean;
  deferred?: boolean;
}

export interface SharedVoicePost {
  id: string;
  media_id: string;
  duration_s: number;
  caption: string;
  author: UserSummary;
}

/** The message that another one answers. */
export interface MessageQuote {
  id: string;
  from: 'me' | 'them';
  name: string;
  kind: MessageKind;
  preview: string;
  /** The quoted message was taken back or removed. */
  gone?: boolean;
  enc?: Envelope;
  /** Set on the phone: the nonce of the envelope that `preview` came from. */
  enc_n?: string;
}

/** Hearts and reactions, at most one a person. */
export interface MessageLikes {
  count: number;
  mine: boolean;
  users: LikeUser[];
  /** The distinct emojis, most frequent first. */
  emojis: string[];
  mine_emoji: string | null;
}

export interface LikeUser extends Pick<
  UserSummary,
  'user_id' | 'username' | 'name' | 'avatar_kind' | 'avatar_ref'
> {
  /** Absent for a heart. */
  emoji?: string;
  /** Set on the phone, on the entry it adds before the server has answered. */
  me?: boolean;
}

/** Plain side data that travels with a message: sent as `meta`, read back as `pmeta`. */
export interface MessageMeta extends Partial<MediaSecret> {
  /** An album's id, this picture's place in it and its size, joined by colons. */
  alb?: string;
  nr?: NoteReply;
  /** Written by the assistant's automatic reply. */
  auto?: true;
}

/** What opens an encrypted media file. */
export interface MediaSecret {
  /** Base64 of the 32-byte file key. */
  mk: string;
  /** Base64 of the 19-byte nonce prefix. */
  mp: string;
  /** Type of the plain file, "" when unknown. */
  mime: string;
}

/** The note that a message answers. */
export interface NoteReply {
  k: 'text' | 'voice';
  t: string;
  /** The note author's username, "" when unknown. */
  by: string;
}

/** A sealed message: one content key, wrapped for each device that may read it. Bytes are Base64. */
export interface Envelope {
  v: number;
  /** The sender's user id. */
  s: string;
  n: string;
  c: string;
  /** By device: "<user id>:<device id>". */
  w: Record<string, WrappedKey>;
}

export interface WrappedKey {
  e: string;
  n: string;
  c: string;
}

/** What an envelope holds. Another phone wrote it, so any field may be anything. */
export interface SealedContent {
  text?: unknown;
  /** The note that it answers, as `NoteReply`. */
  nr?: unknown;
  mk?: unknown;
  mp?: unknown;
  mime?: unknown;
  auto?: unknown;
}

/** Who hides whom: "me" blocked them, or "them" blocked me. */
export type Block = 'me' | 'them' | null;

export interface ChatPeer extends UserSummary {
  /** The reader's own name for this person. */
  nickname: string | null;
  online: boolean;
}

export interface LastMessage {
  kind: MessageKind;
  /** Ready to show: media and shared posts carry their label. */
  text: string;
  from: 'me' | 'them';
  auto: boolean;
  created_at: number;
  enc?: Envelope;
}

/** A row of the chat list as the server sends it. */
export interface DmChatRow {
  thread_id: string;
  user: ChatPeer;
  /** null in a cleared chat. */
  last: LastMessage | null;
  last_at: number;
  unread: number;
  muted_msgs: boolean;
  muted_calls: boolean;
  pinned: boolean;
  hidden: boolean;
  block: Block;
  /** The newest few messages, oldest first. */
  recent: DmMessage[];
}

/** A row of the chat list as screens read it; `recent` goes to where chats open from. */
export interface DmChat extends Omit<DmChatRow, 'recent'> {
  preview?: string;
  /** The whole text of the newest message. */
  last_text?: string;
  last_auto?: boolean;
}

/** One page of a conversation as the server sends it. */
export interface DmPage {
  /** null when one only peeks at a person without a chat. */
  thread_id: string | null;
  user: ChatPeer & { last_seen: number | null };
  block: Block;
  /** Oldest first. */
  messages: DmMessage[];
  theme: string;
  font: string;
  accepted: boolean;
  /** The reader's own message request still waits for an answer. */
  waiting_accept: boolean;
  /** Unix seconds up to which the peer has read; 0 when nothing, or when they don't tell. */
  peer_read_at: number;
  /** Unix seconds up to which the reader has cleared the messages away; 0 for never. */
  cleared_to?: number;
  story_ring: StoryRingStatus;
}

/** The same page with the messages that this phone can read. */
export interface DmThread extends DmPage {
  /** The smallest `created_at` of the page as it came, 0 when it was empty. */
  rawOldest: number;
  /** How many messages were left out. */
  dropped: number;
}

export interface GroupChat {
  group_id: string;
  name: string;
  avatar_ref: string | null;
  unread: number;
  muted_msgs: boolean;
  /** "You: ..." or "<name>: ...". */
  preview: string;
  last: GroupLastMessage | null;
  last_at: number;
}

export interface GroupLastMessage {
  kind: MessageKind;
  text: string;
  from: 'me' | 'them';
  /** The author's display name. */
  name: string;
  enc?: Envelope;
}

/** A group's header, told from its reader's side. */
export interface ChatGroup {
  group_id: string;
  name: string;
  avatar_ref: string | null;
  is_admin: boolean;
  /** A user id. */
  created_by: string;
  /** The reader muted the group's notifications. */
  silenced: boolean;
  /** Unix seconds; 0 or past: may write. */
  my_muted_until: number;
  theme: string;
  font: string;
}

export interface GroupMember extends UserSummary {
  is_admin: boolean;
  muted_until: number;
  read_at: number;
}

export interface GroupPage {
  group: ChatGroup;
  members: GroupMember[];
  /** Oldest first. */
  messages: DmMessage[];
  /** Unix seconds up to which the reader has cleared the messages away, or when they joined. */
  cleared_to?: number;
}

/** The same page with the messages that this phone can read. */
export interface GroupThread extends GroupPage {
  rawOldest: number;
}
