import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { NotificationItem } from '#/contract/notifications';
import { BRAND_LINE } from '#/lib/brand';
import { memo } from '#/lib/memo';
import type { Person } from '#/lib/person';
import { iconOf, underRow } from './rowTexts';

interface Props {
  item: NotificationItem;
  isNew: boolean;
  onOpen: (item: NotificationItem) => void;
  onOpenUser: (person: Person) => void;
  /** For screen readers, which find it only where the focus is. */
  onDelete: () => void;
}

const ACTIONS = [{ name: 'delete', label: 'Delete' }];

export const NotificationRow = memo(function NotificationRow(props: Props) {
  const { item, isNew, onOpen, onOpenUser, onDelete } = props;
  const theme = useTheme();
  const { actor, kind, text, comment_text: comment } = item;
  const icon = iconOf(kind);
  const under = underRow(item);
  const openActor = actor.username ? () => onOpenUser(actor) : undefined;
  return (
    <Touchable
      label={[isNew && 'New:', actor.username, text, comment, under].filter(Boolean).join(' ')}
      pressedOpacity={1}
      onPress={() => onOpen(item)}
      accessibilityActions={ACTIONS}
      onAccessibilityAction={onDelete}
      android_ripple={{ color: theme.fill }}
      style={({ pressed }) => [styles.row, pressed && { backgroundColor: theme.fill }]}
    >
      <Touchable
        label={openActor && `${actor.name || actor.username}’s profile`}
        disabled={!openActor}
        onPress={openActor}
      >
        <Avatar
          size={46}
          name={actor.name}
          avatarKind={actor.avatar_kind}
          avatarRef={actor.avatar_ref}
          ring={actor.ring}
        />
        <LinearGradient
          colors={BRAND_LINE}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={[styles.badge, { borderColor: theme.bg }]}
        >
          <Icon
            name={icon}
            size={10}
            color="#ffffff"
            strokeWidth={2.6}
            fill={icon === 'heart' ? '#ffffff' : undefined}
          />
        </LinearGradient>
      </Touchable>
      <View style={styles.texts}>
        <Text style={[styles.text, { color: theme.text }]}>
          {!!actor.username && (
            <>
              <Text onPress={openActor} style={styles.bold}>
                {actor.username}
              </Text>{' '}
            </>
          )}
          {text}
        </Text>
        {!!comment && (
          <View style={[styles.comment, { backgroundColor: theme.fill, borderColor: theme.hairline }]}>
            <Text numberOfLines={3} style={[styles.commentText, { color: theme.text }]}>
              {comment}
            </Text>
          </View>
        )}
        <Text style={[styles.under, { color: theme.text3 }]}>{under}</Text>
      </View>
      {isNew && <LinearGradient colors={BRAND_LINE} style={styles.dot} />}
    </Touchable>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingHorizontal: 16, paddingVertical: 10 },
  badge: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    width: 21,
    height: 21,
    borderRadius: 11,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1 },
  text: { fontSize: 14, lineHeight: 19.5 },
  bold: { fontWeight: '700' },
  comment: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 12,
    paddingHorizontal: 10,
    paddingVertical: 7,
    marginTop: 6,
  },
  commentText: { fontSize: 13.5, lineHeight: 18.5 },
  under: { fontSize: 12, marginTop: 4 },
  dot: { width: 8, height: 8, borderRadius: 4 },
});
