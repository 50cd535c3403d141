import { StyleSheet, Text, View } from 'react-native';
import { sendsAway } from '#/components/aim';
import { Avatar, type PersonLook } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { UserSummary } from '#/contract/user';

interface Props {
  person: UserSummary;
  /** A request for this person is under way. */
  pending: boolean;
  actionLabel: string;
  onAction: () => void;
  /** Without one the silhouette shows. */
  face?: PersonLook;
}

export function PersonRow({ person, pending, actionLabel, onAction, face }: Props) {
  const theme = useTheme();
  return (
    <View style={styles.row}>
      <Avatar {...face} name={person.name} size={40} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.username, { color: theme.text }]}>
          @{person.username}
        </Text>
        {!!person.name && (
          <Text numberOfLines={1} style={[styles.name, { color: theme.text2 }]}>
            {person.name}
          </Text>
        )}
      </View>
      <Touchable
        label={`${actionLabel} ${person.username}`}
        disabled={pending}
        reach={6}
        givesWay
        onPress={() => {
          sendsAway(person);
          onAction();
        }}
        style={[styles.action, { borderColor: theme.hairline }, pending && styles.pending]}
      >
        <Text style={[styles.actionText, { color: theme.text }]}>{actionLabel}</Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  texts: { flex: 1 },
  username: { fontSize: 14.5, fontWeight: '700' },
  name: { fontSize: 13, marginTop: 1 },
  action: { borderWidth: 1, borderRadius: 10, paddingHorizontal: 14, paddingVertical: 7 },
  pending: { opacity: 0.5 },
  actionText: { fontSize: 13, fontWeight: '600' },
});
