import type {
  DmMessage,
  MediaSecret,
  MessageLikes,
  MessageQuote,
  NoteReply,
  SentKind,
} from '#/contract/chat';
import type { UploadAsset } from '#/media';
import type { ThreadCacheEntry } from '../threadCache';
import type { ChatRow, ConversationState } from './types';

/** A message of the user's own, from the tap until the server has confirmed it. */
export interface OwnMessage {
  /** Begins with "tmp". */
  id: string;
  /** Every try carries it: the server keeps the message once. */
  client_id: string;
  kind: SentKind;
  text: string;
  /** When it was sent, in Unix seconds. */
  created_at: number;
  reply: MessageQuote | null;
  /**
   * "left": it was on its way when the run or tab ended that sent it. "returned": it failed, and its text stands in the
   * field again.
   */
  state: 'sending' | 'left' | 'failed' | 'returned';
  /** Another tab that may still hold it, too. Absent while it is this one's alone, or of nobody in particular. */
  page?: string;
  /** The conversation it was written in; only from older versions, which kept messages under the other one's name. */
  chat_id?: string;
  /** Older versions kept it under a name alone, which may have changed hands: it goes only when its author taps it. */
  byHand?: true;

  /** Its file, absent while the recorder still writes it. */
  file?: OwnFile;
  duration_s?: number;
  /** A picture's place in its album, see `albumTag`. */
  alb?: string;

  post_id?: string;
  post?: DmMessage['post'];
  moment?: DmMessage['moment'];
  /** The note that it answers. */
  note_reply?: NoteReply;
}

export interface OwnFile extends Pick<UploadAsset, 'mimeType' | 'type' | 'fileSize'> {
  /** Good in this run of the app only. */
  uri?: string;
  /** Its copy that outlives a restart. */
  kept?: string;
}

export interface Uploaded {
  media_id: string;
  media_secret: MediaSecret;
}

/** A page of messages, oldest first, and what came with it. */
export interface Page<Head> {
  messages: DmMessage[];
  /** The time of the oldest one, readable or not; 0 for none. */
  rawOldest: number;
  /** How many the phone can't read, or not yet. */
  dropped: number;
  /** Unix seconds: older ones were cleared away, perhaps on another phone. */
  clearedTo?: number;
  head: Partial<Head>;
  theme?: string;
  font?: string;
}

export interface Sent<Head> {
  message: DmMessage;
  head?: Partial<Head>;
  /** For reports. In ms. */
  timing?: { seal: number; post: number };
}

/** What one kind of chat does in its own way. Times are in ms unless they say otherwise. */
export interface ChatRules {
  /** The longest text, in UTF-16 units. */
  textUnits: number;

  /** When the first load begins after opening: with nothing to show, and with rows kept on this phone. */
  firstLoad: { empty: number; kept: number };
  /** The first load brings a short page; the whole one is asked for so long after the opening or that reply. */
  secondLoad: { after: 'opening' | 'reply'; ms: number };
  pollEvery: number;
  /** No polling while a text is sent, while the list moves or right after the field got the focus. */
  pollsPolitely: boolean;
  /** A failed load is repeated so often, each time later. */
  loadRetries: number;
  /** What is told when the server finds the chat no more, and it closes; null where "not found" doesn't mean that. */
  endsWhenMissing: string | null;
  /** If a page has so many rows, older ones may come before it, and stay: for the short first page, and for others. */
  fullPage: { first: number; later: number };
  /** An own message that a reply doesn't hold stays for so long. */
  missingStays: number;

  /** A text that takes longer counts as failed. It is tried once more, and the next one goes. A late answer still counts. */
  textTimeout: number;
  /** "stays": marked, until it is sent again. "returns": to the field, with the reason above it; recordings stay. */
  failed: 'stays' | 'returns';
  /** Failed texts go again by themselves, one at a time; 0 for never. */
  retryEvery: number;
  /** The items of one pick take their turn among the texts. */
  picksInTurn: boolean;
  /** Another pick has to wait until all of the last one is sent. */
  onePickAtATime: boolean;
  /** Photos, videos and voices can answer a message, too. */
  filesQuote: boolean;

  /** Longest video from the gallery, in seconds. */
  galleryVideo: number;
  /** A size that the picker doesn't tell is read from the file. */
  readsSizes: boolean;
  pickerFailed: string;

  /** Signals of typing keep their order, and the last one is taken back when the chat closes or the app leaves. */
  typesInOrder: boolean;
  /** Refused changes of a message are told in a toast. */
  tellsRefusals: boolean;
}

/** What the one engine of conversations needs to know of a kind of chat. */
export interface ChatAdapter<Head> {
  /** Names the chat in the cache of conversations. */
  key: string;
  token: string;
  username: string;
  rules: ChatRules;
  head: Head;
  newId(): string;

  load(wants: { first: boolean; peek: boolean }): Promise<Page<Head>>;
  older(before: number): Promise<Page<Head>>;
  send(message: OwnMessage, file: Uploaded | undefined, head: Head): Promise<Sent<Head>>;
  /** Whether the server's row is this own one, when neither names the other. */
  claims(own: OwnMessage, row: DmMessage): boolean;
  /** What a refused call says of the chat, and whether a refused text goes for good if its author sees that. */
  refused?(error: unknown): { head: Partial<Head>; drops: boolean } | null;
  /** Whether nothing may be sent by itself now. */
  isHeld?(head: Head): boolean;

  like(id: string, on: boolean): Promise<{ likes?: MessageLikes }>;
  react(id: string, emoji: string | null): Promise<{ likes?: MessageLikes }>;
  unsend(id: string): Promise<unknown>;
  /** Takes back a message that may lie among those cleared away. */
  unsendCleared(clientId: string): Promise<unknown>;
  /** For oneself only. */
  hide?(id: string): Promise<unknown>;
  edit?(id: string, text: string): Promise<unknown>;
  typing(stop: boolean, head: Head): Promise<unknown> | undefined;

  /** The chat's row in the list of chats; null while there is none. */
  listId(head: Head): string | null;
  /** What that row says of the newest message; null when the list itself knows best. */
  preview(rows: ChatRow[]): { preview: string; row: ChatRow } | null;
  quoteName(row: ChatRow, head: Head): string;
  /** What the list of chats calls it; "" while that isn't known. */
  title(head: Head): string;

  fromCache(entry: ThreadCacheEntry): Partial<Head>;
  toCache(head: Head): Partial<ThreadCacheEntry>;
  /** Called when the chat opens; answers the function that ends it. */
  follow?(chat: OpenChat<Head>): () => void;
  report?(kind: string, steps: object): void;
}

/** What an adapter may do to a chat that is open. */
export interface OpenChat<Head> {
  get(): ConversationState<Head>;
  patchHead(patch: Partial<Head>): void;
  /** A message that has arrived by itself. */
  arrive(message: DmMessage): void;
  refresh(): void;
  /** Somebody looks at it now. */
  isSeen(): boolean;
}
