import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { LikeUser, MessageLikes } from '#/contract/chat';
import { emojiOf, HEART, isOwn } from '#/lib/chat/likes';
import type { Person } from '#/lib/person';
import { Icon } from '../icons/Icon';
import { Avatar } from '../person/Avatar';
import { Sheet } from '../sheets/Sheet';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';
import { useOnSwitch } from '../useOnSwitch';

interface Props {
  /** Of the message; without any the sheet is closed. */
  likes: MessageLikes | null | undefined;
  onClose: () => void;
  onOpenProfile: (person: Person) => void;
  onRemoveMine: () => void;
}

/** Who reacted to a message, and how. */
export function LikersSheet({ likes, onClose, onOpenProfile, onRemoveMine }: Props) {
  const theme = useTheme();
  const open = (likes?.count ?? 0) > 0;
  // While it closes it shows whom it showed.
  const [shown, setShown] = useState(likes);
  if (open && likes !== shown) setShown(likes);
  const users = shown?.users ?? [];
  // The last reaction was taken back: the next one doesn't open the sheet again.
  useOnSwitch(open, () => void (open || onClose()));

  function press(user: LikeUser) {
    onClose();
    if (isOwn(user)) onRemoveMine();
    else onOpenProfile(user);
  }
  return (
    <Sheet open={open} onClose={onClose} title={users.length > 1 ? `${users.length} reactions` : 'Reacted'}>
      {users.map((user) => {
        const own = isOwn(user);
        const name = user.name || user.username;
        const emoji = emojiOf(user);
        return (
          <Touchable key={user.user_id} onPress={() => press(user)} style={styles.row}>
            <Avatar name={name} size={36} avatarKind={user.avatar_kind} avatarRef={user.avatar_ref} />
            <View style={styles.texts}>
              <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
                {own ? 'You' : name}
              </Text>
              <Text numberOfLines={1} style={[styles.second, { color: theme.text2 }]}>
                {own ? 'Tap to remove' : `@${user.username}`}
              </Text>
            </View>
            {emoji === HEART ? (
              <Icon name="heart-solid" size={16} color={theme.primary} />
            ) : (
              <Text style={styles.emoji}>{emoji}</Text>
            )}
          </Touchable>
        );
      })}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8, paddingHorizontal: 12 },
  texts: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  name: { fontSize: 14.5, fontWeight: '600' },
  second: { fontSize: 12.5 },
  emoji: { fontSize: 22 },
});
