/*
 * Draws a draggable slider with evenly spaced stops and turns touches and single steps into stop
 * numbers for its owner. A touch runs through `grab`, `move` and `letGo`, which share the `hand`
 * ref and call the owner back. The owner answers with a new `index`, and the effect glides the
 * knob there unless a finger holds it. Two animated values carry the drawing: `pos` places the
 * knob and the fill, and `down` swells the knob while it is touched.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef, useState } from 'react';
import {
  Animated,
  StyleSheet,
  View,
  type GestureResponderEvent,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { steppable } from '#/platform/keys';
import { OWN_TOUCHES } from '#/platform/ownTouches';

interface Props {
  label: string;
  /** What the present stop stands for. */
  valueText: string;
  /** The stops are 0 to this. */
  steps: number;
  index: number;
  /** The neutral stop. */
  restIndex?: number;
  /** The stops with a dot. */
  ticks?: readonly number[];
  /**
   * Comes before the first `onIndex` of a touch or step, so the owner can still save the old
   * state.
   */
  onStart?: () => void;
  onIndex?: (index: number) => void;
  /** Also when the touch is taken away. */
  onEnd?: (index: number) => void;
  style?: StyleProp<ViewStyle>;
}

const KNOB = 38;

/** Chooses one of evenly spaced stops. The owner holds it. */
export function GlassSlider({
  label,
  valueText,
  steps,
  index,
  restIndex = -1,
  ticks = [],
  onStart,
  onIndex,
  onEnd,
  style,
}: Props) {
  const { isDark } = useTheme();
  const [width, setWidth] = useState(0);
  // Runs from 0 at the first stop to 1 at the last, so `steps` must be above 0.
  const pos = useAnimatedValue(index / steps);
  const down = useAnimatedValue(0);
  // A ref, because the handlers need the newest values at once and a change here needs no render.
  // `left` is the slider's left edge on the page, `last` the stop last reported or received.
  const hand = useRef({ held: false, left: 0, last: index });
  // How far the knob can travel. At least 1, so that `reach` does not divide by zero before the
  // layout is known.
  const track = Math.max(1, width - KNOB);

  useEffect(() => {
    // While a finger holds the knob, `move` places it, and a glide to the owner's stop would pull
    // it away.
    if (hand.current.held) return;
    hand.current.last = index;
    glide(pos, index / steps, 180);
  }, [pos, index, steps]);

  function reach(pageX: number) {
    // Half a knob is taken off so that the finger holds the knob's centre. A width of 238 leaves a
    // track of 200; a finger 119 from the left gives (119 - 19) / 200 = 0.5, which is stop 20 of
    // 40.
    const fraction = Math.max(0, Math.min(1, (pageX - hand.current.left - KNOB / 2) / track));
    const stop = Math.round(fraction * steps);
    return { fraction, stop };
  }
  function report(stop: number) {
    if (stop === hand.current.last) return;
    hand.current.last = stop;
    onIndex?.(stop);
  }
  function grab({ nativeEvent }: GestureResponderEvent) {
    hand.current.held = true;
    // Must be set before `reach` reads it. `locationX` counts from the touched view, which is the
    // slider itself because the drawing takes no touches.
    hand.current.left = nativeEvent.pageX - nativeEvent.locationX;
    // The native driver stays off: `pos` also sets a width, which that driver cannot animate, and
    // `down` shares the knob's transform with `pos`.
    Animated.spring(down, { toValue: 1, damping: 14, stiffness: 260, useNativeDriver: false }).start();
    const { stop } = reach(nativeEvent.pageX);
    glide(pos, stop / steps, 90);
    // Before `report`, since touching down away from the knob already changes the stop.
    onStart?.();
    report(stop);
  }
  function move({ nativeEvent }: GestureResponderEvent) {
    const { fraction, stop } = reach(nativeEvent.pageX);
    // The knob follows the finger between stops, while the owner gets the rounded stop. `setValue`
    // also ends the glide that `grab` started.
    pos.setValue(fraction);
    report(stop);
  }
  function letGo() {
    hand.current.held = false;
    const stop = hand.current.last;
    Animated.spring(down, { toValue: 0, damping: 16, stiffness: 240, useNativeDriver: false }).start();
    glide(pos, stop / steps, 140);
    onEnd?.(stop);
  }
  function stepBy(by: number) {
    // Counts from the owner's `index`. At either end the stop stays as it is: `onIndex` is left
    // out, but `onStart` and `onEnd` are still called.
    const stop = Math.max(0, Math.min(steps, index + by));
    onStart?.();
    if (stop !== index) onIndex?.(stop);
    onEnd?.(stop);
  }

  const between = (value: Animated.Value, from: number, to: number) =>
    value.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  const rim = isDark ? 'rgba(255,255,255,0.22)' : 'rgba(0,0,0,0.12)';
  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      aria-valuemin={0}
      aria-valuemax={steps}
      aria-valuenow={index}
      aria-valuetext={valueText}
      {...steppable(stepBy)}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={grab}
      onResponderMove={move}
      onResponderRelease={letGo}
      onResponderTerminate={letGo}
      style={[styles.slider, OWN_TOUCHES, style]}
    >
      <View style={styles.drawn}>
        <View
          style={[
            styles.track,
            { borderColor: rim, backgroundColor: isDark ? 'rgba(255,255,255,0.12)' : 'rgba(0,0,0,0.07)' },
          ]}
        >
          <Animated.View style={[styles.filled, { width: between(pos, KNOB / 2, track + KNOB / 2) }]}>
            <LinearGradient
              colors={['#ff9a5c', '#ff5f9e']}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 0 }}
              style={StyleSheet.absoluteFill}
            />
          </Animated.View>
          <View style={styles.sheen} />
        </View>
        {width > 0 &&
          ticks.map((tick) => {
            const isRest = tick === restIndex;
            const size = isRest ? 5 : 3.5;
            const [ink, strength] = isDark
              ? ['255,255,255', isRest ? 0.85 : 0.4]
              : ['0,0,0', isRest ? 0.6 : 0.25];
            // Puts the dot below the knob's centre at that stop. On a track of 200, tick 20 of 40
            // with size 5 starts at 100 + 16.5, so its middle is at 119.
            const left = (tick / steps) * track + (KNOB - size) / 2;
            const dot = { left, width: size, height: size, backgroundColor: `rgba(${ink},${strength})` };
            return <View key={tick} style={[styles.tick, dot]} />;
          })}
        <Animated.View
          style={[
            styles.knob,
            { transform: [{ translateX: between(pos, 0, track) }, { scale: between(down, 1, 1.3) }] },
          ]}
        >
          {(['#ff5f9e', '#4fc8ff'] as const).map((color, side) => (
            <Animated.View
              key={color}
              style={[
                styles.disc,
                {
                  left: side === 0 ? -1.5 : 1.5,
                  borderWidth: 1.5,
                  borderColor: color,
                  opacity: between(down, 0.25, 0.7),
                  transform: [{ scale: between(down, 1, 1.5) }],
                },
              ]}
            />
          ))}
          <Animated.View
            style={[
              styles.disc,
              styles.body,
              { borderColor: isDark ? 'rgba(255,255,255,0.7)' : 'rgba(0,0,0,0.14)' },
              !isDark && styles.shadow,
              { opacity: between(down, 1, 0.55) },
            ]}
          >
            <LinearGradient
              colors={['rgba(255,255,255,0.75)', 'rgba(255,255,255,0.1)', 'rgba(255,255,255,0.4)']}
              style={StyleSheet.absoluteFill}
            />
            <View style={styles.ring} />
          </Animated.View>
          <View style={styles.highlight} />
          <View style={styles.glint} />
        </Animated.View>
      </View>
    </View>
  );
}

function glide(value: Animated.Value, toValue: number, duration: number) {
  Animated.timing(value, { toValue, duration, useNativeDriver: false }).start();
}

/**
 * Knob and track share a middle line at 24: 5 + 38 / 2 and 17 + 14 / 2. `drawn` must keep letting
 * touches through, as `grab` measures from the outer view.
 */
const styles = StyleSheet.create({
  slider: { height: 48 },
  drawn: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  track: {
    position: 'absolute',
    left: 15,
    right: 15,
    top: 17,
    height: 14,
    borderRadius: 7,
    borderWidth: 1,
    overflow: 'hidden',
  },
  filled: { position: 'absolute', left: 0, top: 0, bottom: 0, opacity: 0.9, overflow: 'hidden' },
  sheen: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    height: 6,
    borderRadius: 6,
    backgroundColor: 'rgba(255,255,255,0.18)',
  },
  tick: { position: 'absolute', top: 36, borderRadius: 3 },
  knob: { position: 'absolute', left: 0, top: 5, width: KNOB, height: KNOB },
  disc: { position: 'absolute', left: 0, top: 0, width: KNOB, height: KNOB, borderRadius: KNOB / 2 },
  body: { overflow: 'hidden', borderWidth: 1, backgroundColor: 'rgba(255,255,255,0.55)' },
  shadow: { boxShadow: '0 2px 6px rgba(0,0,0,0.2)' },
  ring: {
    ...StyleSheet.absoluteFill,
    margin: 3,
    borderRadius: KNOB / 2,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.35)',
  },
  highlight: {
    position: 'absolute',
    left: 7,
    top: 7,
    width: 13,
    height: 7,
    borderRadius: 4,
    backgroundColor: 'rgba(255,255,255,0.85)',
    transform: [{ rotate: '-28deg' }],
  },
  glint: {
    position: 'absolute',
    left: 14,
    bottom: 5,
    width: 10,
    height: 3,
    borderRadius: 2,
    backgroundColor: 'rgba(255,255,255,0.4)',
  },
});
