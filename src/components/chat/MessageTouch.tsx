import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
  type ReactNode,
} from 'react';
import {
  Pressable,
  type GestureResponderEvent,
  type StyleProp,
  type View,
  type ViewStyle,
} from 'react-native';
import { createTapGate } from '#/lib/chat/tapGate';
import { tappedAt } from '#/lib/doubleTap';
import { isWithin } from '#/lib/isWithin';
import { isFromKeys } from '#/platform/keys';
import { measureInFrame, type ScreenRect } from '../measure';
import { opensMenu } from '../opensMenu';
import { Touchable, type TouchableProps } from '../Touchable';
import { useLatest } from '../useLatest';

type Tap = (event: GestureResponderEvent, action?: () => void) => void;

const TapContext = createContext<Tap | null>(null);
const LongPressContext = createContext<(() => void) | undefined>(undefined);

interface Props {
  /** For screen readers: who wrote it, and what. */
  label: string;
  /** Nothing inside is pressed by itself, and the label says all of it. */
  whole?: boolean;
  onDoubleTap?: () => void;
  /** Where the message stands. */
  onLongPress: (rect: ScreenRect | null) => void;
  /** How long a press is a long one, in ms. */
  delay?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export const LONG_PRESS_MS = 280;
const STEADY = 10;
const JUST_NOW_MS = 100;

/** The touches of one message or comment: a double tap likes it, a long press opens what can be done with it. */
export function MessageTouch({
  label,
  whole = false,
  onDoubleTap,
  onLongPress,
  delay = LONG_PRESS_MS,
  style,
  children,
}: Props) {
  const view = useRef<View>(null);
  const gate = useRef<ReturnType<typeof createTapGate>>(null);
  const double = useEffectEvent(() => onDoubleTap?.());
  useEffect(() => {
    const made = createTapGate(() => double());
    gate.current = made;
    return made.end;
  }, []);
  const tap = useCallback<Tap>((event, action) => gate.current?.tap(action, tappedAt(event)), []);
  const finger = useRef({ x: 0, y: 0, leftAt: 0 });
  const left = () => void (finger.current.leftAt = Date.now());
  const open = () => void measureInFrame(view.current).then(onLongPress);
  // A busy phone tells of a swipe only with its next frame: that was no long press.
  const longPress = useLatest(() =>
    requestAnimationFrame(() => !isWithin(JUST_NOW_MS, finger.current.leftAt) && open()),
  );
  return (
    <Pressable
      ref={view}
      role={whole ? 'button' : 'group'}
      accessibilityLabel={label}
      delayLongPress={delay}
      // Enter and screen readers can't hold the message: their press opens what a long one opens.
      onPress={(event) => (isFromKeys(event) ? open() : tap(event))}
      {...opensMenu(longPress)}
      onTouchStart={(event) => (finger.current = { ...pointOf(event), leftAt: 0 })}
      onTouchMove={(event) => {
        const { x, y } = pointOf(event);
        if (Math.hypot(x - finger.current.x, y - finger.current.y) > STEADY) left();
      }}
      onTouchEnd={left}
      style={style}
    >
      <TapContext value={tap}>
        <LongPressContext value={longPress}>{children}</LongPressContext>
      </TapContext>
    </Pressable>
  );
}

function pointOf({ nativeEvent: { touches } }: GestureResponderEvent): { x: number; y: number } {
  const [finger] = touches;
  return { x: finger?.pageX ?? 0, y: finger?.pageY ?? 0 };
}

/** What a link or a control inside a message does when it is held: the same as the message. */
export function useMessageLongPress(): (() => void) | undefined {
  return useContext(LongPressContext);
}

/** A control inside a message: its own tap waits for a second one, which likes the message instead. */
export function GatedPress({ onPress, ...rest }: Omit<TouchableProps, 'onPress'> & { onPress: () => void }) {
  const tap = useContext(TapContext);
  return (
    <Touchable
      delayLongPress={LONG_PRESS_MS}
      onLongPress={useMessageLongPress()}
      {...rest}
      onPress={(event) => (tap ? tap(event, onPress) : onPress())}
    />
  );
}
