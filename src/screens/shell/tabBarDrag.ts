import { Animated, Easing } from 'react-native';
import { NATIVE } from '#/platform/motion';

export const SLOTS = 5;

const LIFT_AFTER_MS = 30;
const SETTLE_MS = 350;

export interface TabBubble {
  /** Its left edge. */
  x: Animated.Value;
  /** 0 to 1 while it moves. */
  stretch: Animated.Value;
  /** 0 to 1 while a finger holds it. */
  lift: Animated.Value;
  /** Of one slot; 0 until the bar was laid out. */
  setWidth(width: number): void;
  moveTo(slot: number): void;
  /** `x` is measured from the bar's left edge. */
  touch(x: number, finger: Finger): void;
  drag(finger: Finger): void;
  /** Chooses the slot where the finger is. */
  release(): void;
  cancel(): void;
  /** The returned function lets go of the bar. */
  attach(bar: Bar): () => void;
}

/** On the screen. */
interface Finger {
  pageX: number;
  pageY: number;
}

interface Bar {
  choose: (slot: number) => void;
  /** The bubble runs, or has come to rest. */
  onMoving: (moving: boolean) => void;
}

/** The bubble under the chosen slot: it slides there, or follows the finger. */
export function createTabBubble(): TabBubble {
  const x = new Animated.Value(0);
  const stretch = new Animated.Value(0);
  const lift = new Animated.Value(0);
  let width = 0;
  let last = -1;
  let placed = false;
  let dragging = false;
  let sliding = false;
  /** The finger came down while the bubble was still on its way. */
  let interrupted = false;
  let bar: Bar | null = null;
  let startX = 0;
  let finger: Finger = { pageX: 0, pageY: 0 };
  let target = 0;
  let liftTimer: ReturnType<typeof setTimeout> | undefined;
  let settleTimer: ReturnType<typeof setTimeout> | undefined;

  const slotAt = (position: number) => Math.min(SLOTS - 1, Math.max(0, position));
  const run = (value: Animated.Value, toValue: number, duration: number, easing: (t: number) => number) =>
    Animated.timing(value, { toValue, duration, easing, useNativeDriver: NATIVE });
  const liftTo = (toValue: number, duration: number) =>
    run(lift, toValue, duration, Easing.out(Easing.quad)).start();

  function startDrag() {
    clearTimeout(liftTimer);
    dragging = true;
    liftTo(1, 110);
  }
  function endDrag() {
    clearTimeout(liftTimer);
    if (dragging) liftTo(0, 160);
    dragging = false;
  }

  const bubble: TabBubble = {
    x,
    stretch,
    lift,
    setWidth(next) {
      if (next === width) return;
      width = next;
      // The bubble's place was measured in slots of another width.
      placed = false;
      last = -1;
    },
    moveTo(slot) {
      if (width <= 0 || slot < 0 || slot === last) return;
      const distance = last < 0 ? 1 : Math.max(1, Math.abs(slot - last));
      last = slot;
      if (!placed) {
        placed = true;
        x.setValue(slot * width);
        return;
      }
      const duration = Math.min(340, 200 + 35 * distance);
      bar?.onMoving(true);
      clearTimeout(settleTimer);
      settleTimer = setTimeout(() => bar?.onMoving(false), duration + SETTLE_MS);
      x.stopAnimation();
      stretch.stopAnimation();
      Animated.parallel([
        run(x, slot * width, duration, Easing.bezier(0.25, 1, 0.3, 1)),
        Animated.sequence([
          run(stretch, 1, 0.35 * duration, Easing.out(Easing.quad)),
          run(stretch, 0, Math.max(160, 0.65 * duration), Easing.out(Easing.cubic)),
        ]),
      ]).start(({ finished }) => finished && (sliding = false));
      sliding = true;
    },
    touch(at, down) {
      clearTimeout(liftTimer);
      dragging = false;
      interrupted = sliding;
      startX = at;
      finger = down;
      target = slotAt(Math.floor(at / width));
      x.stopAnimation();
      stretch.stopAnimation();
      liftTimer = setTimeout(startDrag, LIFT_AFTER_MS);
    },
    drag({ pageX, pageY }) {
      const dx = pageX - finger.pageX;
      const dy = pageY - finger.pageY;
      if (!dragging) {
        if (Math.abs(dx) > 3 && Math.abs(dx) >= Math.abs(dy)) startDrag();
        else if (Math.abs(dy) > 10) clearTimeout(liftTimer);
        if (!dragging) return;
      }
      const at = Math.min((SLOTS - 1) * width, Math.max(0, startX + dx - width / 2));
      x.setValue(at);
      target = slotAt(Math.round(at / width));
    },
    release() {
      if (dragging || interrupted) last = -1;
      endDrag();
      bar?.choose(target);
      bubble.moveTo(target);
    },
    cancel() {
      const chosen = last;
      if (dragging || interrupted) last = -1;
      endDrag();
      bubble.moveTo(chosen);
    },
    attach(next) {
      bar = next;
      return () => {
        bar = null;
        clearTimeout(liftTimer);
        clearTimeout(settleTimer);
      };
    },
  };
  return bubble;
}
