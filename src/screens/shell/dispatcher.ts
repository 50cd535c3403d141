import type { DmMessageEvent, PollEvent } from '#/contract/events';
import { resolveChatMedia } from '#/crypto/chatMedia';
import { dmLabel, showBanner } from '#/lib/banners';
import { callEvents } from '#/lib/calls/pollEvents';
import { answerMessages } from '#/lib/chat/autoReply';
import { chatList } from '#/lib/chat/list/chatList';
import { emitPeerRead, notifyTypingStop } from '#/lib/chat/liveSignals';
import { chatEvents } from '#/lib/chat/pollEvents';
import { cacheIncomingDm } from '#/lib/chat/threadCache';
import { emitIncomingDm } from '#/lib/incomingBus';
import { notifyLabel } from '#/lib/notifyLabels';
import type { EventOf, PollHandlers } from '#/lib/pollHandlers';
import { postEvents } from '#/lib/posts/pollEvents';
import { setRestriction, setSuspended } from '#/lib/restriction';
import { storyEvents } from '#/lib/stories/pollEvents';
import { social } from '#/social';
import { bump, type ShellCore } from './core';
import { openToldChat, routeNotification } from './notificationRouter';
import { ringing } from './ringing';
import { warmChatNow } from './warmChat';

/** What the areas do; each learns only whose events these are. */
const AREAS: PollHandlers[] = [postEvents, callEvents, chatEvents, storyEvents];

/** What becomes of the shell itself. */
const OWN: PollHandlers<ShellCore>[] = [
  ringing,
  {
    restricted: ({ until, reason }) => setRestriction(until ? { until, reason } : null),
    suspended: ({ reason }) => setSuspended(reason),
    presence: ({ settings }, core) => settings && bump(core, 'messagesRefreshKey'),
    story_new: (_, core) => bump(core, 'storyRefreshKey'),
    story_removed: (_, core) => bump(core, 'storyRefreshKey'),
  },
];

/** Hands one event of the long poll to whoever it concerns. Nothing that it starts is waited for. */
export async function dispatchPollEvent(core: ShellCore, event: PollEvent): Promise<void> {
  const { token, user } = core.host.session;
  if (event.type === 'dm') takeDm(core, event);
  if (event.type === 'group' && event.group_id) void warmChatNow(token, 'group', event.group_id);
  announce(core, event);
  for (const area of AREAS) hand(area, event, { token, userId: user.user_id });
  for (const own of OWN) hand(own, event, core);
}

function hand<Context>(handlers: PollHandlers<Context>, event: PollEvent, context: Context): void {
  if (!Object.hasOwn(handlers, event.type)) return;
  const handle = handlers[event.type] as (event: PollEvent, context: Context) => void;
  try {
    handle(event, context);
  } catch (error) {
    console.warn('an event was dropped', error);
  }
}

function takeDm(core: ShellCore, event: EventOf<'dm'>): void {
  const { token, user } = core.host.session;
  // Read in another app of this account.
  if (event.read_at && event.from === user.user_id) chatList(token).markRead(event.thread_id);
  if (!event.from || event.from === user.user_id) return;
  notifyTypingStop(event.from, true);
  if (event.message) {
    takeMessage(token, event);
    void answerMessages(token, user.user_id, event.ts);
  } else if (event.sender?.username) void warmChatNow(token, 'dm', event.sender.username);
  if (event.read_at) emitPeerRead(event.thread_id, event.from, event.read_at);
}

function takeMessage(token: string, event: DmMessageEvent): void {
  const { message, from, kind } = event;
  emitIncomingDm(event);
  void cacheIncomingDm(token, event, social.dmDecryptIncoming);
  if (kind !== 'image' && kind !== 'voice') return;
  // Ready before the chat is opened. Videos are too large for that.
  void social
    .dmDecryptIncoming(message, from)
    .then((readable) => readable && resolveChatMedia(readable))
    .catch(() => undefined);
}

function announce(core: ShellCore, event: PollEvent): void {
  if (event.type === 'dm' && event.message) {
    const { sender, thread_id, muted, kind, from } = event;
    const body = dmLabel(kind);
    const isOpen = core.state.get().convo?.user.username === sender?.username;
    if (!sender || !body || muted || isOpen || !from || from === core.host.session.user.user_id) return;
    const onPress = () => openToldChat(core, { thread_id, user: sender });
    showBanner({ ...faceOf(sender), body, chatWith: sender.username, onPress });
  }
  if (event.type === 'notify' && event.actor) {
    const body = notifyLabel(event.kind);
    const { kind, target, post_id, comment_id, actor } = event;
    const onPress = () => routeNotification(core, { kind, target, post_id, comment_id, actor });
    if (body) showBanner({ ...faceOf(actor), body, onPress });
  }
}

function faceOf({ name, username, avatar_kind, avatar_ref }: DmMessageEvent['sender']) {
  return { name: name || username, avatarKind: avatar_kind, avatarRef: avatar_ref };
}
