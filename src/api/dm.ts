import type { Body, Reply } from '#/contract';
import type { ChatPeer, DmChat, DmChatRow, DmMessage, DmPage, DmThread, MediaSecret } from '#/contract/chat';
import type { DmFlags, Known } from '#/contract/dm';
import type { Named } from '#/contract/user';
import { dmContext } from '#/crypto/envelope';
import { adoptOwnMessage, decryptMessages, decryptPayload, noteReply, textOf } from '#/crypto/messages';
import { isOvertaken, me, whenReady } from '#/crypto/state';
import { PEER_OF } from '#/crypto/tables';
import { emitRequestWait, RequestWaits } from '#/lib/requestWait';
import { isSealed, listPreview, mediaMeta, messageText, readPage } from './chatPage';
import { postAgain } from './heldPages';
import { named } from './named';
import { post } from './request';

type SendBody = Body<'/dm/send'>;

/** A message to send: the thread names the chat, else the peer does. */
export interface DmDraft extends Partial<Omit<SendBody, 'meta'>> {
  media_secret?: MediaSecret | null;
  /** The note that it answers. */
  note_ctx?: { k?: string; t?: string | null; by?: string | null } | null;
  /** Written by the assistant's automatic reply. */
  auto?: boolean;
  /** The album that a picture belongs to, and its place there. */
  album?: string | null;
}

export interface DmSent extends Reply<'/dm/send'> {
  /** In ms: before the request, and the request itself. */
  _t: { seal: number; post: number };
}

/** The newest messages of a chat, oldest first, as its list brings them along. */
export interface RecentMessages {
  thread_id: string;
  user: ChatPeer;
  messages: DmMessage[];
}

export interface DmLists {
  chats: DmChat[];
  requests: DmChat[];
  /** Only of chats that came with messages which can be read at once. */
  recent: RecentMessages[];
}

const WAIT = 'WAIT|';

export const dm = {
  async dmList(token: string): Promise<DmLists> {
    const { chats = [], requests = [] } = await post('/dm/list', { token });
    const rows = [...chats, ...requests];
    if (rows.some((row) => row.last?.enc)) await whenReady();
    const read = (list: DmChatRow[]) => Promise.all(list.map(readRow));
    const [readChats, readRequests] = await Promise.all([read(chats), read(requests)]);
    const recent = await Promise.all(rows.map(readRecent));
    return {
      chats: readChats,
      requests: readRequests,
      recent: recent.filter(({ messages }) => messages.length > 0),
    };
  },

  /** Opens a chat and marks it read. `onRaw` gets the page before anything is opened. */
  dmOpen: (token: string, whom: Named, onRaw?: ((page: DmPage) => void) | null, limit = 0) =>
    openPage({ token, ...named(whom), limit: limit || undefined }, onRaw),
  /** Looks without marking it read. */
  dmPeek: (token: string, whom: Named, limit = 0) =>
    openPage({ token, ...named(whom), peek: true, limit: limit || undefined }),
  /** `before`: the `rawOldest` of the oldest page so far. */
  dmOlder: (token: string, whom: Named, before: number) =>
    openPage({ token, ...named(whom), peek: true, before }),

  async dmSend(token: string, draft: DmDraft): Promise<DmSent> {
    const started = Date.now();
    const body = bodyOf(draft);
    const tellWait = (threadId: string | null) => {
      if (!isOvertaken(token)) emitRequestWait(threadId, body.user_id ?? null);
    };
    const asked = Date.now();
    const reply = await post('/dm/send', { token, ...body }).catch((error: Error) => {
      if (!error.message.startsWith(WAIT)) throw error;
      tellWait(body.thread_id);
      throw new RequestWaits(error.message.slice(WAIT.length));
    });
    const took = Date.now() - asked;
    if (reply.waiting_accept) tellWait(reply.thread_id || body.thread_id);
    if (reply.message) await readOwn(reply.message, reply.thread_id, body.text, draft.media_secret);
    return { ...reply, _t: { seal: asked - started, post: took } };
  },

  async dmEdit(token: string, message_id: string, text: string) {
    const cut = messageText(text);
    const reply = await post('/dm/edit', { token, message_id, text: cut });
    if (reply.message) adoptOwnMessage(reply.message, { text: cut });
    return reply;
  },

  /** A readable copy of a message that has arrived; null when it can't be opened. */
  async dmDecryptIncoming(message: DmMessage, peerId: string): Promise<DmMessage | null> {
    const copy = { ...message, reply: message.reply && { ...message.reply } };
    const context = isSealed(copy) ? await contextWith(peerId) : '';
    await decryptMessages([copy], context);
    return copy.undecryptable ? null : copy;
  },

  dmRead: (token: string, thread_id: string) => post('/dm/read', { token, thread_id }),
  dmUnsend: (token: string, message_id: string) => post('/dm/unsend', { token, message_id }),
  /** A message that may have arrived, by the id that the phone gave it. */
  dmUnsendSent: (token: string, client_id: string) => post('/dm/unsend', { token, client_id }),
  dmHide: (token: string, message_id: string) => post('/dm/hide', { token, message_id }),
  dmLike: (token: string, message_id: string, on: boolean) => post('/dm/like', { token, message_id, on }),
  /** Without an emoji the reaction is taken back. */
  dmReact: (token: string, message_id: string, emoji?: string | null) =>
    post('/dm/react', { token, message_id, emoji: emoji ?? '' }),
  dmTyping: (token: string, thread_id: string, stop = false) =>
    post('/dm/typing', { token, thread_id, stop }),
  dmFlag: (token: string, thread_id: string, flags: DmFlags & Known) =>
    post('/dm/flag', { token, thread_id, ...flags }),
  dmReject: (token: string, thread_id: string) => post('/dm/reject', { token, thread_id }),
  dmSetTheme: (token: string, thread_id: string, theme: string) =>
    post('/dm/theme', { token, thread_id, theme }),
  dmSetFont: (token: string, thread_id: string, font: string) =>
    post('/dm/theme', { token, thread_id, font }),
  setNickname: (token: string, whom: Named, nickname: string) =>
    post('/dm/nickname', { token, ...named(whom), nickname }),
};

async function openPage(
  body: Body<'/dm/open'> & { token: string },
  onRaw?: ((page: DmPage) => void) | null,
): Promise<DmThread> {
  const isNewest = body.before === undefined;
  const name = `${body.user_id ?? body.username} ${body.limit}`;
  const page = await (isNewest ? postAgain('/dm/open', body, name, ['messages']) : post('/dm/open', body));
  try {
    onRaw?.(page);
  } catch (error) {
    console.warn('a listener failed', error);
  }
  const peerId = page.user.user_id;
  if (page.thread_id) PEER_OF.set(page.thread_id, peerId);
  const context = () => dmContext(me() ?? '', peerId);
  return { ...page, ...(await readPage(page.messages, context, isNewest)) };
}

/** Reads plain messages alone: sealed ones take long to open, which the chat itself does. */
async function readRecent({ thread_id, user, recent = [] }: DmChatRow): Promise<RecentMessages> {
  const plain = recent.filter((message) => !isSealed(message));
  return { thread_id, user, messages: await decryptMessages(plain, '') };
}

async function readRow({ recent: _, ...row }: DmChatRow): Promise<DmChat> {
  PEER_OF.set(row.thread_id, row.user.user_id);
  if (!row.last) return row;
  const { enc, ...last } = row.last;
  if (!enc) {
    if (typeof last.text !== 'string') return row;
    return { ...row, preview: listPreview(last.text), last_text: last.text, last_auto: last.auto === true };
  }
  if (last.kind !== 'text') return { ...row, last };
  const content = await decryptPayload(await contextWith(row.user.user_id), enc);
  const text = textOf(content) ?? '';
  return { ...row, last, preview: listPreview(text), last_text: text, last_auto: content?.auto === true };
}

function bodyOf({
  thread_id = null,
  username = null,
  user_id,
  kind = 'text',
  text = '',
  media_id = null,
  media_secret = null,
  story_id = null,
  post_id = null,
  duration_s = 0,
  note_reply = false,
  note_ctx = null,
  reply_to = null,
  client_id,
  auto = false,
  album = null,
}: DmDraft): SendBody {
  const isCall = kind === 'call';
  const meta =
    !isCall && (media_secret || note_ctx || auto)
      ? {
          ...mediaMeta(media_secret, kind, album),
          ...(note_ctx && { nr: noteReply(note_ctx) }),
          ...(auto && { auto }),
        }
      : null;
  return {
    thread_id,
    username,
    user_id: user_id || undefined,
    kind,
    text: isCall ? text : messageText(text),
    meta,
    media_id,
    story_id,
    post_id,
    duration_s,
    note_reply,
    reply_to,
    client_id,
  };
}

async function readOwn(
  message: DmMessage,
  threadId: string,
  text: string,
  media_secret: MediaSecret | null | undefined,
): Promise<void> {
  if (!message.reply?.enc) {
    adoptOwnMessage(message, { text, media_secret });
    return;
  }
  await decryptMessages([message], await contextWith(PEER_OF.get(threadId) ?? ''));
}

/** What binds a sealed message to the chat with this person. */
async function contextWith(peerId: string): Promise<string> {
  return dmContext((await whenReady()).uid, peerId);
}
