import { useEffect, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useKeyboardHeight } from './keyboard';

interface Props {
  /** Lies over the top of the children and stays where it is. */
  overlay?: ReactNode;
  children: ReactNode;
}

const MOVE = { duration: 250 };

/**
 * Keeps its children above the keyboard; the space for the system bar they hold themselves. They move as a whole
 * while the keyboard does, and are laid out once: after it has come, or before it goes.
 */
export function LiftView({ overlay, children }: Props) {
  const height = useKeyboardHeight();
  const space = useSharedValue(0);
  const shift = useSharedValue(0);

  useEffect(() => {
    const lifted = space.get() + shift.get();
    if (height < lifted) {
      space.set(height);
      shift.set(lifted - height);
      shift.set(withTiming(0, MOVE));
      return;
    }
    shift.set(
      withTiming(height - space.get(), MOVE, (finished) => {
        if (!finished) return;
        space.set(height);
        shift.set(0);
      }),
    );
  }, [height, space, shift]);

  const lift = useAnimatedStyle(() => ({
    paddingBottom: space.get(),
    transform: [{ translateY: -shift.get() }],
  }));
  return (
    <View style={styles.window}>
      <Animated.View style={[styles.content, lift]}>{children}</Animated.View>
      {overlay && <View style={styles.overlay}>{overlay}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, overflow: 'hidden' },
  content: { flex: 1 },
  overlay: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
});
