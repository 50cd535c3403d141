import { useEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { fadeAway } from '#/components/motion/fadeAway';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useSheetLife } from '#/components/sheets/useSheetLife';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { isLedAway } from '#/lib/overlayCount';
import { storiesShown } from '#/lib/stories/onShow';
import { notifyStoryClosed } from '#/lib/stories/storyBuses';
import { NATIVE } from '#/platform/motion';
import { useFrameSize, type FrameSize } from '#/platform/window';

const LAYOUT_LIMIT_MS = 500;
const IN_MS = 280;
const OUT_MS = 220;
/** A user who goes on tapping after the last story still means the viewer. */
const TAPS_MS = 150;
const SMALLEST = 0.06;
const WITHOUT_ORIGIN = 0.85;
/** Of its corners, where it doesn't begin as round as an avatar. */
const RADIUS = 40;

interface Options {
  open: boolean;
  onClose: () => void;
  origin: StoryOriginRect | null | undefined;
}

/** The viewer grows out of the avatar that was tapped, and shrinks back into it. */
export function useZoom({ open, onClose, origin }: Options) {
  const frame = useFrameSize();
  const zoom = useAnimatedValue(0);
  const shown = useAnimatedValue(1);
  const [arrived, setArrived] = useState(false);
  if (!open && arrived) setArrived(false);
  /** Starts the viewer's way in; null while none is waiting. */
  const begin = useRef<(() => void) | null>(null);

  const { drawn, place } = useSheetLife({
    open,
    onClose,
    uncoversBar: true,
    enter() {
      zoom.setValue(0);
      shown.setValue(1);
      let first = 0;
      begin.current = () => {
        begin.current = null;
        const way = {
          toValue: 1,
          duration: IN_MS,
          easing: Easing.out(Easing.cubic),
          useNativeDriver: NATIVE,
        };
        first = requestAnimationFrame(() =>
          Animated.timing(zoom, way).start(({ finished }) => finished && setArrived(true)),
        );
      };
      const limit = setTimeout(() => begin.current?.(), LAYOUT_LIMIT_MS);
      return () => {
        begin.current = null;
        clearTimeout(limit);
        cancelAnimationFrame(first);
        zoom.stopAnimation();
      };
    },
    leave(gone) {
      const way = { toValue: 0, duration: OUT_MS, easing: Easing.in(Easing.cubic), useNativeDriver: NATIVE };
      const leaving = isLedAway() ? fadeAway(shown) : Animated.timing(zoom, way);
      let late: ReturnType<typeof setTimeout> | undefined;
      leaving.start(({ finished }) => {
        if (!finished) return;
        late = setTimeout(gone, TAPS_MS);
        notifyStoryClosed();
      });
      return () => {
        leaving.stop();
        clearTimeout(late);
      };
    },
  });

  useEffect(() => (drawn ? storiesShown() : undefined), [drawn]);

  const start = startOf(origin, frame);
  const along = (from: number, to: number) =>
    zoom.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return {
    drawn,
    place,
    /** It has grown to its full size, and may play. */
    arrived: open && arrived,
    onLayout: () => begin.current?.(),
    style: {
      opacity: Animated.multiply(
        shown,
        zoom.interpolate({ inputRange: [0, SMALLEST, 1], outputRange: [0, 1, 1] }),
      ),
      borderRadius: along(start.radius, 0),
      transform: [
        { translateX: along(start.x, 0) },
        { translateY: along(start.y, 0) },
        { scale: along(start.scale, 1) },
      ],
    },
  };
}

/** How far the viewer lies from the middle at first, how large it is, and how round before that. */
export function startOf(origin: StoryOriginRect | null | undefined, { width, height }: FrameSize) {
  if (!origin) return { x: 0, y: 0, scale: WITHOUT_ORIGIN, radius: RADIUS };
  return {
    x: origin.x + origin.width / 2 - width / 2,
    y: origin.y + origin.height / 2 - height / 2,
    scale: Math.max(SMALLEST, Math.min(origin.width, origin.height) / Math.max(width, height)),
    radius: width / 2,
  };
}
