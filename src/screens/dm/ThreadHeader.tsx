import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '#/components/IconButton';
import { BackButton } from '#/components/page/BackButton';
import { OnlineDot } from '#/components/person/OnlineDot';
import { StoryTapAvatar } from '#/components/person/StoryAvatar';
import { Touchable } from '#/components/Touchable';
import { useTimed } from '#/components/useTimed';
import type { DirectHead } from '#/lib/chat/conversation/types';
import { peerName } from '#/lib/chat/convo';
import { lastSeenLabel } from '#/lib/chat/times';

interface Props {
  head: DirectHead;
  token: string;
  /** Of the name and icons, of the second line, and around the green dot. */
  colors: { text: string; faint: string; edge: string };
  onBack: () => void;
  onProfile: () => void;
  onCall: (video: boolean) => void;
}

/** With whom one writes, whether they are there, and calls to them. */
export function ThreadHeader({ head: { peer, block }, token, colors, onBack, onProfile, onCall }: Props) {
  const { top } = useSafeAreaInsets();
  const lastSeen = useTimed(() => lastSeenLabel(peer.last_seen));
  return (
    <View style={[styles.row, { height: top + 62, paddingTop: top }]}>
      <BackButton size={36} hitSlop={4} color={colors.text} onPress={onBack} />
      <StoryTapAvatar
        token={block ? null : token}
        userId={peer.user_id}
        username={peer.username}
        name={peer.name || '?'}
        size={34}
        avatarKind={peer.avatar_kind}
        avatarRef={peer.avatar_ref}
        ring={peer.ring}
        onProfile={onProfile}
      >
        {peer.online && !block && <OnlineDot edge={colors.edge} style={styles.dot} />}
      </StoryTapAvatar>
      <Touchable onPress={onProfile} style={styles.texts}>
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.name, { color: colors.text }]}>
          {peerName(peer)}
        </Text>
        {!block && (
          <Text numberOfLines={2} style={[styles.presence, { color: colors.faint }]}>
            {peer.online ? 'Active now' : (lastSeen ?? `@${peer.username}`)}
          </Text>
        )}
      </Touchable>
      {!block && (
        <>
          <IconButton
            icon="phone"
            label="Voice call"
            size={40}
            iconSize={21}
            color={colors.text}
            onPress={() => onCall(false)}
          />
          <IconButton
            icon="video"
            label="Video call"
            size={40}
            iconSize={22}
            color={colors.text}
            onPress={() => onCall(true)}
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // Its height is the same with and without a story's ring, in whole points: rows below at half points leave traces.
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 12 },
  dot: { right: -2, bottom: -2 },
  texts: { flex: 1, minWidth: 0, alignItems: 'flex-start', marginLeft: 2 },
  name: { fontSize: 15.5, fontWeight: '700' },
  // On a narrow phone the time comes below the day.
  presence: { fontSize: 12, lineHeight: 14 },
});
