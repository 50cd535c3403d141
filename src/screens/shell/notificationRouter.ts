import type { NotificationTarget } from '#/contract/notifications';
import type { Convo } from '#/lib/chat/convo';
import { findPeer } from '#/lib/chat/findPeer';
import { emitIncomingDm } from '#/lib/chat/incomingBus';
import { drainNativeInbox } from '#/lib/chat/nativeInbox';
import { emitOpenGroup } from '#/lib/chat/openGroup';
import { cacheIncomingDm, groupThreadKey, threadKey } from '#/lib/chat/threadCache';
import { warmChatNow } from '#/lib/chat/warmChat';
import { errorText } from '#/lib/errorText';
import { leadElsewhere } from '#/lib/overlayCount';
import { pause } from '#/lib/pause';
import type { Person } from '#/lib/person';
import { shellSlots, type NotificationInput } from '#/lib/shellSlots';
import { showToast } from '#/lib/toastBus';
import { hideKeyboard } from '#/platform/keyboard';
import { social } from '#/social';
import { hasCall } from './calls';
import { change, type ShellCore } from './core';
import { closeNav, openNotifications } from './navigate';
import { closeUser, openChat, openUser } from './people';
import { startHere } from './stories';

/** Told twice: the messages page may still be mounting the first time. */
const OPEN_GROUP_MS = [350, 1000];
const TELL_CHAT_MS = [200, 700, 1500];
const CHAT_LATEST_MS = 600;
const PENDING_TAP_MS = 700;
const CHAT_KINDS = new Set<string | undefined>(['dm', 'note_reply']);
const PANEL_KINDS = new Set<string | undefined>(['support_reply', 'removed']);

/** Counts the taps: what an earlier one still waits for must not open over what a later one has opened. */
let taps = 0;

/** Takes tapped notifications until the returned function is called, first the one that waited for this shell. */
export function takeTaps(core: ShellCore): () => void {
  const handle = (tap: NotificationInput) => routeNotification(core, tap);
  shellSlots.notificationHandler = handle;
  let waiting = shellSlots.pendingNotification;
  if (waiting?.to && waiting.to !== core.host.session.user.user_id) waiting = null;
  if (waiting) shellSlots.pendingNotification = null;
  const timer = setTimeout(() => {
    if (waiting) handle(waiting);
    waiting = null;
  }, PENDING_TAP_MS);
  return () => {
    clearTimeout(timer);
    // If the shell is built anew this soon, as for a new media key, the next one opens the notification.
    shellSlots.pendingNotification ??= waiting;
    if (shellSlots.notificationHandler === handle) shellSlots.notificationHandler = null;
  };
}

/** Shows what a tapped notification is about. */
export function routeNotification(core: ShellCore, input: NotificationInput | null | undefined): void {
  if (!input) return;
  taps += 1;
  const { actor, group_id, post_id } = input;
  const username = (typeof actor === 'string' ? actor : actor?.username) || input.username || '';
  const person = { username, user_id: (typeof actor === 'object' && actor?.user_id) || input.from };
  const kind = input.kind ?? input.type;
  const target = input.target ?? (CHAT_KINDS.has(kind) ? 'chat' : undefined);

  if (kind === 'group' && group_id) openGroup(core, group_id, input.name ?? '');
  else if (target === 'chat' && username) void openConversation(core, person, input);
  else if ((target === 'voice' || target === 'moment') && post_id) launch(core, input, target, username);
  else if (target === 'story' && core.host.session.token) void openOwnStories(core, person);
  else if (!username || PANEL_KINDS.has(kind)) {
    clearWay(core);
    openNotifications(core);
  } else openPerson(core, person);
}

/** Opens the conversation that a tapped banner or notification is about. */
export function openToldChat(core: ShellCore, convo: Convo): void {
  taps += 1;
  const { profileUser, convo: before } = core.state.get();
  const comesOverProfile = profileUser !== null && before?.user.user_id !== convo.user.user_id;
  clearWay(core, threadKey(core.host.session.token, convo.user.user_id));
  openChat(core, convo, comesOverProfile);
}

function openGroup(core: ShellCore, group_id: string, name: string): void {
  void warmChatNow(core.host.session.token, 'group', group_id);
  clearWay(core, groupThreadKey(core.host.session.token, group_id));
  change(core, { nav: 'messages' });
  const tap = taps;
  const isWanted = () => core.alive && tap === taps && core.state.get().nav === 'messages';
  const request = { group_id, name, avatar_ref: null };
  for (const ms of OPEN_GROUP_MS) setTimeout(() => isWanted() && emitOpenGroup(request), ms);
}

async function openConversation(core: ShellCore, person: Person, input: NotificationInput): Promise<void> {
  const { token, user } = core.host.session;
  const tap = taps;
  const { message, from, thread_id = null } = input;
  const sender = { username: person.username };
  const found = findPeer(token, person);
  found.then(
    (peer) => warmChatNow(token, 'dm', peer),
    () => undefined,
  );
  const cache = () =>
    message && from ? cacheIncomingDm(token, { message, from }, social.dmDecryptIncoming) : undefined;
  if (message && from) {
    void cache();
    const event = { type: 'dm' as const, thread_id, from, kind: message.kind, sender, message };
    for (const ms of TELL_CHAT_MS) setTimeout(() => core.alive && emitIncomingDm(event), ms);
  }

  const drained = drainNativeInbox(token, user.user_id, social.dmDecryptIncoming).then(cache);
  await Promise.race([drained, pause(CHAT_LATEST_MS)]);
  const isWanted = () => core.alive && tap === taps;
  try {
    const user = await found;
    if (isWanted()) openToldChat(core, { thread_id, user });
  } catch (error) {
    if (isWanted()) showToast(errorText(error));
  }
}

function launch(
  core: ShellCore,
  input: NotificationInput,
  target: NotificationTarget,
  username: string,
): void {
  const { kind = input.type, post_id = '', comment_id } = input;
  const n = { kind, target, post_id, comment_id, actor: { username } };
  const before = core.state.get().launch?.k ?? 0;
  clearWay(core);
  afterCall(core, () =>
    change(core, { nav: 'notifications', launch: { n, k: Math.max(Date.now(), before + 1) } }),
  );
}

async function openOwnStories(core: ShellCore, person: Person): Promise<void> {
  const { token, user } = core.host.session;
  const tap = taps;
  const isStillHere = startHere(core);
  const group = await social.storyOfUser(token, user).then(
    (reply) => reply.group,
    () => null,
  );
  if (!core.alive || tap !== taps || !isStillHere()) return;
  if (group?.items.length) {
    const { items, author } = group;
    clearWay(core);
    afterCall(core, () => change(core, { storyViewer: { items, author, mine: true } }));
  } else if (person.username) {
    // The profile opens over the chat that is on show.
    closeLayers(core, () => true);
    openUser(core, person);
  }
}

/** Posts and stories open over everything, and a call that runs beneath them could neither be seen nor ended. */
function afterCall(core: ShellCore, open: () => void): void {
  if (!hasCall(core)) return open();
  const tap = taps;
  const stop = core.calls.subscribe(() => {
    if (hasCall(core)) return;
    stop();
    if (core.alive && tap === taps) open();
  });
}

function openPerson(core: ShellCore, person: Person): void {
  closePages(core);
  openUser(core, person);
}

/** Closes whatever would cover the page that a tap leads to. If that is a chat, `goal` is its key. */
function clearWay(core: ShellCore, goal?: string): void {
  closeUser(core);
  closePages(core, goal);
}

function closePages(core: ShellCore, goal?: string): void {
  closeLayers(core, (chat) => chat === goal);
  closeNav(core);
  change(core, {
    convo: null,
    // A story that is being made is kept, as the composers are: it goes beneath what opens now.
    shareOverPages: false,
  });
}

function closeLayers(core: ShellCore, staysOpen: (chat: string) => boolean): void {
  // Else the chat or page that is left would get what is typed next.
  hideKeyboard();
  leadElsewhere(staysOpen);
  // The call stays over whatever opens now.
  if (hasCall(core)) showToast("You'll see it after the call", 2500);
  change(core, { storyViewer: null, highlightStory: null });
}
