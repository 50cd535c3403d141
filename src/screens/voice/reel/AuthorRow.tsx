import { type GestureResponderEvent, StyleSheet, Text, View } from 'react-native';
import type { PostView } from '#/api/postView';
import { FollowPill } from '#/components/motion/FollowPill';
import { StoryTapAvatar } from '#/components/person/StoryAvatar';
import { Touchable } from '#/components/Touchable';
import type { Person } from '#/lib/person';
import { authorOf } from '#/lib/posts/authors';

interface Props {
  post: PostView;
  token: string;
  ink: string;
  dim: string;
  following: boolean;
  /** Absent where following makes no sense. */
  onFollow?: () => void;
  onOpenUser: (person: Person, event?: GestureResponderEvent) => void;
}

/** Who speaks. */
export function AuthorRow({ post, token, ink, dim, following, onFollow, onOpenUser }: Props) {
  const { handle } = post;
  const open = (event: GestureResponderEvent) => onOpenUser(authorOf(post), event);
  return (
    <View style={styles.row}>
      <View style={styles.names}>
        <Touchable onPress={open} style={styles.texts}>
          <Text numberOfLines={1} style={[styles.name, { color: ink }]}>
            {post.authorName || handle}
          </Text>
          <Text numberOfLines={1} style={[styles.handle, { color: dim }]}>{`@${handle}`}</Text>
        </Touchable>
        {onFollow && (
          <FollowPill whom={handle} following={following} onToggle={onFollow} style={styles.pill} />
        )}
      </View>
      <StoryTapAvatar
        token={token}
        userId={post.authorId}
        username={handle}
        name={post.authorName}
        avatarKind={post.authorAvatarKind}
        avatarRef={post.authorAvatarRef}
        ring={post.authorRing}
        size={68}
        onProfile={open}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'flex-end',
    alignItems: 'center',
    gap: 12,
    marginTop: 18,
    paddingRight: 64,
  },
  names: { flexShrink: 1, alignItems: 'flex-end' },
  texts: { maxWidth: '100%' },
  name: { fontSize: 20, fontWeight: '800', textAlign: 'right' },
  handle: { fontSize: 13.5, fontWeight: '600', textAlign: 'right', marginTop: 1 },
  pill: { marginTop: 8 },
});
