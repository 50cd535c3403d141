import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';

interface Props {
  /** Starts it; turned off again, the content has its own height back. */
  active: boolean;
  delay?: number;
  duration?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Shrinks its content to nothing, so that a list closes the gap of a deleted card. */
export function CollapseOut({ active, delay = 380, duration = 480, style, children }: Props) {
  const natural = useRef(0);
  const [height, setHeight] = useState<Animated.Value | null>(null);

  useEffect(() => {
    if (!active || natural.current === 0) return;
    const shrinking = new Animated.Value(natural.current);
    setHeight(shrinking);
    Animated.timing(shrinking, {
      toValue: 0,
      delay,
      duration,
      easing: Easing.bezier(0.45, 0, 0.15, 1),
      useNativeDriver: false,
    }).start();
    return () => {
      shrinking.stopAnimation();
      setHeight(null);
    };
    // eslint-disable-next-line react-hooks/exhaustive-deps -- a collapse under way keeps its times
  }, [active]);

  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) => {
        if (!active) natural.current = layout.height;
      }}
      style={[style, height && { height, overflow: 'hidden' }]}
    >
      {children}
    </Animated.View>
  );
}
