import { useCallback, useEffect, useMemo, useRef } from 'react';
import { Animated, type View } from 'react-native';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { onStoryClosed } from '#/lib/stories/storyBuses';
import { NATIVE } from '#/platform/motion';
import { measureInFrame } from '../measure';
import { useAnimatedValue } from '../motion/useAnimatedValue';

/** For the picture that opens stories: it is measured when tapped, and pops when the story viewer has closed. */
export function useStoryPop() {
  const ref = useRef<View>(null);
  const armed = useRef(false);
  const pop = useAnimatedValue(0);

  useEffect(
    () =>
      onStoryClosed(() => {
        if (!armed.current) return;
        armed.current = false;
        pop.setValue(0);
        Animated.spring(pop, {
          toValue: 1,
          stiffness: 320,
          damping: 9,
          mass: 0.7,
          useNativeDriver: NATIVE,
        }).start(({ finished }) => finished && pop.setValue(0));
      }),
    [pop],
  );

  const measure = useCallback((measured: (rect: StoryOriginRect | null) => void) => {
    armed.current = true;
    void measureInFrame(ref.current).then((rect) =>
      measured(rect && { x: rect.x, y: rect.y, width: rect.w, height: rect.h }),
    );
  }, []);
  const style = useMemo(
    () => ({
      transform: [{ scale: pop.interpolate({ inputRange: [0, 0.5, 1], outputRange: [1, 1.22, 1] }) }],
    }),
    [pop],
  );
  return { ref, style, measure };
}
