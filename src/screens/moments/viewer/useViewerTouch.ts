import { useRef } from 'react';
import { Animated, Easing, type GestureResponderEvent, type GestureResponderHandlers } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { Point } from '#/components/pointIn';
import { fingersOf, useWheelPinch, type Fingers } from '#/components/twoFingers';
import { NATIVE } from '#/platform/motion';

interface Owner {
  /** Photos are pinched and moved about; videos aren't. */
  zooms: boolean;
  onTap: (at: Point, event: GestureResponderEvent) => void;
  /** Thrown away, upwards or downwards. */
  onThrow: () => void;
}

interface Hold {
  from: Fingers;
  /** Where the photo stood when the fingers were at `from`. */
  zoom: number;
  x: number;
  y: number;
  /** Where the drag began; moved along when a finger joins or leaves. */
  first: Point;
  moved: number;
  /** Two fingers came down together, or a second one on a photo. */
  pinched: boolean;
  last: { y: number; at: number };
  /** Points a millisecond. */
  speed: number;
}

const MOST_ZOOM = 4;
const within = (zoom: number) => Math.max(1, Math.min(MOST_ZOOM, zoom));
const PANS_FROM = 1.02;
const KEEPS_FROM = 1.05;
const TAP_PX = 8;
const THROW = { px: 110, speed: 0.9 };
const CLOSE_MS = 230;

/** Dragging, zooming and tapping in the full-screen viewer. Nothing is drawn anew while fingers move. */
export function useViewerTouch({ zooms, onTap, onThrow }: Owner) {
  const drag = useAnimatedValue(0);
  const zoom = useAnimatedValue(1);
  const panX = useAnimatedValue(0);
  const panY = useAnimatedValue(0);
  const now = useRef({ zoom: 1, x: 0, y: 0 });
  const hold = useRef<Hold | null>(null);

  function place(next: Partial<(typeof now)['current']>) {
    Object.assign(now.current, next);
    zoom.setValue(now.current.zoom);
    panX.setValue(now.current.x);
    panY.setValue(now.current.y);
  }

  function unzoom() {
    now.current = { zoom: 1, x: 0, y: 0 };
    const back = (value: Animated.Value, toValue: number) =>
      Animated.spring(value, { toValue, friction: 7, useNativeDriver: NATIVE });
    Animated.parallel([back(zoom, 1), back(panX, 0), back(panY, 0)]).start();
  }

  const startZoom = useRef(1);
  useWheelPinch({
    onBase: () => void (startZoom.current = now.current.zoom),
    onMove: ({ distance }) => zooms && place({ zoom: within(startZoom.current * distance) }),
    onEnd: () => now.current.zoom < KEEPS_FROM && unzoom(),
  });

  const dropBack = () => Animated.spring(drag, { toValue: 0, friction: 8, useNativeDriver: NATIVE }).start();

  function begin(event: GestureResponderEvent) {
    const from = fingersOf(event);
    const held = hold.current;
    const jump = held ? from.middle.y - held.last.y : 0;
    hold.current = {
      from,
      ...now.current,
      first: held ? { ...held.first, y: held.first.y + jump } : from.middle,
      moved: held?.moved ?? 0,
      pinched: held?.pinched === true || (from.count > 1 && (zooms || (held?.moved ?? 0) < TAP_PX)),
      last: { y: from.middle.y, at: event.nativeEvent.timestamp },
      speed: 0,
    };
  }

  function move(event: GestureResponderEvent) {
    const held = hold.current;
    const at = fingersOf(event);
    if (!held) return;
    // A finger has come or gone: movements count from here.
    if (at.count !== held.from.count) return begin(event);
    const [dx, dy] = [at.middle.x - held.from.middle.x, at.middle.y - held.from.middle.y];
    held.moved = Math.max(held.moved, Math.abs(dx), Math.abs(dy));
    const since = event.nativeEvent.timestamp - held.last.at;
    if (since > 0) held.speed = (at.middle.y - held.last.y) / since;
    held.last = { y: at.middle.y, at: event.nativeEvent.timestamp };
    if (zooms && at.count > 1) {
      place({ zoom: within((held.zoom * at.distance) / held.from.distance) });
    } else if (now.current.zoom > PANS_FROM) {
      place({ x: held.x + dx / now.current.zoom, y: held.y + dy / now.current.zoom });
    } else if (!held.pinched) drag.setValue(at.middle.y - held.first.y);
  }

  function release(event: GestureResponderEvent) {
    const held = hold.current;
    hold.current = null;
    if (!held) return;
    if (!held.pinched && held.moved < TAP_PX) {
      drag.setValue(0);
      return onTap(held.first, event);
    }
    if (!held.pinched && now.current.zoom <= PANS_FROM) {
      const far = Math.abs(held.last.y - held.first.y) > THROW.px;
      return far || Math.abs(held.speed) > THROW.speed ? onThrow() : dropBack();
    }
    dropBack();
    if (now.current.zoom < KEEPS_FROM) unzoom();
  }

  const handlers: GestureResponderHandlers = {
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderStart: begin,
    onResponderMove: move,
    onResponderRelease: release,
    onResponderTerminate() {
      hold.current = null;
      dropBack();
    },
  };
  return {
    drag,
    zoom,
    panX,
    panY,
    handlers,
    unzoom,
    isZoomed: () => now.current.zoom > PANS_FROM,
    /** Back to where it stood, as the viewer closes. */
    rest() {
      const to = (value: Animated.Value, toValue: number, easing: (t: number) => number) =>
        Animated.timing(value, { toValue, duration: CLOSE_MS, easing, useNativeDriver: NATIVE });
      const even = Easing.inOut(Easing.ease);
      Animated.parallel([
        to(drag, 0, Easing.in(Easing.cubic)),
        to(zoom, 1, even),
        to(panX, 0, even),
        to(panY, 0, even),
      ]).start();
    },
  };
}
