import { NotBuiltPage } from '#/components/NotBuilt';
import type { SavedAccount, Session } from '#/sessionStore';
import type { Convo, Person } from '../shell/types';

interface Props {
  open: boolean;
  /** Something lies over the page: it stops reloading itself. */
  paused: boolean;
  token: string;
  session: Session;
  accounts: SavedAccount[];
  refreshKey: number;
  /** Each change shows the chats instead of the requests. */
  switchToChatsKey: number;
  onClose: () => void;
  onOpenThread: (convo: Convo) => void;
  onGroupCall: (group: { group_id: string; name: string }, video: boolean) => void;
  onOpenUser: (username: string, user?: Person) => void;
  onSwitchAccount: (account: SavedAccount) => void;
  onAddAccount: () => void;
}

export function MessagesScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Messages" open={open} onClose={onClose} />;
}
