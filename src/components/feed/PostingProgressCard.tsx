import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { LinearGradient } from 'expo-linear-gradient';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';
import { BRAND_LINE } from '#/lib/brand';
import { announce } from '#/lib/toastBus';
import { NATIVE } from '#/platform/motion';
import { clamp, progressFigures, stageLabel, type Progress } from './progressText';

interface Props extends Progress {
  done?: boolean;
  /** It got stuck, and waits for the user: nothing moves, and what is said beneath stands out. */
  stuck?: boolean;
  /** Called once for each card: every job needs a card with a key of its own. */
  onFinished?: () => void;
}

const FILL_MS = 260;
const AFTER_FILL_MS = 220;
const AT_LATEST_MS = 900;
const SHINE_MS = 1100;
const SHINE = ['rgba(255,255,255,0)', 'rgba(255,255,255,0.5)', 'rgba(255,255,255,0)'] as const;

const clock = () => Date.now();

/** How far a post of one's own is on its way. */
export function PostingProgressCard({ done = false, stuck = false, onFinished, ...progress }: Props) {
  const theme = useTheme();
  const shown = useAnimatedValue(0);
  const [width, setWidth] = useState(0);
  const lastChange = useRef(0);
  const finished = useRef(false);
  const finish = useEffectEvent((afterMs: number) => {
    if (finished.current) return;
    finished.current = true;
    setTimeout(() => onFinished?.(), afterMs);
  });

  const target = done ? 1 : clamp(progress.progress ?? 0);
  useEffect(() => {
    const now = clock();
    // The bar moves for as long as the last report took to come: steadily, instead of jumping.
    const since = lastChange.current ? now - lastChange.current : 0;
    lastChange.current = now;
    const duration = done ? FILL_MS : Math.min(1500, Math.max(120, since));
    Animated.timing(shown, {
      toValue: target,
      duration,
      easing: Easing.linear,
      useNativeDriver: NATIVE,
    }).start((end) => end.finished && done && finish(AFTER_FILL_MS));
  }, [target, done, shown]);
  useEffect(() => {
    if (!done) return undefined;
    announce('Posted');
    const timer = setTimeout(() => finish(0), AT_LATEST_MS);
    return () => clearTimeout(timer);
  }, [done]);

  const translateX = shown.interpolate({ inputRange: [0, 1], outputRange: [-width, 0] });
  const back = shown.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });
  return (
    <View style={[styles.card, stuck && styles.stuck]}>
      <View
        accessibilityRole="progressbar"
        accessibilityLabel="Posting"
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={Math.floor(target * 100)}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={[styles.track, { backgroundColor: theme.fill }]}
      >
        {width > 0 && (
          <Animated.View style={[styles.fill, { width, transform: [{ translateX }] }]}>
            <LinearGradient
              colors={BRAND_LINE}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 0 }}
              style={styles.fill}
            />
            {!done && !stuck && (
              // Moved back by as much as the strip: the light crosses the whole bar, and is seen on its filled part.
              <Animated.View style={[StyleSheet.absoluteFill, { transform: [{ translateX: back }] }]}>
                <Shine width={width} />
              </Animated.View>
            )}
          </Animated.View>
        )}
      </View>
      <View style={styles.line}>
        <Text numberOfLines={1} style={[styles.label, { color: theme.text }]}>
          {done ? 'Posted!' : stageLabel(progress.stage)}
        </Text>
        {!done && (
          <Text style={[styles.figures, { color: theme.text2 }]}>
            {/* No time is left to wait for. */}
            {progressFigures(stuck ? { ...progress, etaSeconds: null } : progress)}
          </Text>
        )}
      </View>
    </View>
  );
}

function Shine({ width }: { width: number }) {
  const run = useAnimatedValue(0);
  useEffect(() => {
    const pass = { toValue: 1, duration: SHINE_MS, easing: Easing.linear, useNativeDriver: NATIVE };
    const loop = Animated.loop(Animated.timing(run, pass));
    loop.start();
    return () => loop.stop();
  }, [run]);
  const translateX = run.interpolate({ inputRange: [0, 1], outputRange: [-60, width + 10] });
  return (
    <Animated.View style={[styles.shine, { transform: [{ translateX }] }]}>
      <LinearGradient colors={SHINE} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={styles.fill} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 14, marginVertical: 10 },
  stuck: { opacity: 0.45 },
  track: { height: 10, borderRadius: 6, overflow: 'hidden' },
  fill: { height: '100%', overflow: 'hidden' },
  shine: { position: 'absolute', top: 0, bottom: 0, left: 0, width: 50 },
  line: { flexDirection: 'row', justifyContent: 'space-between', gap: 10, marginTop: 8 },
  label: { flexShrink: 1, fontSize: 13, fontWeight: '600' },
  figures: { flexShrink: 0, fontSize: 12.5, fontVariant: ['tabular-nums'] },
});
