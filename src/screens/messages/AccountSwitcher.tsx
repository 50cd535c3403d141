import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Avatar } from '#/components/person/Avatar';
import { Sheet } from '#/components/sheets/Sheet';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { CHOSEN_BY_PRESS } from '#/platform/keys';
import type { SavedAccount, Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  accounts: readonly SavedAccount[];
  current: Session;
  onSwitch: (account: SavedAccount) => void;
  onAdd: () => void;
}

export function AccountSwitcher({ open, onClose, accounts, current, onSwitch, onAdd }: Props) {
  const theme = useTheme();
  const isCurrent = ({ user }: SavedAccount) => user.user_id === current.user.user_id;
  return (
    <Sheet open={open} onClose={onClose} title="Switch account">
      <View accessibilityRole="radiogroup" accessibilityLabel="Accounts">
        {[current, ...accounts.filter((account) => !isCurrent(account))].map((account) => {
          const { user_id, username, name, avatar_kind, avatar_ref } = account.user;
          const chosen = account === current;
          return (
            <Touchable
              key={user_id}
              accessibilityRole="radio"
              aria-checked={chosen}
              {...CHOSEN_BY_PRESS}
              onPress={() => {
                onClose();
                if (!chosen) onSwitch(account);
              }}
              style={[styles.row, chosen && { backgroundColor: theme.group }]}
            >
              <Avatar name={name} size={40} avatarKind={avatar_kind} avatarRef={avatar_ref} />
              <View style={styles.texts}>
                <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
                  {name || username}
                </Text>
                <Text numberOfLines={1} style={[styles.handle, { color: theme.text2 }]}>
                  @{username}
                </Text>
              </View>
              {chosen && (
                <View style={[styles.badge, { backgroundColor: theme.primary }]}>
                  <Icon name="check" size={14} color="#fff" strokeWidth={2.6} />
                </View>
              )}
            </Touchable>
          );
        })}
      </View>
      <Touchable
        onPress={() => {
          onClose();
          onAdd();
        }}
        style={styles.row}
      >
        <View style={styles.plus}>
          <Icon name="plus" size={22} color={theme.primary} strokeWidth={2.2} />
        </View>
        <Text style={[styles.name, { color: theme.primary }]}>Log into another account</Text>
      </Touchable>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 9,
    paddingHorizontal: 12,
    borderRadius: 16,
    marginBottom: 4,
  },
  // A name in another script begins where all others do.
  texts: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  name: { fontSize: 15, fontWeight: '700' },
  handle: { fontSize: 13, marginTop: 1 },
  badge: { width: 22, height: 22, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  plus: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
});
