import type { UserSummary } from '#/contract/user';
import { askedNow } from '#/lib/asked';
import { chatList } from '#/lib/chat/list/chatList';
import { hasMyFace, setMyFace, type MyFace } from '#/lib/myFace';
import { looksSince } from '#/lib/newLooks';
import { loadSurely } from '#/lib/serverBack';
import { getSnap, putSnap, snapsLoaded } from '#/lib/snaps';
import { social } from '#/social';
import { bump, change, changeUser, patch, type ShellCore } from './core';

export function refreshNotifCount(core: ShellCore): void {
  if (core.host.session.token) void core.notices.load();
}

/** What was waiting may have been taken back since: a like that is no more, or an account that was deleted. */
export function checkNotifCount(core: ShellCore): void {
  if (core.counts.get().notifCount > 0) refreshNotifCount(core);
}

export function notificationsRead(core: ShellCore): void {
  patch(core.counts, { notifCount: 0 });
  core.notices.changed();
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
  const show = () => patch(core.counts, { msgCount: list.get().unread });
  show();
  return list.subscribe(show);
}

/** The face of the last start stands in the tab bar until the server has answered. */
export async function showKnownLook(core: ShellCore): Promise<void> {
  const { token } = core.host.session;
  await snapsLoaded();
  const known = getSnap<MyFace>(token, 'face', 0);
  if (known && core.alive && !hasMyFace()) setMyFace(known);
}

/** Loads the user's own picture and ring. The returned function gives that up. */
export function refreshOwnLook(core: ShellCore): () => void {
  const { token } = core.host.session;
  if (!token) return () => undefined;
  let asked = 0;
  return loadSurely(
    () => {
      asked = askedNow();
      return social.profile(token);
    },
    (profile) => {
      if (profile.unavailable || !core.alive) return;
      const newer = looksSince(asked).find(({ user_id }) => user_id === profile.user_id);
      keepFace(token, newer ?? profile);
    },
  );
}

function keepFace(token: string, look: Pick<UserSummary, 'avatar_kind' | 'avatar_ref' | 'ring'>): void {
  const { avatar_kind, avatar_ref, ring } = look;
  const face = { avatarKind: avatar_kind ?? null, avatarRef: avatar_ref ?? null, ring: ring ?? null };
  setMyFace(face);
  putSnap(token, 'face', face);
}

/** The user's look was changed, here or on another phone of the account. */
export function takeNewLook(core: ShellCore, person: UserSummary): void {
  const { token, user } = core.host.session;
  if (person.user_id !== user.user_id) return;
  const { username, name, ring } = person;
  keepFace(token, person);
  change(core, { ringOverride: ring });
  if (username !== user.username || name !== user.name) changeUser(core, { username, name });
  bump(core, 'profileRefreshKey');
}
