import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';
import type { Profile } from '#/contract/people';
import type { FollowKind } from '#/lib/profiles/followList';
import { useFrameSize } from '#/platform/window';
import { Stat } from './Stat';

interface Props {
  profile: Profile;
  name: string;
  /** False until the profile's counts have come from the server. */
  isKnown?: boolean;
  onList: (kind: FollowKind) => void;
  /** The picture. */
  children: ReactNode;
}

/** A window in which more digits than these have no room beside the picture. */
const NARROW = 350;
const FIT_NARROW = 17;
const UNKNOWN = { posts: null, followers: null, following: null };

/** What every profile begins with: picture, name, counts and bio. */
export function ProfileTop({ profile, name, isKnown = true, onList, children }: Props) {
  const { text: color } = useTheme();
  const { posts, followers, following } = isKnown ? profile : UNKNOWN;
  const { width } = useFrameSize();
  const digits = `${posts}${followers}${following}`.length;
  const size = width < NARROW && digits > FIT_NARROW ? 13 : 16;
  return (
    <>
      <View style={styles.top}>
        {children}
        <View style={styles.who}>
          <Text numberOfLines={1} style={[styles.name, { color }]}>
            {name}
          </Text>
          <View style={styles.stats}>
            <Stat count={posts} label="posts" size={size} />
            <View style={styles.room} />
            <Stat count={followers} label="followers" size={size} onPress={() => onList('followers')} />
            <View style={styles.room} />
            <Stat count={following} label="following" size={size} onPress={() => onList('following')} />
          </View>
        </View>
      </View>
      {!!profile.bio && <Text style={[styles.bio, { color }]}>{profile.bio}</Text>}
    </>
  );
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'center', gap: 18, paddingHorizontal: 16, paddingTop: 12 },
  who: { flex: 1 },
  name: { fontSize: 18, fontWeight: '700', textAlign: 'left' },
  stats: { flexDirection: 'row', marginTop: 8 },
  // Large counts come closer to each other.
  room: { width: 22, minWidth: 6, flexShrink: 1 },
  bio: { fontSize: 14, lineHeight: 20, paddingHorizontal: 16, marginTop: 12 },
});
