import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '#/components/IconButton';
import { Avatar } from '#/components/person/Avatar';
import { Touchable } from '#/components/Touchable';
import { ageText } from '#/lib/ageText';
import { AdminShieldButton } from '../../moderation/AdminShieldButton';
import { HighlightCover } from '../highlights/HighlightCover';
import { HEADER_TOP, SIDE } from './places';
import { dateText } from './playing';
import type { OnShowProps } from './StoryPlayer';

/** Whose story it is and how old, and the way out. */
export function StoryHeader(props: OnShowProps) {
  const { item, author, mine, highlight, onEdit, onOpenUser, onClose, place } = props;
  const { top } = useSafeAreaInsets();
  const username = author?.username ?? '';
  const title = highlight ? dateText(item.created_at) : username || author?.name || '';
  const opens = !highlight && username !== '' && onOpenUser !== undefined;
  return (
    <View style={[styles.row, { top: top + HEADER_TOP }]}>
      <Touchable
        disabled={!opens}
        label={opens ? `${username}’s profile` : title}
        accessibilityRole={opens ? 'button' : 'text'}
        reach={{ top: 4, bottom: 6 }}
        onPress={() => author && onOpenUser?.(author)}
        style={styles.author}
      >
        <Picture {...props} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {!highlight && !!item.created_at && (
            <Text style={styles.age}>{ageText(item.created_at, place.now)}</Text>
          )}
        </View>
      </Touchable>
      {highlight && mine && onEdit && (
        <IconButton icon="gear" label="Edit highlight" {...BUTTON} onPress={onEdit} />
      )}
      {!highlight && !mine && username !== '' && (
        <AdminShieldButton target={{ kind: 'story', id: item.id, username, user_id: author?.user_id }} />
      )}
      <IconButton icon="close" label="Close" givesWay {...BUTTON} onPress={onClose} />
    </View>
  );
}

function Picture({ highlight, highlightCoverMediaId = null, highlightCover, author }: OnShowProps) {
  if (highlight && (highlightCover || highlightCoverMediaId)) {
    const picture = { cover_media_id: highlightCoverMediaId, cover: highlightCover };
    return <HighlightCover highlight={picture} size={32} />;
  }
  return (
    <Avatar size={32} name={author?.name} avatarKind={author?.avatar_kind} avatarRef={author?.avatar_ref} />
  );
}

const BUTTON = { size: 36, iconSize: 24, color: '#fff', reach: 4 };

const styles = StyleSheet.create({
  row: {
    position: 'absolute',
    left: SIDE,
    right: SIDE,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    pointerEvents: 'box-none',
  },
  author: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flexShrink: 1 },
  title: { color: '#fff', fontSize: 14, fontWeight: '700' },
  age: { color: 'rgba(255,255,255,0.75)', fontSize: 12, marginTop: 1 },
});
