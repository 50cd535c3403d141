import { chatList, unreadChats } from '#/lib/chat/list/chatList';
import { setMyFace } from '#/lib/myFace';
import { social } from '#/social';
import { patch, readFor, type ShellCore } from './core';

export function refreshNotifCount(core: ShellCore): void {
  void readFor(core, social.notificationsUnreadCount, ({ count = 0 }) =>
    patch(core.counts, { notifCount: count }),
  );
}

/** Something happened in a chat: the one list that the badge and the messages page share loads again. */
export function refreshMsgCount(core: ShellCore): void {
  const { token } = core.host.session;
  if (token) void chatList(token).loadSoon();
}

/** Shows how many chats wait to be read, until the answer is called. */
export function followMsgCount(core: ShellCore): () => void {
  const { token } = core.host.session;
  if (!token) return () => undefined;
  const list = chatList(token);
  const show = () => patch(core.counts, { msgCount: unreadChats(list.get()) });
  show();
  return list.subscribe(show);
}

export function refreshOwnLook(core: ShellCore): void {
  void readFor(
    core,
    (token) => social.profile(token),
    (profile) => {
      if (profile.unavailable) return;
      const { avatar_kind, avatar_ref, ring } = profile;
      setMyFace({ avatarKind: avatar_kind ?? null, avatarRef: avatar_ref ?? null, ring: ring ?? null });
    },
  );
}
