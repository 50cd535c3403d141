import { useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Animated,
  type ColorValue,
  Easing,
  Pressable,
  type RefreshControlProps,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';

/** How far the spinner must come down before letting go refreshes. */
const ENOUGH = 64;
const FARTHEST = 96;
/** The spinner follows the finger at this part of its way. */
const FOLLOWS = 0.5;
/** Movement below this is still a tap. */
const SLOP = 8;
const DISC = 40;
const SHADOW = '0 2px 6px rgba(0,0,0,0.3)';

/** Browsers have no such control. The scroll view hands itself over as the children. */
export function PullRefresh({
  refreshing,
  onRefresh,
  colors,
  progressBackgroundColor,
  children,
}: RefreshControlProps) {
  const box = useRef<View>(null);
  const [pull] = useState(() => new Animated.Value(0));
  const [pulls, setPulls] = useState(0);
  const latest = useRef({ refreshing, onRefresh });
  useEffect(() => {
    latest.current = { refreshing, onRefresh };
  });

  useEffect(() => {
    const element = box.current as unknown as HTMLElement;
    return followPulls(element, {
      allowed: () => !latest.current.refreshing,
      moved: (distance) => pull.setValue(Math.min(FARTHEST, distance * FOLLOWS)),
      released(distance) {
        if (distance * FOLLOWS >= ENOUGH) latest.current.onRefresh?.();
        setPulls((count) => count + 1);
      },
    });
  }, [pull]);
  useEffect(() => {
    const toValue = refreshing ? ENOUGH : 0;
    Animated.timing(pull, {
      toValue,
      duration: 200,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    }).start();
  }, [refreshing, pulls, pull]);

  const comesDown = {
    opacity: pull.interpolate({ inputRange: [0, ENOUGH / 2], outputRange: [0, 1], extrapolate: 'clamp' }),
    transform: [
      { translateY: Animated.subtract(pull, DISC) },
      { rotate: pull.interpolate({ inputRange: [0, FARTHEST], outputRange: ['0deg', '270deg'] }) },
    ],
  };
  const [color] = colors ?? [];
  const ground = { backgroundColor: progressBackgroundColor ?? '#ffffff' };
  return (
    <View ref={box} style={styles.box}>
      <RefreshButton color={color} ground={ground} hidden={refreshing} onPress={() => onRefresh?.()} />
      {children}
      <Animated.View aria-hidden={!refreshing} style={[styles.disc, ground, comesDown]}>
        <ActivityIndicator animating={refreshing} hidesWhenStopped={false} color={color} size={22} />
      </Animated.View>
    </View>
  );
}

interface ButtonProps {
  color?: ColorValue;
  ground: ViewStyle;
  /** The spinner stands in its place. */
  hidden: boolean;
  onPress: () => void;
}

/** For keys and screen readers, which can't pull: before the list, and seen only while it has the focus. */
function RefreshButton({ color, ground, hidden, onPress }: ButtonProps) {
  const button = useRef<View>(null);
  const [focused, setFocused] = useState(false);
  function press() {
    if (hidden) return;
    const list = (button.current as unknown as HTMLElement).nextElementSibling;
    list?.scrollTo(0, 0);
    onPress();
  }
  return (
    <Pressable
      ref={button}
      accessibilityRole="button"
      onPress={press}
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
      style={[styles.button, ground, (hidden || !focused) && styles.unseen]}
    >
      <Text style={[styles.text, { color }]}>Refresh</Text>
    </Pressable>
  );
}

interface PullEvents {
  allowed: () => boolean;
  moved: (distance: number) => void;
  released: (distance: number) => void;
}

/** Watches fingers and the mouse for a pull that begins at the top of everything that scrolls below them. */
function followPulls(box: HTMLElement, { allowed, moved, released }: PullEvents): () => void {
  let start: { x: number; y: number } | null = null;
  let distance = 0;

  function begin(x: number, y: number, target: EventTarget | null) {
    distance = 0;
    start = allowed() && isAtTop(target, box) ? { x, y } : null;
  }
  /** Answers whether the movement belongs to the pull, and so to nothing else. */
  function move(x: number, y: number): boolean {
    if (!start) return false;
    const down = y - start.y;
    if (distance === 0) {
      const across = Math.abs(x - start.x);
      if (Math.hypot(across, down) < SLOP) return false;
      if (down < across) {
        start = null;
        return false;
      }
    }
    distance = Math.max(1, down);
    moved(distance);
    return true;
  }
  function end(letGo = true) {
    start = null;
    if (distance > 0) released(letGo ? distance : 0);
    distance = 0;
  }

  const watching = new AbortController();
  const { signal } = watching;
  box.addEventListener(
    'touchstart',
    ({ touches, target }) => touches[0] && begin(touches[0].clientX, touches[0].clientY, target),
    { signal, passive: true },
  );
  box.addEventListener(
    'touchmove',
    (event) => {
      const finger = event.touches[0];
      if (finger && move(finger.clientX, finger.clientY) && event.cancelable) event.preventDefault();
    },
    { signal, passive: false },
  );
  box.addEventListener('touchend', () => end(), { signal });
  box.addEventListener('touchcancel', () => end(false), { signal });

  box.addEventListener(
    'mousedown',
    ({ button, clientX, clientY, target }) => button === 0 && begin(clientX, clientY, target),
    { signal },
  );
  window.addEventListener(
    'mousemove',
    ({ buttons, clientX, clientY }) => {
      // A button let go over a scroll bar or outside the window tells nobody.
      if (buttons === 0) return end(false);
      // The mouse would mark the text that it is dragged over.
      if (move(clientX, clientY)) window.getSelection()?.removeAllRanges();
    },
    { signal },
  );
  window.addEventListener(
    'mouseup',
    () => {
      if (distance > 0) swallowClick();
      end();
    },
    { signal },
  );
  return () => watching.abort();
}

function isAtTop(target: EventTarget | null, box: HTMLElement): boolean {
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return false;
  for (let element = target as Element | null; element && element !== box; element = element.parentElement) {
    if (element.scrollTop > 0) return false;
  }
  return true;
}

/** Letting go of the mouse after a pull would press what lies under it. */
function swallowClick() {
  const swallow = (event: Event) => event.stopPropagation();
  window.addEventListener('click', swallow, { capture: true, once: true });
  setTimeout(() => window.removeEventListener('click', swallow, { capture: true }), 0);
}

const styles = StyleSheet.create({
  box: { flex: 1, overflow: 'hidden' },
  button: {
    position: 'absolute',
    top: 8,
    alignSelf: 'center',
    zIndex: 1,
    height: 40,
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: 20,
    boxShadow: SHADOW,
  },
  unseen: { opacity: 0, pointerEvents: 'none' },
  text: { fontSize: 14.5, fontWeight: '700' },
  disc: {
    position: 'absolute',
    top: 0,
    alignSelf: 'center',
    width: DISC,
    height: DISC,
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: SHADOW,
    pointerEvents: 'none',
  },
});

export const refreshesUpwards = false;
