import type { DmMessageEvent, PollEvent } from '#/contract/events';
import { resolveChatMedia } from '#/crypto/chatMedia';
import { Alert } from '#/lib/appAlert';
import { dmLabel, showBanner } from '#/lib/banners';
import { emitCallEvent } from '#/lib/calls/callBus';
import { answerMessages } from '#/lib/chat/autoReply';
import { chatList } from '#/lib/chat/list/chatList';
import { emitIncomingDm } from '#/lib/incomingBus';
import {
  emitPeerRead,
  notifyGroupTyping,
  notifyPresence,
  notifyTyping,
  notifyTypingStop,
} from '#/lib/chat/liveSignals';
import { notifyLabel } from '#/lib/notifyLabels';
import { notifyPostDeleted, notifyPostStats } from '#/lib/posts/postEvents';
import { setRestriction, setSuspended } from '#/lib/restriction';
import { emitHighlightsEvent, emitNewStoryEvent, emitStoryActivityEvent } from '#/lib/stories/storyBuses';
import { cacheIncomingDm } from '#/lib/chat/threadCache';
import { social } from '#/social';
import { refuseAsBusy, updateDirectCall, updateGroupCall } from './calls';
import { bump, change, type ShellCore } from './core';
import { openToldChat, routeNotification } from './notificationRouter';
import { warmChatNow } from './warm';

type EventOf<T extends PollEvent['type']> = Extract<PollEvent, { type: T }>;
type Handlers = { [T in PollEvent['type']]?: (core: ShellCore, event: EventOf<T>) => void };

/** Hands one event of the long poll to whoever it concerns. Nothing that it starts is waited for. */
export async function dispatchPollEvent(core: ShellCore, event: PollEvent): Promise<void> {
  if (event.type === 'dm') takeDm(core, event);
  if (event.type === 'group' && event.group_id) {
    void warmChatNow(core.host.session.token, 'group', event.group_id);
  }
  announce(core, event);
  if (!Object.hasOwn(HANDLERS, event.type)) return;
  const handle = HANDLERS[event.type] as (core: ShellCore, event: PollEvent) => void;
  handle(core, event);
}

const HANDLERS: Handlers = {
  post_removed: (_, { id }) => notifyPostDeleted(id),
  post_stats: (_, { items }) => notifyPostStats(items),
  restricted: (_, { until, reason }) => setRestriction(until ? { until, reason } : null),
  suspended: (_, { reason }) => setSuspended(reason),

  call_invite(core, { room, from, video }) {
    const { directCall } = core.state.get();
    if (directCall?.room === room) return;
    if (directCall) refuseAsBusy(core, room);
    else {
      const call = { room, peer: from ?? {}, video: Boolean(video) };
      change(core, { directCall: { ...call, role: 'callee', phase: 'incoming' } });
    }
  },
  call_accept: (core, { room }) => updateDirectCall(core, room, { phase: 'connected' }),
  call_end: (core, { room }) => updateDirectCall(core, room, null),
  signal: (_, event) => emitCallEvent(event),

  group_call_invite(core, { group_id, name, video, from }) {
    const { directCall, groupCall } = core.state.get();
    if (directCall || groupCall) return;
    const call = { group_id, name, video: Boolean(video), from };
    change(core, { groupCall: { ...call, phase: 'incoming', peers: [] } });
  },
  group_call_end: (core, { group_id }) => updateGroupCall(core, group_id, null),
  group_call_kicked(core, { group_id }) {
    updateGroupCall(core, group_id, null);
    Alert.alert('Removed from the call', 'The group admin removed you from this call.');
  },
  group_signal: (_, event) => emitCallEvent(event),
  group_call_join: (_, event) => emitCallEvent(event),
  group_call_leave: (_, event) => emitCallEvent(event),
  group_call_mute: (_, event) => emitCallEvent(event),
  group_call_muted: (_, event) => emitCallEvent(event),

  typing: (_, { from }) => notifyTyping(from),
  typing_stop: (_, { from }) => notifyTypingStop(from),
  group_typing: (_, { group_id, from, name }) => notifyGroupTyping({ group_id, from, name, stop: false }),
  group_typing_stop: (_, { group_id, from, name }) => notifyGroupTyping({ group_id, from, name, stop: true }),
  presence(core, event) {
    notifyPresence(event);
    if (event.settings) bump(core, 'messagesRefreshKey');
  },

  highlights: (_, { owner_id }) => emitHighlightsEvent(owner_id),
  story_activity: () => emitStoryActivityEvent(),
  story_new: newStory,
  story_removed: newStory,
};

function newStory(core: ShellCore): void {
  emitNewStoryEvent();
  bump(core, 'storyRefreshKey');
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
