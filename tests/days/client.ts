/*
 * Runs the client's session, shell and chat logic without drawing pages, and lets a test drive it
 * through the object that `startApp` returns. The account state leads: each change of it reaches
 * `follow`, which ends, renews or starts the shell, and the shell's core supplies the session for
 * chats, blocks and renames. A direct chat and a group chat are never open together, since opening
 * either first closes what was open. The shell's work and the open chats are each held as a list
 * of functions that end them. The global `device` must exist before a chat is opened.
 */
import { setAuthExpiredHandler } from '#/api/request';
import { AuthClient } from '#/authClient';
import { SERVER_URL } from '#/config';
import type { SessionReply } from '#/contract/auth';
import type { SentKind } from '#/contract/chat';
import type { OwnMessage } from '#/lib/chat/conversation/adapter';
import { accountInForce } from '#/lib/accountInForce';
import { directChat, groupChat, sendLeftovers } from '#/lib/chat/conversation/open';
import { ownMessages, unsentNow, waitingIn } from '#/lib/chat/conversation/outbox';
import type { Conversation, DirectChat, GroupChat } from '#/lib/chat/conversation/types';
import { chatList } from '#/lib/chat/list/chatList';
import { drainNativeInbox } from '#/lib/chat/nativeInbox';
import { groupThreadKey, threadKey } from '#/lib/chat/threadCache';
import { MOMENT_COMMENTS } from '#/lib/comments/adapters';
import { createCommentList, type CommentList } from '#/lib/comments/commentList';
import { followLostPosts } from '#/lib/posting/lostPost';
import { followGivenUp, newPublication, type Publication } from '#/lib/posting/publication';
import type { VoiceDraft } from '#/lib/posting/keptPosts';
import { storyPosting } from '#/lib/posting/storyPosting';
import {
  clearVisualPost,
  discardVisualPost,
  getVisualPosting,
  retryVisualPost,
  startVisualPost,
} from '#/lib/posting/visualPosting';
import { shareVoice } from '#/lib/posting/voiceSharing';
import { unsharedVoices, wantsAgain } from '#/lib/posting/unsharedVoices';
import { blockPerson, unblockPerson } from '#/lib/profiles/block';
import { readyMediaKeyFor } from '#/media';
import { clearChat } from '#/screens/messages/chatActs';
import { isGroup, secondLine } from '#/screens/messages/chatRows';
import { refreshAccount } from '#/screens/shell/account';
import { followMsgCount, refreshMsgCount, refreshNotifCount } from '#/screens/shell/badges';
import { begin, changeUser, createShellCore, giveHost, type ShellCore } from '#/screens/shell/core';
import { dispatchPollEvent } from '#/screens/shell/dispatcher';
import { runLongPoll } from '#/screens/shell/longPoll';
import { closeThread, openThread, threadRead } from '#/screens/shell/people';
import { addAnotherAccount, enterNew, logout, switchAccount, updateSession } from '#/session/accounts';
import { boot } from '#/session/boot';
import { checkExpiry } from '#/session/expiry';
import { followToken } from '#/session/followToken';
import { accountsState } from '#/session/state';
import { saveSession, type Session } from '#/sessionStore';
import { social } from '#/social';

export { AuthClient } from '#/authClient';
export { chatList } from '#/lib/chat/list/chatList';
export { social };

/**
 * Expected as a global of the surrounding page; called when a chat opens and again at each change
 * of it.
 */
declare const device: { drawn(): void };

/** So long after news an open chat loads once more. */
const REFRESH_AFTER_MS = 600;

/** A file that failed waits for a tap. */
const FILES = new Set<SentKind>(['image', 'video', 'voice']);

interface Peer {
  id: string;
  username: string;
  name: string;
}

/**
 * With `done` false and `error` null there is no outcome yet.
 */
interface Posted {
  done: boolean;
  error: string | null;
  /** It failed, and its page went without another try. */
  isGone?: boolean;
}

/** Something that its author publishes, one at a time: what the app shows of it and offers. */
interface Publishing {
  start(caption: string): void;
  get(): Posted | null;
  retry(): void;
  /** It is done. */
  clear(): void;
  discard(): void;
}
export type PostKind = 'moment' | 'story' | 'voice';

export type App = ReturnType<typeof startApp>;

/** The app without its drawing: what the root, the shell and the open pages begin and end. */
export function startApp() {
  // `key` holds the token and media key epoch that the shell was started with; `end` stops its
  // background work.
  let shell: { key: string; core: ShellCore; end(): void } | null = null;
  let open: { peer: Peer; chat: DirectChat; close(): void } | null = null;
  let openGroup: { chat: GroupChat; close(): void } | null = null;
  // Token of the session that `follow` saw last, kept apart from the shell because a new epoch
  // replaces the shell but not the token.
  let token: string | undefined;
  // Keyed by token and post, so that two accounts never share a list; an entry stays as long as
  // the app.
  const comments = new Map<string, CommentList>();
  const voicePage = createVoicePage(() => token);

  // Brings the shell in line with the account state. If the key goes from `t:1` to `t:2`, the old
  // shell ends and a new one starts; if only the list of accounts changes, the key stays and the
  // running shell just gets a new host.
  function follow(): void {
    const { session, mediaKeyEpoch, accounts } = accountsState.get();
    const key = session ? `${session.token}:${mediaKeyEpoch}` : '';
    const host = session && {
      session,
      accounts: accounts ?? [],
      // Names the session this host was built from, so a late call doesn't depend on which account
      // is in force by then.
      onLogout: () => void logout(session),
      onSwitchAccount: switchAccount,
      onAddAccount: addAnotherAccount,
      onSessionChange: updateSession,
    };
    // The chat must close before `shell` is emptied, because `closeChat` needs the core to close
    // the thread.
    if (shell && shell.key !== key) {
      closeChat();
      voicePage.close();
      shell.end();
      shell = null;
    }
    if (host && shell) giveHost(shell.core, host);
    if (host && !shell) {
      const core = createShellCore(host);
      // Set before `work` runs, with an `end` that does nothing yet: should the start change the
      // account state, `follow` finds this shell and doesn't start a second one.
      shell = { key, core, end: () => undefined };
      shell.end = work(core);
    }
    // A new epoch or account list under the same token stops here, as does a first call without a
    // session, where both sides are undefined.
    if (session?.token === token) return;
    token = session?.token;
    void followToken(session);
  }

  // May be called with nothing open. Emptying both variables keeps a later call from ending the
  // same chat twice.
  function closeChat(): void {
    open?.close();
    open = null;
    openGroup?.close();
    openGroup = null;
    if (shell) closeThread(shell.core);
  }

  // The handler and the subscription come before `boot`, so that nothing it changes in the account
  // state is missed.
  setAuthExpiredHandler(checkExpiry);
  accountsState.subscribe(follow);
  void boot();

  return {
    // Null during the start, even if the state already holds a session.
    session: () => (accountsState.get().booting ? null : accountsState.get().session),
    accounts: () => accountsState.get().accounts ?? [],
    /** Whether something still goes out by itself. */
    isSending: () => Boolean(token) && unsentNow(token!).some((key) => ownMessages(key).some(goesOn)),
    list: () => (token ? chatList(token).get() : null),
    /** What the list of chats says below the name of a person or group. */
    lineOf(id: string): string {
      const { chats = [], requests = [], groups = [] } = token ? chatList(token).get() : {};
      const row = [...chats, ...requests, ...groups].find(
        (each) => (isGroup(each) ? each.group_id : each.user.user_id) === id,
      );
      // A row can only have been found with a token, hence `token!`. Groups and people have
      // separate keys for their waiting messages.
      const key = row && (isGroup(row) ? groupThreadKey(token!, id) : threadKey(token!, id));
      return row && key ? secondLine(row, waitingIn(key)) : '';
    },
    openChat: () => open,
    /** From the list of chats; null where that doesn't hold the person. */
    talkTo(peer: Peer): DirectChat | null {
      const core = shell?.core;
      if (!core) return null;
      closeChat();
      const { session } = core.host;
      const { chats, requests } = chatList(session.token).get();
      const listed = [...chats, ...requests].find(({ user }) => user.user_id === peer.id);
      // Somebody who isn't listed gets a conversation without a thread, so null comes back only
      // when there is no shell.
      const convo = listed ?? {
        thread_id: null,
        user: { user_id: peer.id, username: peer.username, name: peer.name },
      };
      openThread(core, convo);
      const chat = directChat({ token: session.token, username: session.user.username }, convo);
      // Each call starts something and returns the function that ends it; `close` runs them in
      // this order.
      const ends = [chat.open(), refreshWithNews(core, chat), tellReads(core, chat), watch(chat)];
      open = { peer, chat, close: () => ends.forEach((end) => end()) };
      device.drawn();
      return chat;
    },
    openGroup: () => openGroup?.chat ?? null,
    talkIn(groupId: string): GroupChat | null {
      if (!shell) return null;
      closeChat();
      // A group chat is only opened and watched: news doesn't reload it, and no reads are reported
      // to the shell.
      const { token: mine, user } = shell.core.host.session;
      const chat = groupChat({ token: mine, username: user.username }, groupId);
      const ends = [chat.open(), watch(chat)];
      openGroup = { chat, close: () => ends.forEach((end) => end()) };
      device.drawn();
      return chat;
    },
    closeChat,
    // True means that the person was listed and clearing has begun, not that it has finished.
    clearChat(peer: Peer): boolean {
      const row = token && rowOf(token, peer);
      if (row) void clearChat(token!, row);
      return Boolean(row);
    },
    // Needs a running shell. The promise goes to the caller, who has to handle a refusal.
    block(peer: Peer, isOn: boolean): Promise<void> {
      const person = { user_id: peer.id, username: peer.username };
      return (isOn ? blockPerson : unblockPerson)(shell!.core.host.session.token, person);
    },
    async rename(username: string): Promise<void> {
      // Taken before the request, so that the new name goes to the account that asked, even if
      // another is in force when the answer comes. If the request fails, the name stays.
      const core = shell!.core;
      await new AuthClient(SERVER_URL).usernameChange(core.host.session.token, username);
      changeUser(core, { username });
      void refreshAccount(core);
    },
    posts: {
      moment: {
        // Does nothing without a token. The caption is part of `uri`, which tells one invented
        // picture from another.
        start(caption) {
          const asset = { uri: `picked ${caption}`, mimeType: 'image/png', width: 300, height: 400 };
          if (token) startVisualPost({ token, asset, kind: 'image', caption, tags: [], duration_s: 0 });
        },
        get: getVisualPosting,
        clear: clearVisualPost,
        retry: retryVisualPost,
        discard: discardVisualPost,
      },
      story: { ...storyPosting, start: (caption) => token && storyPosting.start(storyOf(token, caption)) },
      voice: voicePage,
    } satisfies Record<PostKind, Publishing> as Record<PostKind, Publishing>,
    /** Voices that wait on Home until their author wants them sent again: sends them, and answers whether there are any. */
    shareVoicesAgain(): boolean {
      // Voices of other accounts are left waiting.
      const mine = unsharedVoices.get().filter(({ owner }) => owner === accountInForce.get());
      for (const { answer } of mine) answer(true);
      return mine.length > 0;
    },
    /** The comments below a Moment, as long as its page is there. */
    comments(postId: string): CommentList | null {
      if (!token) return null;
      const key = `${token} ${postId}`;
      const list = comments.get(key) ?? createCommentList(token, postId, MOMENT_COMMENTS);
      comments.set(key, list);
      return list;
    },
    enter,
    async logIn(address: string, password: string): Promise<void> {
      // A reply without a token ends the call quietly, with no account entered.
      const reply = await new AuthClient(SERVER_URL).login(address, password);
      if ('token' in reply) await enter(reply);
    },
    isStarting: () => accountsState.get().booting,
    switchTo: (account: Session) => void switchAccount(account),
    logout: () => void logout(),
  };
}

/**
 * The text goes both into `uri` and into the only overlay, so either one identifies the story.
 */
function storyOf(token: string, text: string): Parameters<(typeof storyPosting)['start']>[0] {
  const words = {
    type: 'text' as const,
    text,
    color: '#ffffff',
    font: 'classic',
    align: 'left' as const,
    bg: null,
  };
  const story = { uri: `picked ${text}`, kind: 'image' as const, mimeType: 'image/png', background: null };
  const overlays = [{ ...words, x: 0.5, y: 0.5, scale: 1, rotate: 0 }];
  return { token, story: { ...story, refMediaId: null, media_fit: null, overlays } };
}

/** Shares one voice after another. The page stays until that has worked, or until its author gives up or changes accounts. */
function createVoicePage(getToken: () => string | undefined) {
  // The voice that the page shows now. `share` keeps its own reference, so a job can finish after
  // this is emptied or replaced.
  let job: (Posted & { voice: VoiceDraft; publication: Publication; isLeft: boolean }) | null = null;

  // Serves the first try and each retry, which reuses the job's voice and publication. Without a
  // token, a job or an account in force nothing happens.
  function share(): void {
    const token = getToken();
    const mine = job;
    const owner = accountInForce.get();
    if (!token || !mine || !owner) return;
    const { voice, publication } = mine;
    // Whether to try again is only asked once the page has been left. While it is open the answer
    // is false, and its author has `retry` instead.
    const asks = async (reason: string) =>
      mine.isLeft && !publication.isOver() && wantsAgain(owner, reason, publication);
    // Cleared first, so that a retry doesn't show the failure of the try before.
    mine.error = null;
    void publication.keepVoice(voice);
    shareVoice({ owner, token, publication, voice, asks }).then(
      () => {
        // The outcome is written to `mine`, as `job` may by now be another voice or null.
        publication.end();
        mine.done = true;
      },
      (error: Error) => {
        // Once the page is left nobody can see the error or tap `retry`, so the publication is
        // given up.
        if (mine.isLeft) giveUp(mine);
        else mine.error = error.message;
      },
    );
  }
  // A publication that is already over is left alone, and its job isn't marked as gone.
  const giveUp = (left: Posted & { publication: Publication }) => {
    if (left.publication.isOver()) return;
    left.publication.giveUp();
    left.isGone = true;
  };
  const clear = () => void (job = null);
  /** What is on its way goes on without the page. */
  const close = () => {
    // A job still on its way is only marked, and `share` deals with its outcome. One that shows an
    // error has no try running that could end it, so it is given up here.
    if (job) job.isLeft = true;
    if (job?.error) giveUp(job);
    clear();
  };
  return {
    start(caption: string) {
      // Leaves the voice before this one as if its page had closed, so its sending can go on.
      close();
      const voice = { uri: `picked ${caption}`, mimeType: 'audio/mp4', seconds: 9, caption, topic: '' };
      job = { voice, publication: newPublication(), done: false, error: null, isLeft: false };
      share();
    },
    get: () => job,
    retry: share,
    clear,
    close,
    // Unlike `clear`, this also gives up the publication.
    discard() {
      if (job) giveUp(job);
      clear();
    },
  };
}

/**
 * The session is saved and the media key is prepared before `enterNew` makes the account known. A
 * key that can't be prepared doesn't stop the login, but a failed save does.
 */
async function enter(reply: SessionReply): Promise<void> {
  await saveSession(reply);
  await readyMediaKeyFor(reply.token, reply.user.user_id).catch(() => false);
  enterNew(reply);
}

const watch = (chat: Pick<Conversation<unknown>, 'subscribe'>) => chat.subscribe(() => device.drawn());
/**
 * A failed text counts as still going out, while a failed voice doesn't and so can't keep
 * `isSending` true.
 */
const goesOn = ({ state, kind }: OwnMessage) =>
  state === 'sending' || state === 'left' || (state === 'failed' && !FILES.has(kind));

/**
 * Looks through chats and requests but not groups; undefined if the person is in neither.
 */
function rowOf(token: string, peer: Peer) {
  const { chats, requests } = chatList(token).get();
  return [...chats, ...requests].find(({ user }) => user.user_id === peer.id);
}

/** All that goes on in the background for the signed-in account. */
function work(core: ShellCore): () => void {
  // Read once, since a new token brings a new shell and with it a new call. The two followers
  // below read the token from the host each time instead.
  const { token, user } = core.host.session;
  refreshNotifCount(core);
  refreshMsgCount(core);
  // Not awaited, and not among the ends: it runs on even if the shell is ended meanwhile.
  void drainNativeInbox(token, user.user_id, social.dmDecryptIncoming);
  const ends = [
    begin(core),
    sendLeftovers({ token, username: user.username }),
    followMsgCount(core),
    followGivenUp(user.user_id, () => core.host.session.token),
    followLostPosts(user.user_id, () => core.host.session.token),
    onKey(core, 'threadRefreshKey', () => refreshMsgCount(core)),
    runLongPoll(core, (event) => dispatchPollEvent(core, event)),
  ];
  return () => ends.forEach((end) => end());
}

/**
 * Calls `act` when the named value differs from the one seen last. The value at the start counts
 * as seen: going from 4 to 5 calls it once, and a change elsewhere in `refresh` doesn't.
 */
function onKey({ refresh }: ShellCore, name: 'threadRefreshKey', act: () => void): () => void {
  let seen = refresh.get()[name];
  return refresh.subscribe(() => {
    const now = refresh.get()[name];
    if (now === seen) return;
    // Stored before `act`, so that a change made within it isn't taken for the same news again.
    seen = now;
    act();
  });
}

/**
 * Gathers news that comes close together: with news at 0 and at 400 ms the first timer is dropped,
 * and one refresh starts at 1000 ms.
 */
function refreshWithNews(core: ShellCore, chat: DirectChat): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = onKey(core, 'threadRefreshKey', () => {
    clearTimeout(timer);
    timer = setTimeout(() => void chat.refresh(REFRESH_AFTER_MS), REFRESH_AFTER_MS);
  });
  // Without clearing the timer, a chat closed shortly after news would still be refreshed.
  return () => {
    clearTimeout(timer);
    stop();
  };
}

/**
 * Reports a read when the last message from the other side changes; own messages don't count.
 * `newest` starts undefined, which differs even from the empty id of a chat without such messages,
 * so the first loaded state is always reported.
 */
function tellReads(core: ShellCore, chat: DirectChat): () => void {
  let newest: string | undefined;
  return chat.subscribe(() => {
    const { phase, rows } = chat.get();
    if (phase !== 'loaded') return;
    const now = rows.findLast(({ from }) => from === 'them')?.id ?? '';
    if (now !== newest) threadRead(core);
    newest = now;
  });
}
