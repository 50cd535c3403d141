import { setMyFace } from '#/lib/myFace';
import { social } from '#/social';
import { change, readFor, type ShellCore } from './core';

export function refreshNotifCount(core: ShellCore): void {
  void readFor(core, social.notificationsUnreadCount, ({ count = 0 }) => change(core, { notifCount: count }));
}

/** Counts the chats that wait to be read, without the muted ones. */
export function refreshMsgCount(core: ShellCore): void {
  const read = async (token: string) => {
    const [dms, groups] = await Promise.all([
      social.dmList(token).catch(() => null),
      social.groupList(token).catch(() => null),
    ]);
    if (!dms && !groups) return undefined;
    const rows = [...(dms?.chats ?? []), ...(dms?.requests ?? []), ...(groups?.groups ?? [])];
    return rows.filter((row) => row.unread > 0 && !row.muted_msgs).length;
  };
  void readFor(core, read, (msgCount) => msgCount !== undefined && change(core, { msgCount }));
}

export function refreshOwnLook(core: ShellCore): void {
  void readFor(
    core,
    (token) => social.profile(token),
    (profile) => {
      if (profile.unavailable) return;
      const { avatar_kind, avatar_ref, ring } = profile;
      change(core, { myAvatar: { avatar_kind, avatar_ref } });
      setMyFace({ avatarKind: avatar_kind ?? null, avatarRef: avatar_ref ?? null, ring: ring ?? null });
    },
  );
}
