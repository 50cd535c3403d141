import { useMemo, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { BRAND_B } from '#/lib/brand';
import { memo } from '#/lib/memo';
import { steppable } from '#/platform/keys';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { BAR, barColor, barPattern, PITCH, playTime, trackOf } from './barPattern';

interface Props {
  /** Fixes the pattern of the bars. */
  seed?: string | number;
  /** Seconds. */
  duration?: number;
  /** 0 to 1. Playback moves it, and so does the finger. */
  progress: Animated.Value;
  onScrubStart?: (fraction: number) => void;
  onScrub?: (fraction: number) => void;
  /** Also when the touch is taken away. */
  onScrubEnd?: (fraction: number) => void;
  /** On a light ground. */
  light?: boolean;
}

const HEIGHT = 56;
const ROW = 26;
const THUMB = 14;
const BUBBLE = 64;
const STEP_S = 5;

/** The seek bar of a Moment's video. */
export function MomentScrubber({
  seed = 'x',
  duration = 0,
  progress,
  onScrubStart,
  onScrub,
  onScrubEnd,
  light = false,
}: Props) {
  const [width, setWidth] = useState(0);
  const [scrubbed, setScrubbed] = useState<number | null>(null);
  const [settled, setSettled] = useState(0);
  const active = useAnimatedValue(0);
  const left = useRef(0);
  const { count, track } = trackOf(width);

  const fractionAt = (pageX: number) => clamp((pageX - left.current) / track, 1);

  function show(fraction: number) {
    progress.setValue(fraction);
    setScrubbed(fraction);
  }

  function grab({ nativeEvent }: GestureResponderEvent) {
    // The bars take no touches: `locationX` counts from the edge of the whole.
    left.current = nativeEvent.pageX - nativeEvent.locationX;
    const fraction = fractionAt(nativeEvent.pageX);
    show(fraction);
    Animated.spring(active, { toValue: 1, speed: 30, bounciness: 8, useNativeDriver: false }).start();
    onScrubStart?.(fraction);
  }

  function move({ nativeEvent }: GestureResponderEvent) {
    const fraction = fractionAt(nativeEvent.pageX);
    show(fraction);
    onScrub?.(fraction);
  }

  function end(fraction: number) {
    progress.setValue(fraction);
    setScrubbed(null);
    setSettled(fraction);
    Animated.spring(active, { toValue: 0, speed: 18, bounciness: 6, useNativeDriver: false }).start();
    onScrubEnd?.(fraction);
  }

  function stepBy(by: number) {
    progress.stopAnimation((now) => {
      onScrubStart?.(now);
      end(clamp(now + (by * STEP_S) / Math.max(STEP_S, duration), 1));
    });
  }

  const shown = scrubbed ?? settled;
  const x = progress.interpolate({ inputRange: [0, 1], outputRange: [0, track], extrapolate: 'clamp' });
  const stretch = active.interpolate({ inputRange: [0, 1], outputRange: [1, 1.55] });
  const swell = active.interpolate({ inputRange: [0, 1], outputRange: [1, 1.7] });
  const bubble = duration > 0 ? (scrubbed ?? 0) * track - BUBBLE / 2 : 0;
  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel="Position"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(shown * 100)}
      aria-valuetext={playTime(shown * duration)}
      {...steppable(stepBy)}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={grab}
      onResponderMove={move}
      onResponderRelease={({ nativeEvent }) => end(fractionAt(nativeEvent.pageX))}
      onResponderTerminate={() => end(scrubbed ?? settled)}
      style={[styles.control, OWN_TOUCHES]}
    >
      {width > 0 && (
        <View style={styles.drawn}>
          <Animated.View style={[styles.row, { width: track, transform: [{ scaleY: stretch }] }]}>
            <Bars seed={seed} count={count} color={light ? 'rgba(0,0,0,0.2)' : 'rgba(255,255,255,0.32)'} />
            <Animated.View style={[styles.played, { width: x }]}>
              <Bars seed={seed} count={count} />
            </Animated.View>
          </Animated.View>
          <Animated.View style={[styles.thumb, { transform: [{ translateX: x }, { scale: swell }] }]} />
          {scrubbed !== null && (
            <View style={[styles.bubble, { left: clamp(bubble, Math.max(0, track - BUBBLE)) }]}>
              <Text style={styles.time}>{playTime(scrubbed * duration)}</Text>
            </View>
          )}
        </View>
      )}
    </View>
  );
}

/** The bars, in one colour or along the brand's. */
const Bars = memo(function Bars({
  seed,
  count,
  color,
}: {
  seed: string | number;
  count: number;
  color?: string;
}) {
  const heights = useMemo(() => barPattern(seed), [seed]);
  return heights.slice(0, count).map((height, index) => (
    <View
      key={index}
      style={[
        styles.bar,
        {
          left: index * PITCH,
          top: (ROW - Math.max(3, height * ROW)) / 2,
          height: Math.max(3, height * ROW),
          backgroundColor: color ?? barColor(index, count),
        },
      ]}
    />
  ));
});

function clamp(value: number, most: number): number {
  return Math.max(0, Math.min(most, value));
}

const styles = StyleSheet.create({
  control: { height: HEIGHT },
  drawn: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  row: { position: 'absolute', left: 0, top: (HEIGHT - ROW) / 2, height: ROW },
  played: { position: 'absolute', left: 0, top: 0, height: ROW, overflow: 'hidden' },
  bar: { position: 'absolute', width: BAR, borderRadius: BAR / 2 },
  thumb: {
    position: 'absolute',
    left: -THUMB / 2,
    top: (HEIGHT - THUMB) / 2,
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    backgroundColor: '#ffffff',
    boxShadow: `0 0 8px ${BRAND_B}`,
  },
  bubble: {
    position: 'absolute',
    top: -30,
    width: BUBBLE,
    alignItems: 'center',
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.18)',
    backgroundColor: 'rgba(20,20,24,0.92)',
  },
  time: { color: '#ffffff', fontSize: 12.5, fontWeight: '700', fontVariant: ['tabular-nums'] },
});
