import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { NotBuilt } from '#/components/page/NotBuilt';
import { useTheme } from '#/components/theme';
import { TAB_H } from '#/lib/brand';
import type { SavedAccount, Session } from '#/sessionStore';
import type { Convo } from '#/lib/chat/convo';
import type { Person } from '#/lib/person';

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

/** Leaves the tab bar free. */
export function MessagesScreen({ open }: Props) {
  const { bg } = useTheme();
  const { bottom } = useSafeAreaInsets();
  if (!open) return null;
  return (
    <View style={[StyleSheet.absoluteFill, { bottom: TAB_H + bottom, backgroundColor: bg }]}>
      <NotBuilt title="Messages" />
    </View>
  );
}
