import { useEffect, useEffectEvent, useRef, useState, type RefObject } from 'react';
import { Animated, Easing, type View } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { measureInFrame, type ScreenRect } from '../measure';
import { createGrowth, startFrom, type GrowthStart } from './growth';
import { useAnimatedValue } from './useAnimatedValue';

interface Options {
  open: boolean;
  /** What the card grows out of, and what it shrinks back into when that is another place. */
  origin?: ScreenRect | null;
  closeOrigin?: ScreenRect | null;
  /** Asked at closing for where to shrink into now. */
  measureClose?: (answer: (rect: ScreenRect | null) => void) => void;
  /** The card's width at rest, where that isn't its wrapper's. */
  restW?: number;
  onGrown?: () => void;
  onClosed?: () => void;
}

interface Growing {
  /** The caller draws its popup only while this is true. */
  mounted: boolean;
  /** Both for the view that wraps the card, which must not be collapsable. */
  boxRef: RefObject<View | null>;
  onLayout: () => void;
  cardStyle: ReturnType<typeof createGrowth>['style'];
  /** The opacity of the caller's backdrop. */
  backdrop: Animated.Value;
  p: Animated.Value;
}

const LAYOUT_LIMIT_MS = 90;
const SHRINK_LIMIT_MS = 260;
const CLOSED_LIMIT_MS = 700;

/** Grows a card out of a small rectangle on the screen, such as an avatar, and shrinks it back when it closes. */
export function useGrowFromRect(options: Options): Growing {
  const { open, restW } = options;
  const boxRef = useRef<View>(null);
  const [growth] = useState(createGrowth);
  const backdrop = useAnimatedValue(0);
  const [mounted, setMounted] = useState(open);
  if (open && !mounted) setMounted(true);

  const opening = useRef<ScreenRect | null>(null);
  const closing = useRef<ScreenRect | null>(null);
  /** Starts the growth that waits for the card's place; null while none waits. */
  const startGrowing = useRef<((start: GrowthStart) => void) | null>(null);

  const { origin, closeOrigin } = options;
  useEffect(() => {
    if (closeOrigin) closing.current = closeOrigin;
  }, [closeOrigin]);

  const onLayout = () => {
    void measureInFrame(boxRef.current).then((box) => {
      startGrowing.current?.(startFrom(opening.current, box, restW));
    });
  };

  const grow = useEffectEvent(() => {
    opening.current = origin ?? null;
    closing.current = closeOrigin ?? opening.current;
    growth.p.stopAnimation();
    growth.p.setValue(0);
    fade(backdrop, 1, 200);
    startGrowing.current = (start) => {
      startGrowing.current = null;
      growth.from(start);
      const spring = { stiffness: 340, damping: 27, mass: 1, useNativeDriver: NATIVE };
      Animated.spring(growth.p, { toValue: 1, ...spring }).start(
        ({ finished }) => finished && options.onGrown?.(),
      );
    };
    // A card that is still there from before has its layout already.
    if (boxRef.current) onLayout();
    const limit = setTimeout(() => startGrowing.current?.(startFrom(null, null)), LAYOUT_LIMIT_MS);
    return () => {
      clearTimeout(limit);
      startGrowing.current = null;
    };
  });

  const shrink = useEffectEvent(() => {
    let current = true;
    let shrinking = false;
    const finish = () => {
      if (!current) return;
      current = false;
      setMounted(false);
      options.onClosed?.();
    };
    const start = (from: GrowthStart) => {
      if (!current || shrinking) return;
      shrinking = true;
      growth.from(from);
      const easing = Easing.bezier(0.4, 0, 0.2, 1);
      Animated.timing(growth.p, { toValue: 0, duration: 260, easing, useNativeDriver: NATIVE }).start(finish);
      fade(backdrop, 0, 220);
    };
    const into = (fresh: ScreenRect | null) => {
      const target = isOnScreen(fresh) ? fresh : (closing.current ?? opening.current);
      void measureInFrame(boxRef.current).then((box) => start(startFrom(target, box, restW)));
    };
    if (options.measureClose) options.measureClose(into);
    else into(null);
    const limits = [
      setTimeout(() => start(startFrom(null, null)), SHRINK_LIMIT_MS),
      setTimeout(finish, CLOSED_LIMIT_MS),
    ];
    return () => {
      current = false;
      limits.forEach(clearTimeout);
    };
  });

  useEffect(() => {
    if (open) return grow();
    return mounted ? shrink() : undefined;
  }, [open, mounted]);

  return { mounted, boxRef, onLayout, cardStyle: growth.style, backdrop, p: growth.p };
}

/** A view that has left the screen measures as nothing, or at the very corner. */
function isOnScreen(rect: ScreenRect | null): boolean {
  return !!rect && rect.w > 0 && rect.h > 0 && (rect.x > 0 || rect.y > 0);
}

function fade(value: Animated.Value, toValue: number, duration: number): void {
  Animated.timing(value, { toValue, duration, useNativeDriver: NATIVE }).start();
}
