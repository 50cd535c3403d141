import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { UserSummary } from '#/contract/user';
import { BRAND_LINE } from '#/lib/brand';
import type { Person } from '#/lib/person';

interface Props {
  user: UserSummary;
  onOpenUser: (person: Person) => void;
  onRespond: (person: UserSummary, accept: boolean) => void;
}

/** Somebody who wants to follow a private account. */
export function RequestRow({ user, onOpenUser, onRespond }: Props) {
  const theme = useTheme();
  const { username } = user;
  return (
    <View style={styles.row}>
      <Touchable
        label={`${username} wants to follow you`}
        onPress={() => onOpenUser(user)}
        style={styles.person}
      >
        <Avatar
          size={46}
          name={user.name}
          avatarKind={user.avatar_kind}
          avatarRef={user.avatar_ref}
          ring={user.ring}
        />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
            {username}
          </Text>
          <Text numberOfLines={1} style={[styles.wish, { color: theme.text2 }]}>
            wants to follow you
          </Text>
        </View>
      </Touchable>
      <Touchable label={`Confirm ${username}`} reach={5} onPress={() => onRespond(user, true)}>
        <LinearGradient colors={BRAND_LINE} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={styles.button}>
          <Text style={styles.confirm}>Confirm</Text>
        </LinearGradient>
      </Touchable>
      <Touchable
        label={`Delete the request of ${username}`}
        reach={5}
        onPress={() => onRespond(user, false)}
        style={[styles.button, { backgroundColor: theme.fill }]}
      >
        <Text style={[styles.delete, { color: theme.text }]}>Delete</Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
  person: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  name: { fontSize: 14, fontWeight: '700' },
  wish: { fontSize: 13, marginTop: 1 },
  button: { height: 34, borderRadius: 10, paddingHorizontal: 14, justifyContent: 'center' },
  confirm: { color: '#ffffff', fontSize: 13.5, fontWeight: '700' },
  delete: { fontSize: 13.5, fontWeight: '600' },
});
