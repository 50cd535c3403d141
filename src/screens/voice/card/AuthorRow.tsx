import { StyleSheet, Text, View } from 'react-native';
import { Avatar } from '#/components/person/Avatar';
import { Icon } from '#/components/icons/Icon';
import { FollowPill } from '#/components/motion/FollowPill';
import { StoryTapAvatar } from '#/components/person/StoryAvatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { VoicePostProps } from './VoicePost';

interface Props extends Pick<VoicePostProps, 'post' | 'token'> {
  followable: boolean;
  following: boolean;
  onFollow: () => void;
  onOpen: () => void;
  onMenu: () => void;
}

export function AuthorRow({ post, token, followable, following, onFollow, onOpen, onMenu }: Props) {
  const { text, fill } = useTheme();
  const [first, second] = post.people;
  return (
    <View style={styles.row}>
      <StoryTapAvatar
        token={token}
        userId={post.authorId}
        username={post.handle}
        name={first || post.authorName || post.handle}
        size={42}
        avatarKind={post.authorAvatarKind}
        avatarRef={post.authorAvatarRef}
        ring={post.authorRing}
        onProfile={onOpen}
      />
      {second && <Avatar name={second} size={42} style={styles.second} />}
      <Touchable onPress={onOpen} reach={6} style={styles.name}>
        <Text numberOfLines={1} style={[styles.handle, { color: text }]}>
          {post.handle}
        </Text>
      </Touchable>
      {followable && <FollowPill whom={post.handle} following={following} onToggle={onFollow} />}
      {post.pinnedInPlaylist && (
        <View style={[styles.pinned, { backgroundColor: fill }]}>
          <Icon name="pin" size={12} color={text} fill={text} />
          <Text style={[styles.pinnedText, { color: text }]}>Pinned</Text>
        </View>
      )}
      <Touchable label="More" onPress={onMenu} reach={8} style={styles.menu}>
        <Icon name="dots-h" size={22} color={text} />
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 14 },
  second: { marginLeft: -24 },
  name: { flexShrink: 1 },
  handle: { fontSize: 15, fontWeight: '700' },
  pinned: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 10,
  },
  pinnedText: { fontSize: 11.5, fontWeight: '600' },
  menu: { marginLeft: 'auto' },
});
