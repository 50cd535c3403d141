/*
 * Shows short-lived hearts at given points. `spawn` puts a burst into a store and sets a timer
 * that takes it out again, while `layer` subscribes to that store and draws one animated heart for
 * each burst. The caller must place `layer` so that its top left is the origin of the points it
 * passes.
 */
import { useCallback, useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { createStore, type Store, useStore } from '#/lib/store';
import { NATIVE } from '#/platform/motion';
import { HeartGradient } from '../icons/HeartGradient';
import { useAnimatedValue } from './useAnimatedValue';

interface Burst {
  id: number;
  x: number;
  y: number;
}

const HEART = 84;
const RISE_MS = 900;
/**
 * Slightly longer than the rise, so a heart has faded out completely before it is removed.
 */
const LIFE_MS = 980;

/** Big hearts that rise from where a post was double-tapped. `layer` is drawn over what the points belong to. */
export function useHeartBursts() {
  // Kept beside the caller's state: a heart doesn't redraw the whole card.
  const [bursts] = useState(() => createStore<Burst[]>([]));
  const spawn = useCallback(
    (x: number, y: number) => {
      // The last burst held has the highest id, so one more is unique among those on screen.
      // Numbering starts at 1 again once all are gone, which is enough for React keys.
      const burst = { id: (bursts.get().at(-1)?.id ?? 0) + 1, x, y };
      bursts.set((held) => [...held, burst]);
      // Filters by identity, so overlapping hearts each go at their own time, whatever was added
      // since.
      setTimeout(() => bursts.set((held) => held.filter((each) => each !== burst)), LIFE_MS);
    },
    [bursts],
  );
  return { spawn, layer: <Hearts bursts={bursts} /> };
}

function Hearts({ bursts }: { bursts: Store<Burst[]> }) {
  return (
    <View style={styles.layer}>
      {useStore(bursts).map((burst) => (
        <Heart key={burst.id} {...burst} />
      ))}
    </View>
  );
}

function Heart({ x, y }: Burst) {
  // Drawn once per heart: a new value on a later render would make it jump sideways in flight.
  const [sway] = useState(randomSway);
  const pop = useAnimatedValue(0);
  const rise = useAnimatedValue(0);

  useEffect(() => {
    const easing = Easing.out(Easing.cubic);
    const flight = Animated.parallel([
      Animated.spring(pop, { toValue: 1, speed: 22, bounciness: 9, useNativeDriver: NATIVE }),
      Animated.timing(rise, { toValue: 1, duration: RISE_MS, easing, useNativeDriver: NATIVE }),
    ]);
    flight.start();
    return () => flight.stop();
  }, [pop, rise]);

  // Swells to 1.18 and settles at 1. The range isn't clamped, so a spring that overshoots to 1.1
  // dips the scale to 0.955 for a moment.
  const popScale = pop.interpolate({ inputRange: [0, 0.6, 1], outputRange: [0.35, 1.18, 1] });
  // Multiplied with the pop, so the heart ends its rise at 0.85 of its size.
  const riseScale = rise.interpolate({ inputRange: [0, 1], outputRange: [1, 0.85] });
  return (
    <Animated.View
      style={[
        styles.heart,
        {
          left: x - HEART / 2,
          top: y - HEART / 2,
          opacity: rise.interpolate({ inputRange: [0, 0.08, 0.6, 1], outputRange: [0, 1, 1, 0] }),
          transform: [
            {
              translateX: rise.interpolate({ inputRange: [0, 0.55, 1], outputRange: [0, sway, 0.3 * sway] }),
            },
            { translateY: rise.interpolate({ inputRange: [0, 1], outputRange: [0, -130] }) },
            { scale: Animated.multiply(popScale, riseScale) },
          ],
        },
      ]}
    >
      <HeartGradient size={HEART} />
    </Animated.View>
  );
}

/** To either side. */
function randomSway(): number {
  // Between 16 and 30 points left or right. A sway of 20 is reached at 0.55 of the rise and falls
  // back to 6 by its end.
  return (Math.random() < 0.5 ? -1 : 1) * (16 + 14 * Math.random());
}

/**
 * The layer covers its whole parent, so it must let touches through to what lies beneath.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  heart: { position: 'absolute' },
});
