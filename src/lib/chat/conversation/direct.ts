/*
 * Binds a chat of two to the direct-message calls of `social`, in the shape the common chat code
 * works with. What the two sides know of each other (thread, person, block, request, reading time)
 * lives in the head, and load, send and refusals answer with parts of it to be patched in.
 * Following an open chat adds live events, which patch the same head until the returned function
 * ends them. The cache keeps a smaller head, so opening and following fill in the rest from the
 * page and the list of chats.
 */
import type { MessageKind } from '#/contract/chat';
import type { DmEvent } from '#/contract/events';
import type { UserSummary } from '#/contract/user';
import { isOvertaken } from '#/crypto/state';
import { shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import { social } from '#/social';
import { errorText } from '../../errorText';
import { onRequestWait, RequestWaits } from '../../requestWait';
import { reportTiming } from '../../sendTiming';
import { membersOf, type AlbumRow } from '../albums';
import { peerName, type Convo } from '../convo';
import { onIncomingDm } from '../incomingBus';
import { chatList } from '../list/chatList';
import { onPeerRead, onPresence } from '../liveSignals';
import { moveByChat } from '../oldNames';
import { threadKey } from '../threadCache';
import type { ChatAdapter, ChatRules, OpenChat } from './adapter';
import type { DirectHead } from './types';

/**
 * Both the limit of a first load and `fullPage.first` use this, so the two agree on what a full
 * first page is.
 */
const FIRST_ROWS = 40;
const MATCHES_WITHIN_S = 120;
const PREVIEW_UNITS = 70;
/**
 * Compared with the whole result of `errorText`, so a change of wording there has to be made here
 * too.
 */
const GONE = new Set(["That conversation isn't there any more", 'User not found']);
/** The others are about calls, looks and names, or belong to somebody else. */
const WRITTEN = new Set<MessageKind>(['text', 'voice', 'image', 'video', 'story', 'post']);

export const DIRECT_RULES: ChatRules = {
  textUnits: 2_000,
  firstLoad: { empty: 0, kept: 120 },
  secondLoad: { after: 'opening', ms: 2_200 },
  pollEvery: 10_000,
  pollsPolitely: true,
  loadRetries: 3,
  endsWhenMissing: null,
  fullPage: { first: FIRST_ROWS, later: 150 },
  missingStays: 60_000,
  textTimeout: 12_000,
  failed: 'stays',
  retryEvery: 3_000,
  picksInTurn: false,
  onePickAtATime: true,
  filesQuote: false,
  galleryVideo: 60,
  readsSizes: true,
  pickerFailed: '',
  typesInOrder: true,
  tellsRefusals: true,
};

/**
 * Shared by all direct chats of this run, so two ids made in the same millisecond still differ, as
 * in tmp5000_1 and tmp5000_2.
 */
let count = 0;

/** A chat of two. */
export function directAdapter(
  token: string,
  me: string,
  { thread_id: threadId, user: peer, block = null }: Pick<Convo, 'thread_id' | 'user' | 'block'>,
): ChatAdapter<DirectHead> {
  const { username, user_id } = peer;
  /** The account, whatever it is called by now. */
  const whom = { username, user_id };
  // Looks the person up anew at each call, by id because names change. Gives undefined when
  // neither chats nor requests have them.
  const listed = () => {
    const { chats, requests } = chatList(token).get();
    return [...chats, ...requests].find(({ user }) => user.user_id === user_id)?.user;
  };
  /** Waits for the list of chats, which knows who had which name when chats were kept under names. */
  const takeOver = async (user: Convo['user'], thread: string | null) => {
    await chatList(token).started;
    moveByChat(token, user, thread);
  };
  /** Whether the list had the peer online when this chat was left: if it says otherwise by now, that is newer. */
  let wasOnline: boolean | undefined;

  return {
    key: threadKey(token, user_id),
    token,
    username: me,
    rules: DIRECT_RULES,
    head: { threadId, peer, block, accepted: true, waiting: false, peerReadAt: 0 },
    newId: () => `tmp${Date.now()}_${(count += 1)}`,

    async load({ first, peek }) {
      const limit = first ? FIRST_ROWS : 0;
      const page = await (peek ? social.dmPeek(token, whom, limit) : social.dmOpen(token, whom, null, limit));
      const { messages, rawOldest, dropped, theme, font, thread_id, user, block } = page;
      const { accepted, waiting_accept: waiting, peer_read_at: peerReadAt } = page;
      // Not awaited, so the page needn't wait until the list has started.
      void takeOver(user, thread_id);
      // Without a thread id in the page the key is left out altogether, so patching this in can't
      // empty an id that is already known.
      const head = { peer: user, block, accepted, waiting, peerReadAt };
      return {
        messages,
        rawOldest,
        dropped,
        clearedTo: page.cleared_to,
        theme: theme || 'default',
        font: font || 'default',
        head: thread_id ? { ...head, threadId: thread_id } : head,
      };
    },

    // The empty head leaves what is known of the person and the thread as it is.
    async older(before) {
      const { messages, rawOldest, dropped } = await social.dmOlder(token, whom, before);
      return { messages, rawOldest, dropped, head: {} };
    },

    // `file` is spread after the message's own fields and wins over them, for instance with its
    // own duration, but not over the album and the reply that follow it. The thread id may still
    // be null here; the answer brings one for the head.
    async send({ client_id, kind, text, reply, duration_s, alb, post_id, note_reply }, file, { threadId }) {
      const { thread_id, message, waiting_accept, _t } = await social.dmSend(token, {
        thread_id: threadId,
        ...whom,
        client_id,
        kind,
        text,
        duration_s,
        post_id,
        ...file,
        album: alb,
        reply_to: reply?.id,
        ...(note_reply && { note_reply: true, note_ctx: note_reply }),
      });
      return { message, head: { threadId: thread_id, waiting: waiting_accept }, timing: _t };
    },

    // Matches an own row with one from the server by content, without comparing ids. A missing
    // text equals an empty one, and the post counts only if the own row names one. Times are in
    // seconds and the limit is exclusive: 1000 and 1119 match, 1000 and 1120 don't.
    claims: (own, row) =>
      own.kind === row.kind &&
      (own.text || '') === (row.text || '') &&
      (!own.post_id || own.post_id === row.post_id) &&
      Math.abs(own.created_at - row.created_at) < MATCHES_WITHIN_S,

    // Gives the change of the head and whether the message is dropped; null means that the error
    // is none of these refusals. Only a waiting request keeps the message.
    refused(error) {
      if (error instanceof RequestWaits) return { head: { waiting: true }, drops: false };
      // A chat is deleted with the account of either side.
      if (GONE.has(errorText(error))) return { head: { block: 'them' }, drops: true };
      // 'BLOCKED_THEM|x' gives 'THEM'. Without a match the empty array leaves `who` undefined.
      const [, who] = /^BLOCKED_(ME|THEM)\|/.exec(error instanceof Error ? error.message : '') ?? [];
      return who ? { head: { block: who === 'ME' ? 'me' : 'them' }, drops: true } : null;
    },
    // Only null means that nobody blocks, which is why the adapter's parameter defaults to it:
    // undefined would hold the chat.
    isHeld: ({ threadId, waiting, block }) => !threadId || waiting || block !== null,

    like: (id, on) => social.dmLike(token, id, on),
    react: (id, emoji) => social.dmReact(token, id, emoji),
    unsend: (id) => social.dmUnsend(token, id),
    unsendCleared: (clientId) => social.dmUnsendSent(token, clientId),
    hide: (id) => social.dmHide(token, id),
    edit: (id, text) => social.dmEdit(token, id, text),
    typing: (stop, { threadId, block }) =>
      threadId && !block ? social.dmTyping(token, threadId, stop) : undefined,

    listId: ({ threadId }) => threadId,
    // Takes the newest row that counts and stops there: if that is a picture the result is null,
    // even with a text right before it.
    preview(rows) {
      const row = rows.findLast(
        ({ state, unsent, kind }) => state !== 'failed' && !unsent && WRITTEN.has(kind),
      );
      if (row?.kind !== 'text' || !row.text) return null;
      return { preview: shorten(gifPreviewText(row.text), PREVIEW_UNITS), row };
    },
    title: ({ peer: now }) => peerName({ ...listed(), ...now }),
    quoteName: (_, { peer: { name, username: other } }) => name || other || 'Them',

    // Entries without `accepted` count as accepted; only a stored false doesn't.
    fromCache: ({ peer: known, peerReadAt = 0, waiting = false, accepted }) => ({
      peer: withFace(peer, known),
      peerReadAt,
      waiting,
      accepted: accepted !== false,
    }),
    // Being online and last seen are left out, as they would be outdated by the next opening.
    toCache({ peer: now, peerReadAt, waiting, accepted }) {
      const { name = '', avatar_kind = null, avatar_ref = null, ring = null } = now;
      const about = { user_id, username: now.username, name, avatar_kind, avatar_ref, ring };
      return { peer: about, peerReadAt, waiting, accepted };
    },

    follow(chat) {
      const known = listed();
      const { peer: now, threadId: thread } = chat.get().head;
      void takeOver(now, thread);
      // If the list said online at leaving and says offline now, the list wins. If it says the
      // same as then, a differing head was told by a presence event and stays. A head that knows
      // nothing yet takes what the list has.
      const isNews = now.online === undefined || known?.online !== wasOnline;
      const seen = isNews && known?.online !== now.online && { online: known?.online, last_seen: null };
      if (known) chat.patchHead({ peer: { ...known, ...now, ...seen } });
      const end = followDirect(token, user_id, chat);
      return () => {
        wasOnline = listed()?.online;
        end();
      };
    },
    report: (kind, steps) => reportTiming(token, kind, steps),
  };
}

/** The page that opens a chat may know less of the person than this phone does. */
function withFace(opened: DirectHead['peer'], known: UserSummary | undefined): DirectHead['peer'] {
  if (!known?.avatar_kind || opened.avatar_kind) return opened;
  // The face goes on after `opened`, whose empty avatar fields would otherwise overwrite it. Kind
  // and reference come from the same source, so they fit each other.
  return { ...known, ...opened, ...pickFace(known), name: known.name || opened.name };
}

function pickFace({ avatar_kind, avatar_ref }: UserSummary) {
  return { avatar_kind, avatar_ref };
}

function followDirect(token: string, peerId: string, chat: OpenChat<DirectHead>): () => void {
  // Read at each event, since loads and sendings change the head after subscribing.
  const head = () => chat.get().head;

  async function take({ thread_id, message, from, ts }: DmEvent): Promise<void> {
    if (!message || isOvertaken(token) || from !== peerId) return;
    // Taken before decrypting, to keep the two steps apart. `ts` is in seconds: 100.2 received at
    // 100450 ms gives a wire time of 250.
    const receivedAt = Date.now();
    const readable = await social.dmDecryptIncoming(message, from).catch(() => null);
    if (!readable) return;
    if (ts) {
      const steps = { wire: Math.round(receivedAt - ts * 1000), open: Date.now() - receivedAt };
      reportTiming(token, 'recv', steps);
    }
    chat.arrive(readable);
    // Asked after decrypting, because the chat may have been left meanwhile. Unseen messages stay
    // unread.
    if (!chat.isSeen() || !thread_id) return;
    chatList(token).markRead(thread_id);
    // A load tells it, too, and knows what to do when there is no connection.
    await social.dmRead(token, thread_id).catch(() => chat.refresh());
  }

  const ends = [
    onIncomingDm((event) => void take(event)),
    onRequestWait((threadId, userId) => {
      // The person is compared only when the event names no thread.
      if (threadId ? threadId === head().threadId : userId === peerId) chat.patchHead({ waiting: true });
    }),
    onPresence(({ user_id, online, last_seen }) => {
      if (user_id !== peerId) return;
      const { peer } = head();
      // Coming online without a time keeps the earlier one; going offline takes what the event
      // says, even if it is empty.
      const seen = online ? (last_seen ?? peer.last_seen) : last_seen;
      chat.patchHead({ peer: { ...peer, online: Boolean(online), last_seen: seen } });
    }),
    onPeerRead((threadId, userId, readAt) => {
      // Only moves forward: after 50, a late event with 40 changes nothing.
      if (userId === peerId && readAt > head().peerReadAt) chat.patchHead({ peerReadAt: readAt });
    }),
  ];
  return () => ends.forEach((end) => end());
}

/** Up to when the peer has seen the newest row, an album with its last picture; 0 while that isn't so, or isn't own. */
export function seenAt(newest: AlbumRow | undefined, { peerReadAt }: Pick<DirectHead, 'peerReadAt'>): number {
  if (!newest || newest.from !== 'me' || newest.state || !WRITTEN.has(newest.kind)) return 0;
  // Pictures at 10 and 12 with a reading time of 11 give 0, and with 12 they give 12.
  return membersOf(newest).every(({ created_at }) => (created_at || 0) <= peerReadAt) ? peerReadAt : 0;
}
