import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { GroupMember } from '#/contract/chat';
import { serverTime } from '#/lib/serverTime';
import { untilLabel } from './untilLabel';

interface Props {
  member: GroupMember;
  isMe: boolean;
  /** Absent where the row leads nowhere. */
  onPress?: () => void;
  /** Absent for those who can do nothing about the member. */
  onMenu?: () => void;
}

export function isMuted({ muted_until }: GroupMember): boolean {
  return muted_until * 1000 > serverTime();
}

export function MemberRow({ member, isMe, onPress, onMenu }: Props) {
  const theme = useTheme();
  const { username, avatar_kind, avatar_ref, ring, is_admin, muted_until } = member;
  const name = member.name || username;
  const muted = isMuted(member);
  return (
    <View style={[styles.line, !onMenu && styles.alone]}>
      <Touchable disabled={!onPress} onPress={onPress} style={styles.person}>
        <Avatar name={name} size={44} avatarKind={avatar_kind} avatarRef={avatar_ref} ring={ring} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
            {isMe ? 'You' : name}
          </Text>
          <Text numberOfLines={1} style={[styles.second, { color: muted ? theme.notify : theme.text3 }]}>
            {muted ? `Muted · ${untilLabel(muted_until)} left` : `@${username}`}
          </Text>
        </View>
        {is_admin && (
          <Text style={[styles.tag, { color: theme.text2, borderColor: theme.hairline }]}>Admin</Text>
        )}
      </Touchable>
      {onMenu && (
        <IconButton
          icon="dots-v"
          label={`More about ${name}`}
          iconSize={20}
          color={theme.text2}
          onPress={onMenu}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', paddingLeft: 16, paddingRight: 8 },
  alone: { paddingRight: 16 },
  person: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
  // A name in another script begins where all others do.
  texts: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  name: { fontSize: 14.5, fontWeight: '600' },
  second: { fontSize: 13, marginTop: 1 },
  tag: {
    fontSize: 11,
    fontWeight: '700',
    borderWidth: 1,
    borderRadius: 10,
    paddingHorizontal: 8,
    paddingVertical: 2,
    overflow: 'hidden',
  },
});
