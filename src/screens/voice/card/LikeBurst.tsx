import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { BRAND_RING } from '#/lib/brand';
import { NATIVE } from '#/platform/motion';

const LIFE_MS = 1000;
const HEARTS = 6;

interface Spark {
  x: number;
  delay: number;
  color: string;
  size: number;
}

const sparks = (): Spark[] =>
  Array.from({ length: HEARTS }, (_, index) => ({
    x: Math.round((Math.random() - 0.5) * 44),
    delay: Math.random() * 90,
    color: BRAND_RING[index % BRAND_RING.length] ?? BRAND_RING[0],
    size: 12 + Math.round(Math.random() * 10),
  }));

/** Small hearts fall from the like button at each new `burst`; 0 is none. */
export function LikeBurst({ burst }: { burst: number }) {
  return burst > 0 && <Burst key={burst} />;
}

function Burst() {
  const [hearts] = useState(sparks);
  const [gone, setGone] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setGone(true), LIFE_MS);
    return () => clearTimeout(timer);
  }, []);
  if (gone) return null;
  return (
    <View style={styles.layer}>
      {hearts.map((heart, index) => (
        <FloatingHeart key={index} {...heart} />
      ))}
    </View>
  );
}

function FloatingHeart({ x, delay, color, size }: Spark) {
  const fall = useAnimatedValue(0);
  const shown = useAnimatedValue(0);
  useEffect(() => {
    const run = (value: Animated.Value, toValue: number, duration: number) =>
      Animated.timing(value, { toValue, duration, easing: Easing.linear, useNativeDriver: NATIVE });
    const flight = Animated.sequence([
      Animated.delay(delay),
      Animated.parallel([
        Animated.timing(fall, {
          toValue: 130,
          duration: 850,
          easing: Easing.out(Easing.quad),
          useNativeDriver: NATIVE,
        }),
        Animated.sequence([run(shown, 1, 100), Animated.delay(200), run(shown, 0, 550)]),
      ]),
    ]);
    flight.start();
    return () => flight.stop();
  }, [delay, fall, shown]);
  const scale = shown.interpolate({ inputRange: [0, 1], outputRange: [0.4, 1] });
  return (
    <Animated.View
      style={[
        styles.heart,
        { opacity: shown, transform: [{ translateX: x }, { translateY: fall }, { scale }] },
      ]}
    >
      <Icon name="heart-solid" size={size} color={color} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', pointerEvents: 'none' },
  heart: { position: 'absolute', top: 0 },
});
