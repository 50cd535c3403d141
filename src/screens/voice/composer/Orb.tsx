import { LinearGradient } from 'expo-linear-gradient';
import { Animated, StyleSheet, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { BRAND_A, BRAND_B, BRAND_LINE } from '#/lib/brand';
import { NATIVE } from '#/platform/motion';
import { Touchable } from '#/components/Touchable';

const SIZE = 78;
const FIELD = SIZE * 1.9;

export type OrbFace = 'record' | 'stop' | 'play' | 'pause';

const LABELS = { record: 'Record', stop: 'Stop recording', play: 'Play', pause: 'Pause' };

interface Props {
  face: OrbFace;
  /** Loudness, 0 to 1: two rings of light follow it while "stop" shows. */
  level: Animated.Value;
  disabled?: boolean;
  onPress: () => void;
}

/** The one button that records, stops and plays. */
export function Orb({ face, level, disabled = false, onPress }: Props) {
  const scale = useAnimatedValue(1);
  const spring = (toValue: number) =>
    Animated.spring(scale, {
      toValue,
      stiffness: 320,
      damping: 16,
      mass: 0.7,
      useNativeDriver: NATIVE,
    }).start();
  return (
    <View style={styles.field}>
      {face === 'stop' && (
        <>
          <Glow level={level} color={BRAND_B} scale={[1.15, 1.85]} opacity={[0.12, 0.28]} />
          <Glow level={level} color={BRAND_A} scale={[1.05, 1.4]} opacity={[0.18, 0.4]} />
        </>
      )}
      <Touchable
        label={LABELS[face]}
        pressedOpacity={1}
        disabled={disabled}
        once
        onPressIn={() => spring(0.9)}
        onPressOut={() => spring(1)}
        onPress={onPress}
        style={styles.circle}
      >
        <Animated.View style={{ opacity: disabled ? 0.5 : 1, transform: [{ scale }] }}>
          <LinearGradient
            colors={BRAND_LINE}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={[styles.circle, styles.disc]}
          >
            <Face face={face} />
          </LinearGradient>
        </Animated.View>
      </Touchable>
    </View>
  );
}

function Face({ face }: { face: OrbFace }) {
  if (face === 'stop') return <View style={styles.square} />;
  if (face === 'record') return <Icon name="mic" size={32} color="#ffffff" strokeWidth={2} />;
  return <Icon name={face} size={34} color="#ffffff" fill="#ffffff" />;
}

interface GlowProps {
  level: Animated.Value;
  color: string;
  scale: [number, number];
  opacity: [number, number];
}

function Glow({ level, color, scale, opacity }: GlowProps) {
  const follow = (outputRange: number[]) =>
    level.interpolate({ inputRange: [0, 1], outputRange, extrapolate: 'clamp' });
  const look = { backgroundColor: color, opacity: follow(opacity), transform: [{ scale: follow(scale) }] };
  return <Animated.View style={[styles.circle, styles.glow, look]} />;
}

const styles = StyleSheet.create({
  field: { width: FIELD, height: FIELD, alignItems: 'center', justifyContent: 'center' },
  circle: { width: SIZE, height: SIZE, borderRadius: SIZE / 2 },
  disc: { alignItems: 'center', justifyContent: 'center' },
  glow: { position: 'absolute', pointerEvents: 'none' },
  square: { width: 26, height: 26, borderRadius: 7, backgroundColor: '#ffffff' },
});
