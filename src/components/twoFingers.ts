import { useEffect, useEffectEvent, useRef } from 'react';
import type { GestureResponderEvent, GestureResponderHandlers } from 'react-native';
import { onWheelPinch } from '#/platform/wheel';
import { frameLeft, frameSize } from '#/platform/window';
import { useCovered } from './overlay/OverlayHost';
import type { Point } from './pointIn';

/** Where the first two fingers are, counted from the top left of the phone frame. */
export interface Fingers {
  /** All that are down. */
  count: number;
  /** Between the two, or the place of a single one. */
  middle: Point;
  /** 1 for a single finger, so that it may always divide. */
  distance: number;
  /** Of the line through both, in radians clockwise. */
  angle: number;
}

export interface FingerGesture {
  /** It begins, or goes on with another number of fingers: what follows counts from here. */
  onBase: (from: Fingers) => void;
  /** As many fingers as in `from`. Angles count on beyond a full turn. */
  onMove: (now: Fingers, from: Fingers) => void;
  /** All fingers have left, or the system has taken the gesture away. */
  onEnd?: () => void;
}

/**
 * Dragging, pinching and turning in one gesture. The returned handlers go on a view, which then takes every touch;
 * spread other `…ShouldSetResponder` after them where only some are meant.
 */
export function useFingers({ onBase, onMove, onEnd }: FingerGesture): GestureResponderHandlers {
  const from = useRef<Fingers | null>(null);
  const angle = useRef(0);
  const begin = (now: Fingers) => {
    from.current = now;
    angle.current = now.angle;
    onBase(now);
  };
  const end = () => {
    if (!from.current) return;
    from.current = null;
    onEnd?.();
  };
  return {
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    // Every finger that comes down counts, also one that takes another's place while the first rests.
    onResponderStart: (event) => begin(fingersOf(event)),
    onResponderMove(event) {
      const now = fingersOf(event);
      if (from.current?.count !== now.count) return begin(now);
      angle.current += shortestTurn(now.angle - angle.current);
      onMove({ ...now, angle: angle.current }, from.current);
    },
    onResponderRelease: end,
    onResponderTerminate: end,
  };
}

const TURNS_END_MS = 200;

/**
 * A mouse and a touchpad pinch, too: as two fingers around the pointer. For what fills the window, as it takes every
 * pinch there until something else lies over it.
 */
export function useWheelPinch(gesture: FingerGesture): void {
  const isCovered = useCovered();
  const base = useEffectEvent(gesture.onBase);
  const move = useEffectEvent(gesture.onMove);
  const end = useEffectEvent(() => gesture.onEnd?.());
  useEffect(() => {
    if (isCovered) return;
    let from: Fingers | null = null;
    let distance = 1;
    let ending: ReturnType<typeof setTimeout> | undefined;
    function finish() {
      from = null;
      end();
    }
    const stop = onWheelPinch(({ x, y, factor }) => {
      if (!from) {
        distance = 1;
        const within = Math.min(frameSize().width, Math.max(0, x - frameLeft()));
        from = { count: 2, middle: { x: within, y }, distance, angle: 0 };
        base(from);
      }
      distance *= factor;
      move({ ...from, distance }, from);
      clearTimeout(ending);
      ending = setTimeout(finish, TURNS_END_MS);
    });
    return () => {
      stop();
      clearTimeout(ending);
    };
  }, [isCovered]);
}

export function fingersOf({ nativeEvent }: GestureResponderEvent): Fingers {
  const touches = nativeEvent.touches?.length > 0 ? nativeEvent.touches : [nativeEvent];
  const [one, two = one] = touches.map(({ pageX, pageY }) => ({ x: pageX - frameLeft(), y: pageY })) as [
    Point,
    Point?,
  ];
  const [dx, dy] = [two.x - one.x, two.y - one.y];
  return {
    count: touches.length,
    middle: { x: (one.x + two.x) / 2, y: (one.y + two.y) / 2 },
    distance: Math.hypot(dx, dy) || 1,
    angle: Math.atan2(dy, dx),
  };
}

/** The same turn within half a circle either way. */
function shortestTurn(turn: number): number {
  return turn - Math.round(turn / (2 * Math.PI)) * 2 * Math.PI;
}
