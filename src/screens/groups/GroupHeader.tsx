import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { BackButton } from '#/components/page/BackButton';
import { GroupAvatar } from '#/components/person/GroupAvatar';
import { Touchable } from '#/components/Touchable';

interface Props {
  name: string;
  avatarRef: string | null;
  /** null before the group has loaded. */
  people: number | null;
  silenced: boolean;
  /** Of the name and icons, and of the second line. */
  color: string;
  faint: string;
  onBack: () => void;
  onInfo?: () => void;
  onCall: (video: boolean) => void;
  onMenu: () => void;
}

export function GroupHeader({ name, avatarRef, people, silenced, color, faint, ...on }: Props) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.row, { paddingTop: top + 6 }]}>
      <BackButton color={color} onPress={on.onBack} />
      <Touchable disabled={!on.onInfo} onPress={on.onInfo} style={styles.group}>
        <GroupAvatar avatarRef={avatarRef} size={38} />
        <View style={styles.texts}>
          <View style={styles.title}>
            <Text accessibilityRole="header" numberOfLines={1} style={[styles.name, { color }]}>
              {name}
            </Text>
            {silenced && <Icon name="bell-off" size={14} color={faint} />}
          </View>
          <Text numberOfLines={1} style={[styles.people, { color: faint }]}>
            {people === null ? 'Group' : `${people} people`}
          </Text>
        </View>
      </Touchable>
      <IconButton
        icon="phone"
        label="Voice call"
        iconSize={21}
        size={40}
        color={color}
        onPress={() => on.onCall(false)}
      />
      <IconButton
        icon="video"
        label="Video call"
        iconSize={22}
        size={40}
        color={color}
        onPress={() => on.onCall(true)}
      />
      <IconButton
        icon="dots-v"
        label="Group menu"
        iconSize={21}
        size={40}
        color={color}
        onPress={on.onMenu}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 4, paddingBottom: 6 },
  group: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  title: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: { flexShrink: 1, fontSize: 16.5, fontWeight: '700' },
  people: { fontSize: 12 },
});
