/*
 * Puts the trimming screen together: the video, the strip, the panel and the buttons all work on
 * one trimmer made when the screen opens. `StoryVideo` hands over its player, which is then
 * attached to the trimmer, used for the strip's frames and given to the segment loop. Changes go
 * the other way round: a button or a finger changes the trimmer's state, `clips` follows, and the
 * pieces for the loop and the summary are worked out again. Nothing reaches the owner before Done,
 * which passes the result on.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { StoryVideo } from '#/components/media/StoryVideo';
import { useOutOfSight } from '#/components/page/inSight';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { KeptPiece } from '#/contract/overlays';
import { useBack } from '#/lib/backLayers';
import { BRAND_LINE } from '#/lib/brand';
import { keptLength, type ClipSegment } from '#/lib/moments/segments';
import { useSegmentLoop } from '#/lib/moments/segmentsLoop';
import { useStore } from '#/lib/store';
import type { VideoPlayer } from '#/platform/video';
import { useFrameSize } from '#/platform/window';
import { Panel } from './Panel';
import { Strip } from './Strip';
import { createTrimmer, tenths } from './trimmer';
import { useFrames } from './useFrames';

interface Props {
  uri: string;
  /** Seconds. */
  duration: number;
  /** The clips as the trimmer left them the last time. */
  initial?: readonly ClipSegment[] | null;
  /**
   * Gets no clips: the edits live in this screen's trimmer and end with it.
   */
  onCancel: () => void;
  /**
   * Gets the kept clips in order, with what was cut away left out.
   */
  onDone: (clips: ClipSegment[]) => void;
}

const REMOVE = '#ff6b81';
/**
 * The page's padding on both sides. The strip's width is worked out from it, so the two must agree
 * for touches and pictures to fit: a frame of 390 leaves 358.
 */
const SIDE = 16;

/** Cuts a video into clips with their own volume and speed. `duration` and `initial` are read when it opens. */
export function VideoTrimmer({ uri, duration, initial, onCancel, onDone }: Props) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const width = useFrameSize().width - 2 * SIDE;
  // The function form makes the trimmer once; made anew in each render, it would lose the cuts and
  // the undo steps.
  const [trimmer] = useState(() => createTrimmer(duration, initial));
  // Null until `StoryVideo` reports its player. Until then the trimmer still edits clips and moves
  // its playhead, but has nothing to steer.
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  const clips = useStore(trimmer.state, (cut) => cut.clips);
  // Each piece is read by place: start, end, volume, speed. Memoised, so the loop gets the same
  // array until the clips change, and not a new one in each render.
  const pieces = useMemo(() => clips.map(({ a, b, vol, speed }): KeptPiece => [a, b, vol, speed]), [clips]);
  const frames = useFrames(player, width, trimmer.length);
  useBack(true, onCancel);
  // `attach` returns its own undoing, which the effect hands to React: the old player is let go
  // before another is followed and when the screen closes.
  useEffect(() => (player ? trimmer.attach(player) : undefined), [trimmer, player]);
  // `isHeld` is passed as a function, so the loop can ask at any moment whether a finger holds the
  // playhead, without a render in between.
  useSegmentLoop(player, pieces, trimmer.isHeld);
  // The trimmer's functions can be handed over on their own, here and to the buttons, since they
  // work on closed-over variables and not on `this`.
  useOutOfSight(trimmer.pause);

  // Split, Delete and Undo are not disabled when they cannot apply; the trimmer then returns
  // without a change. The video takes the height that the other rows leave over.
  return (
    <View
      style={[
        styles.page,
        {
          backgroundColor: theme.isDark ? '#0b0b0d' : '#ffffff',
          paddingTop: insets.top,
          paddingBottom: insets.bottom + 12,
        },
      ]}
    >
      <View style={styles.header}>
        <View style={styles.side}>
          <IconButton
            icon="close"
            label="Close the trimmer"
            givesWay
            ground={theme.fill}
            size={40}
            reach={4}
            onPress={onCancel}
          />
        </View>
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Trim & split
        </Text>
        <View style={[styles.side, styles.right]}>
          <Touchable givesWay reach={6} onPress={() => onDone(trimmer.result())}>
            <LinearGradient
              colors={BRAND_LINE}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 1 }}
              style={styles.done}
            >
              <Text style={styles.doneText}>Done</Text>
            </LinearGradient>
          </Touchable>
        </View>
      </View>
      <Touchable label="Play or pause" pressedOpacity={1} onPress={trimmer.togglePlay} style={styles.video}>
        <StoryVideo uri={uri} contentFit="contain" onPlayer={setPlayer} style={StyleSheet.absoluteFill} />
        <PausedBadge trimmer={trimmer} />
      </Touchable>
      <View style={styles.summary}>
        <Text style={[styles.length, { color: theme.text }]}>
          {tenths(keptLength(pieces))}
          <Text style={{ color: theme.text3 }}> of {tenths(trimmer.length)}</Text>
        </Text>
        <Text style={[styles.length, { color: theme.text2 }]}>
          {clips.length} {clips.length === 1 ? 'clip' : 'clips'}
        </Text>
      </View>
      <Strip trimmer={trimmer} width={width} frames={frames} />
      <Panel trimmer={trimmer} />
      <View style={styles.actions}>
        <Pill icon="split" label="Split" onPress={trimmer.split} />
        <Pill icon="trash" label="Delete" tint={REMOVE} onPress={trimmer.remove} />
        <Pill icon="undo" label="Undo" onPress={trimmer.undo} />
        <Pill icon="close" label="Reset" onPress={trimmer.reset} />
      </View>
    </View>
  );
}

/**
 * Reads `playing` on its own, so starting and stopping does not draw the whole screen again. The
 * store begins as true, so no badge shows before the player has reported.
 */
function PausedBadge({ trimmer }: { trimmer: ReturnType<typeof createTrimmer> }) {
  if (useStore(trimmer.playing)) return null;
  return (
    <View style={styles.paused}>
      <Icon name="play" size={30} color="#ffffff" />
    </View>
  );
}

interface PillProps {
  icon: IconName;
  label: string;
  tint?: string;
  onPress: () => void;
}

/**
 * The icon and the label share one ink, the theme's text colour unless a tint is given. A press
 * shows in the ground, which is why the opacity stays at 1.
 */
function Pill({ icon, label, tint, onPress }: PillProps) {
  const theme = useTheme();
  const ink = tint ?? theme.text;
  return (
    <Touchable
      pressedOpacity={1}
      onPress={onPress}
      style={({ pressed }) => [styles.pill, { backgroundColor: pressed ? theme.fillPress : theme.fill }]}
    >
      <Icon name={icon} size={20} color={ink} />
      <Text style={[styles.pillText, { color: ink }]}>{label}</Text>
    </Touchable>
  );
}

/**
 * `side` is equally wide on the left and right, which keeps the title in the middle although the
 * two buttons differ in width.
 */
const styles = StyleSheet.create({
  page: { flex: 1, paddingHorizontal: SIDE, gap: 10 },
  header: { flexDirection: 'row', alignItems: 'center', height: 52 },
  side: { width: 84, alignItems: 'flex-start' },
  right: { alignItems: 'flex-end' },
  title: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  done: { height: 36, justifyContent: 'center', paddingHorizontal: 18, borderRadius: 18 },
  doneText: { color: '#ffffff', fontSize: 15, fontWeight: '700' },
  video: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    overflow: 'hidden',
    backgroundColor: '#000000',
  },
  paused: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  summary: { flexDirection: 'row', justifyContent: 'space-between' },
  length: { fontSize: 14, fontWeight: '700', fontVariant: ['tabular-nums'] },
  actions: { flexDirection: 'row', gap: 8 },
  pill: { flex: 1, height: 54, gap: 3, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  pillText: { fontSize: 12, fontWeight: '700' },
});
