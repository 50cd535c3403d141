import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { opensMenu } from '#/components/opensMenu';
import { Avatar } from '#/components/person/Avatar';
import { Touchable } from '#/components/Touchable';
import type { SessionUser } from '#/contract/auth';
import type { GroupView } from '#/lib/calls/groupMedia';
import { VideoView } from '#/lib/calls/media';
import type { MemberTile } from '#/lib/calls/tiles';
import { useMyFace, type MyFace } from '#/lib/myFace';

interface Props {
  me: SessionUser;
  view: GroupView;
  video: boolean;
  /** For admins only. */
  onManage?: (userId: string) => void;
}

interface ShownTile extends MemberTile {
  label: string;
  isSelf?: boolean;
}

const GAP = 10;
const SIDE = 16;

/** Everybody in the call: in a grid, or one large and the others in a strip below. */
export function CallTiles({ me, view, video, onManage }: Props) {
  const [focused, setFocused] = useState<string | null>(null);
  const [width, setWidth] = useState(0);
  const tiles = [ownTile(me, useMyFace(), view), ...view.tiles.map(withLabel)];
  const large = tiles.find(({ user_id }) => user_id === focused);
  // Whoever comes back later isn't large again.
  if (focused && !large) setFocused(null);
  const columns = tiles.length === 1 ? 1 : tiles.length < 5 ? 2 : 3;
  const tile = (shown: ShownTile, avatar: number, style: StyleProp<ViewStyle>) => (
    <Tile
      key={shown.user_id}
      tile={shown}
      avatar={avatar}
      showsVideo={video && !shown.cameraOff}
      style={style}
      onPress={() => setFocused(shown === large ? null : shown.user_id)}
      onManage={onManage && !shown.isSelf ? () => onManage(shown.user_id) : undefined}
    />
  );

  if (large) {
    const others = tiles.filter((other) => other !== large);
    return (
      <View style={styles.focus}>
        {tile(large, 130, styles.large)}
        {others.length > 0 && (
          <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.strip}>
            <View style={styles.stripRow}>{others.map((other) => tile(other, SMALL, styles.small))}</View>
          </ScrollView>
        )}
      </View>
    );
  }
  const column = (width - 2 * SIDE - (columns - 1) * GAP) / columns;
  const size = { width: Math.floor(column), aspectRatio: columns === 1 ? 0.8 : 0.85 };
  return (
    <ScrollView
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      contentContainerStyle={styles.grid}
    >
      {width > 0 && tiles.map((shown) => tile(shown, columns === 1 ? 110 : 70, size))}
    </ScrollView>
  );
}

/** The avatar of the tiles in the strip, which have no room for more. */
const SMALL = 46;

function Tile({
  tile,
  avatar,
  showsVideo,
  style,
  onPress,
  onManage,
}: {
  tile: ShownTile;
  avatar: number;
  showsVideo: boolean;
  style: StyleProp<ViewStyle>;
  onPress: () => void;
  onManage?: () => void;
}) {
  const isSmall = avatar === SMALL;
  const video = showsVideo && tile.stream;
  return (
    <View style={[styles.tile, style]}>
      <Touchable
        label={tile.label}
        pressedOpacity={0.85}
        onPress={onPress}
        {...opensMenu(onManage)}
        style={[styles.fill, !isSmall && styles.aboveLabel]}
      >
        {/* Lies below the video, too, whose first picture takes a while. */}
        <Avatar
          name={tile.name}
          avatarKind={tile.avatar_kind}
          avatarRef={tile.avatar_ref}
          ring={video ? null : tile.ring}
          size={avatar}
        />
        {video && <VideoView stream={video} mirror={tile.front !== false} style={StyleSheet.absoluteFill} />}
        {!isSmall && (
          <View style={styles.label}>
            {/* The padding is around the text: in a browser, a third line would show in the text's own. */}
            <View style={styles.labelPill}>
              <Text style={styles.labelText} numberOfLines={2}>
                {tile.label}
              </Text>
            </View>
          </View>
        )}
      </Touchable>
      {onManage && !isSmall && (
        <IconButton
          icon="dots-v"
          label={`Manage ${tile.name || tile.username}`}
          size={36}
          iconSize={20}
          color="#ffffff"
          ground="rgba(0,0,0,0.4)"
          style={styles.manage}
          onPress={onManage}
        />
      )}
    </View>
  );
}

function ownTile(
  { user_id }: SessionUser,
  { avatarKind, avatarRef, ring }: MyFace,
  { localStream, front, cameraOn, muted, mutedByAdmin }: GroupView,
): ShownTile {
  const silence = mutedByAdmin ? ' · muted by admin' : muted ? ' · muted' : '';
  return {
    user_id,
    name: 'You',
    label: `You${silence}`,
    avatar_kind: avatarKind,
    avatar_ref: avatarRef,
    ring,
    stream: localStream ?? undefined,
    front,
    cameraOff: !cameraOn,
    isSelf: true,
  };
}

function withLabel(tile: MemberTile): ShownTile {
  return { ...tile, label: `${tile.name || tile.username}${tile.forcedMute ? ' · muted' : ''}` };
}

const styles = StyleSheet.create({
  grid: {
    flexGrow: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    justifyContent: 'center',
    gap: GAP,
    paddingHorizontal: SIDE,
  },
  focus: { flex: 1, gap: GAP },
  large: { flex: 1, marginHorizontal: SIDE },
  strip: { flexGrow: 0 },
  stripRow: { flexDirection: 'row', gap: GAP, paddingHorizontal: SIDE },
  small: { width: 96, height: 128 },
  tile: { borderRadius: 20, overflow: 'hidden', backgroundColor: 'rgba(255,255,255,0.1)' },
  fill: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  aboveLabel: { paddingBottom: 18 },
  label: {
    position: 'absolute',
    left: 8,
    right: 8,
    bottom: 8,
    alignItems: 'flex-start',
  },
  labelPill: {
    maxWidth: '100%',
    paddingHorizontal: 9,
    paddingVertical: 4,
    borderRadius: 11,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  labelText: { color: '#ffffff', fontSize: 12.5, fontWeight: '600' },
  manage: { position: 'absolute', top: 6, right: 6 },
});
