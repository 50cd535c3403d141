import { useEffect } from 'react';
import { Animated, Easing, Pressable, StyleSheet, Text, View } from 'react-native';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon, type IconName } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { NAV_H } from '#/lib/brand';
import { NATIVE } from '#/platform/motion';
import { useTopBar } from './topBarStore';
import { Wordmark } from './Wordmark';

interface Props {
  mode?: 'home' | 'profile';
  insetTop?: number;
  onCreate?: () => void;
  onBrand?: () => void;
  onNotifications?: () => void;
  onSettings?: () => void;
  handle?: string;
}

export function TopBar({ mode = 'home', insetTop = 0, handle = '', ...press }: Props) {
  const { bg, text } = useTheme();
  const isHome = mode === 'home';
  return (
    <View style={[styles.bar, { height: NAV_H + insetTop, paddingTop: insetTop, backgroundColor: bg }]}>
      <View style={styles.left}>
        {isHome ? (
          <IconBtn name="plus" label="Create" onPress={press.onCreate} color={text} />
        ) : (
          <Text accessibilityRole="header" numberOfLines={1} style={[styles.handle, { color: text }]}>
            {handle && `@${handle}`}
          </Text>
        )}
      </View>
      {isHome && <Wordmark onPress={press.onBrand} />}
      <View style={isHome && styles.right}>
        {isHome ? (
          <HeartBtn onPress={press.onNotifications} color={text} />
        ) : (
          <IconBtn name="gear" label="Settings" onPress={press.onSettings} color={text} />
        )}
      </View>
    </View>
  );
}

interface ButtonProps {
  name: IconName;
  label: string;
  onPress?: () => void;
  color: string;
  count?: number;
  popKey?: number;
}

function IconBtn({ name, label, onPress, color, count = 0, popKey = 0 }: ButtonProps) {
  const pressed = useAnimatedValue(0);
  const spring = (toValue: number, friction: number, tension: number) => () =>
    Animated.spring(pressed, { toValue, friction, tension, useNativeDriver: NATIVE }).start();
  const scale = pressed.interpolate({ inputRange: [0, 1], outputRange: [1, 0.86] });
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={6}
      onPress={onPress}
      onPressIn={spring(1, 7, 280)}
      onPressOut={spring(0, 4.5, 170)}
      style={styles.button}
    >
      <Animated.View style={{ transform: [{ scale }] }}>
        {name === 'heart' && count > 0 ? (
          <NotifyHeart count={count} popKey={popKey} />
        ) : (
          <Icon name={name} size={name === 'plus' ? 26 : 25} color={color} strokeWidth={1.8} />
        )}
      </Animated.View>
    </Pressable>
  );
}

/** Draws itself again when the count changes, without the bar around it. */
function HeartBtn({ onPress, color }: Pick<ButtonProps, 'onPress' | 'color'>) {
  const { notifCount, popKey } = useTopBar();
  const label = notifCount > 0 ? `Notifications, ${notifCount} new` : 'Notifications';
  return (
    <IconBtn name="heart" label={label} onPress={onPress} color={color} count={notifCount} popKey={popKey} />
  );
}

/** Beats when something new has come. */
function NotifyHeart({ count, popKey }: { count: number; popKey: number }) {
  const scale = useAnimatedValue(1);
  const ring = useAnimatedValue(1);
  useEffect(() => {
    if (count <= 0) return undefined;
    scale.setValue(0.4);
    ring.setValue(0);
    const wave = { toValue: 1, duration: 800, easing: Easing.out(Easing.quad), useNativeDriver: NATIVE };
    const pop = Animated.parallel([
      Animated.spring(scale, { toValue: 1, friction: 3.2, tension: 170, useNativeDriver: NATIVE }),
      Animated.timing(ring, wave),
    ]);
    pop.start();
    return () => pop.stop();
  }, [count, popKey, scale, ring]);

  const opacity = ring.interpolate({ inputRange: [0, 0.1, 1], outputRange: [0, 0.35, 0] });
  const spread = ring.interpolate({ inputRange: [0, 1], outputRange: [0.8, 2.2] });
  return (
    <View style={styles.heart}>
      <Animated.View style={[styles.wave, { opacity, transform: [{ scale: spread }] }]} />
      <Animated.View style={{ transform: [{ scale }] }}>
        <HeartGradient size={25} />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6 },
  left: { flex: 1, alignItems: 'flex-start' },
  right: { flex: 1, alignItems: 'flex-end' },
  handle: { fontSize: 18, fontWeight: '700', marginLeft: 10 },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  heart: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center' },
  wave: { position: 'absolute', width: 24, height: 24, borderRadius: 12, backgroundColor: '#ff7a59' },
});
