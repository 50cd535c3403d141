import type { UserSummary } from '#/contract/user';
import { chatList, unreadChats } from '#/lib/chat/list/chatList';
import { hasMyFace, setMyFace, type MyFace } from '#/lib/myFace';
import { loadSurely } from '#/lib/serverBack';
import { getSnap, putSnap, snapsLoaded } from '#/lib/snaps';
import { social } from '#/social';
import { bump, change, changeUser, patch, readFor, type ShellCore } from './core';

export function refreshNotifCount(core: ShellCore): void {
  void readFor(core, social.notificationsUnreadCount, ({ count = 0 }) =>
    patch(core.counts, { notifCount: count }),
  );
}

/** What was waiting may have been taken back since: a like that is no more, or an account that was deleted. */
export function checkNotifCount(core: ShellCore): void {
  if (core.counts.get().notifCount === 0) return;
  void readFor(core, social.notificationsUnreadCount, ({ count = 0 }) => {
    // Read in the meantime stays read.
    if (count < core.counts.get().notifCount) patch(core.counts, { notifCount: count });
  });
}

/** Something happened in a chat: the one list that the badge and the messages page share loads again. */
export function refreshMsgCount(core: ShellCore): void {
  const { token } = core.host.session;
  if (token) void chatList(token).loadSoon();
}

/** Shows how many chats wait to be read, until the returned function is called. */
export function followMsgCount(core: ShellCore): () => void {
  const { token } = core.host.session;
  if (!token) return () => undefined;
  const list = chatList(token);
  const show = () => patch(core.counts, { msgCount: unreadChats(list.get()) });
  show();
  return list.subscribe(show);
}

/** The face of the last start stands in the tab bar until the server has answered. */
export async function showKnownLook(core: ShellCore): Promise<void> {
  const { token } = core.host.session;
  await snapsLoaded();
  const known = getSnap<MyFace>(token, 'face', 0);
  if (known && core.alive && core.host.session.token === token && !hasMyFace()) setMyFace(known);
}

/** Loads the user's own picture and ring. The returned function gives that up. */
export function refreshOwnLook(core: ShellCore): () => void {
  const { token } = core.host.session;
  if (!token) return () => undefined;
  return loadSurely(async () => {
    const profile = await social.profile(token);
    if (profile.unavailable || !core.alive || core.host.session.token !== token) return;
    const { avatar_kind, avatar_ref, ring } = profile;
    const face = { avatarKind: avatar_kind ?? null, avatarRef: avatar_ref ?? null, ring: ring ?? null };
    setMyFace(face);
    putSnap(token, 'face', face);
  });
}

/** The user's look was changed, here or on another phone of the account. */
export function takeNewLook(core: ShellCore, person: UserSummary): void {
  const { user } = core.host.session;
  if (person.user_id !== user.user_id) return;
  const { username, name, ring, avatar_kind: avatarKind, avatar_ref: avatarRef } = person;
  setMyFace({ avatarKind, avatarRef, ring });
  change(core, { ringOverride: ring });
  if (username !== user.username || name !== user.name) changeUser(core, { username, name });
  bump(core, 'profileRefreshKey');
}
