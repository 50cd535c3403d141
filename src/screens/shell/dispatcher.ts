import type { DmMessageEvent, PollEvent } from '#/contract/events';
import type { UserSummary } from '#/contract/user';
import { callEvents } from '#/lib/calls/pollEvents';
import { chatEvents } from '#/lib/chat/pollEvents';
import { looksSince } from '#/lib/newLooks';
import type { PollHandlers } from '#/lib/pollHandlers';
import { postEvents } from '#/lib/posts/pollEvents';
import { profileEvents } from '#/lib/profiles/pollEvents';
import { setRestriction, setSuspended } from '#/lib/restriction';
import { storyEvents } from '#/lib/stories/pollEvents';
import { notifyLabel } from '#/shared/notifyLabels';
import { takeNewLook } from './badges';
import { dmLabel, showBanner } from './banners';
import { bump, type ShellCore } from './core';
import { openToldChat, routeNotification } from './notificationRouter';
import { ringing } from './ringing';

/** The handlers of the areas, which learn only whose events these are. */
const AREAS: PollHandlers[] = [postEvents, profileEvents, callEvents, chatEvents, storyEvents];

/** Events that concern the shell itself. */
const OWN: PollHandlers<ShellCore>[] = [
  ringing,
  {
    restricted: ({ until, reason }) => setRestriction(until ? { until, reason } : null),
    suspended: ({ reason }) => setSuspended(reason),
    presence: ({ settings }, core) => settings && bump(core, 'messagesRefreshKey'),
    person: ({ user }, core) => takeNewLook(core, user),
    story_new: (_, core) => bump(core, 'storyRefreshKey'),
    story_removed: (_, core) => bump(core, 'storyRefreshKey'),
  },
];

/**
 * Hands one event of the long poll to whoever it concerns. Nothing that it starts is waited for. `asked`: as in
 * `EventAccount`.
 */
export async function dispatchPollEvent(core: ShellCore, event: PollEvent, asked?: number): Promise<void> {
  if (event.type === 'person' && asked !== undefined && isOutdated(event.user, asked)) return;
  const { token, user } = core.host.session;
  announce(core, event);
  for (const area of AREAS) hand(area, event, { token, userId: user.user_id, asked });
  for (const own of OWN) hand(own, event, core);
}

/** Whether the server has told since of another name or picture of theirs, which may be the user's own. */
const isOutdated = ({ user_id }: UserSummary, asked: number) =>
  looksSince(asked).some((person) => person.user_id === user_id);

function hand<Context>(handlers: PollHandlers<Context>, event: PollEvent, context: Context): void {
  if (!Object.hasOwn(handlers, event.type)) return;
  const handle = handlers[event.type] as (event: PollEvent, context: Context) => void;
  try {
    handle(event, context);
  } catch (error) {
    console.warn('an event was dropped', error);
  }
}

function announce(core: ShellCore, event: PollEvent): void {
  if (event.type === 'dm' && event.message) {
    const { sender, thread_id, muted, kind, from } = event;
    const body = dmLabel(kind);
    const isOpen = core.state.get().convo?.user.user_id === from;
    if (!sender || !body || muted || isOpen || !from || from === core.host.session.user.user_id) return;
    const onPress = () => openToldChat(core, { thread_id, user: { ...sender, user_id: from } });
    showBanner({ ...faceOf(sender), body, chatWith: from, onPress });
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
