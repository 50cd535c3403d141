import { onNewLook } from '#/lib/newLooks';
import { withNews } from '#/lib/withNews';
import { renewAccount } from '#/sessionStore';
import { accountsState, change } from './state';

/** Keeps the phone's other accounts on the list as they look by now. The one in use has the shell for that. */
export function followLooks(): () => void {
  return onNewLook(({ user_id, username, name, avatar_kind, avatar_ref }) => {
    const { accounts, session } = accountsState.get();
    const held = accounts?.find(({ user }) => user.user_id === user_id)?.user;
    const look = { username, name, avatar_kind, avatar_ref };
    if (!held || user_id === session?.user.user_id || withNews(held, look) === held) return;
    void renewAccount(user_id, look).then((renewed) => {
      // A full store refuses, and answers an empty list.
      if (renewed.length > 0) change({ accounts: renewed });
    });
  });
}
