import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { EditedFrame } from '#/components/canvas/EditedFrame';
import { Icon } from '#/components/icons/Icon';
import { FastImage } from '#/components/media/FastImage';
import { StoryVideo } from '#/components/media/StoryVideo';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { MomentEdit } from '#/contract/overlays';
import { BRAND_B } from '#/lib/brand';
import { guarded } from '#/lib/guarded';
import { memo } from '#/lib/memo';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import type { VideoPlayer } from '#/platform/video';

interface Props {
  asset: PickedAsset;
  kind: 'image' | 'video';
  edit: MomentEdit | null;
  /** Width / height. */
  aspect: number;
  stageW: number;
  maxH: number;
  /** Nothing was cut: the player repeats the video by itself. */
  loopWhole: boolean;
  paused: boolean;
  onPlayer: (player: VideoPlayer) => void;
  badge: string | null;
  onOpen: () => void;
  soundOff: boolean;
  onToggleSound: () => void;
}

const SAMPLE_MS = 120;
/** So much of a video is loaded before it starts, at most. */
const START_S = 6;
const DARK_PILL = 'rgba(0,0,0,0.55)';

/** The photo or video as it will be posted. */
export const Preview = memo(function Preview({
  asset: { uri },
  kind,
  edit,
  aspect,
  stageW,
  maxH,
  loopWhole,
  paused,
  onPlayer,
  badge,
  onOpen,
  soundOff,
  onToggleSound,
}: Props) {
  const theme = useTheme();
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  const [ready, setReady] = useState(kind === 'image');
  const height = Math.min(stageW / aspect, maxH);
  const width = height * aspect;
  const isNarrow = width <= stageW - 1;
  return (
    <View style={[styles.stage, { height, backgroundColor: theme.isDark ? '#000000' : '#ececee' }]}>
      <View style={[styles.box, { width, height }, isNarrow && styles.rounded]}>
        <Touchable
          label={kind === 'video' ? 'Edit the video' : 'Edit the photo'}
          pressedOpacity={1}
          onPress={onOpen}
          style={StyleSheet.absoluteFill}
        >
          <EditedFrame edit={edit}>
            {kind === 'video' ? (
              <StoryVideo
                uri={uri}
                muted={soundOff}
                loop={loopWhole}
                paused={paused}
                contentFit="contain"
                onPlayer={(made) => {
                  setPlayer(made);
                  onPlayer(made);
                }}
                onFirstFrame={() => setReady(true)}
                style={StyleSheet.absoluteFill}
              />
            ) : (
              <FastImage source={{ uri }} resizeMode="contain" style={StyleSheet.absoluteFill} />
            )}
          </EditedFrame>
        </Touchable>
        {kind === 'video' && (
          <Touchable
            label={soundOff ? 'Turn the sound on' : 'Turn the sound off'}
            reach={8}
            onPress={onToggleSound}
            style={[styles.sound, { backgroundColor: soundOff ? BRAND_B : DARK_PILL }]}
          >
            <Icon name={soundOff ? 'volume-off' : 'volume'} size={18} color="#ffffff" />
            {soundOff && <Text style={styles.small}>No sound</Text>}
          </Touchable>
        )}
        {badge && ready && (
          <View style={styles.badge}>
            <Text style={styles.small}>{badge}</Text>
          </View>
        )}
        {!ready && <Preparing player={player} />}
      </View>
    </View>
  );
});

/** How far the start of the video is loaded. */
function Preparing({ player }: { player: VideoPlayer | null }) {
  const [loaded, setLoaded] = useState(0);
  useEffect(() => {
    if (!player) return undefined;
    const timer = setInterval(() => {
      guarded(() => {
        const length = Math.min(START_S, player.duration || START_S);
        const now = Math.min(0.95, player.bufferedPosition / length);
        setLoaded((before) => Math.max(before, now));
      });
    }, SAMPLE_MS);
    return () => clearInterval(timer);
  }, [player]);
  return (
    <View style={styles.preparing}>
      <View style={styles.line}>
        <Text style={styles.small}>Preparing preview…</Text>
        <Text style={styles.small}>{Math.round(loaded * 100)}%</Text>
      </View>
      <View style={styles.bar}>
        <View style={[styles.loaded, { width: `${loaded * 100}%` }]} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { alignItems: 'center' },
  box: { overflow: 'hidden' },
  rounded: { borderRadius: 14 },
  sound: {
    position: 'absolute',
    top: 10,
    left: 10,
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    borderRadius: 17,
  },
  badge: {
    position: 'absolute',
    right: 10,
    bottom: 10,
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 8,
    backgroundColor: DARK_PILL,
    pointerEvents: 'none',
  },
  small: { color: '#ffffff', fontSize: 12.5, fontWeight: '700', fontVariant: ['tabular-nums'] },
  preparing: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    gap: 8,
    padding: 12,
    backgroundColor: DARK_PILL,
    pointerEvents: 'none',
  },
  line: { flexDirection: 'row', justifyContent: 'space-between' },
  bar: { height: 3, borderRadius: 1.5, overflow: 'hidden', backgroundColor: 'rgba(255,255,255,0.3)' },
  loaded: { height: 3, backgroundColor: '#ffffff' },
});
