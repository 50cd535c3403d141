import { NotBuiltPage } from '#/components/page/NotBuilt';
import type { NotificationItem } from '#/contract/notifications';
import type { NotificationLaunch } from '#/lib/shellSlots';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  /** The reader's username. */
  me: string;
  /** How many notifications wait to be read; more of them are worth another load. */
  unread: number;
  onRead: () => void;
  onOpenUser: (username: string) => void;
  /** Opens this item at once, at each new value. */
  launch: NotificationLaunch | null;
  /** For rows that lead to a chat or story. */
  onOpenOther: (item: NotificationItem) => void;
}

export function NotificationsScreen({ open, onClose }: Props) {
  return <NotBuiltPage title="Notifications" open={open} onClose={onClose} />;
}
