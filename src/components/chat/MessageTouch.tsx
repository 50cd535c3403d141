import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
  type ReactNode,
} from 'react';
import { Pressable, type StyleProp, type View, type ViewStyle } from 'react-native';
import { createTapGate } from '#/lib/chat/tapGate';
import { measureInFrame, type ScreenRect } from '../measure';
import { Touchable, type TouchableProps } from '../Touchable';

type Tap = (action?: () => void) => void;

const TapContext = createContext<Tap | null>(null);
const LongPressContext = createContext<(() => void) | undefined>(undefined);

interface Props {
  onDoubleTap: () => void;
  /** Where the message stands. */
  onLongPress: (rect: ScreenRect | null) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export const LONG_PRESS_MS = 280;

/** The touches of one message: a double tap likes it, a long press opens what can be done with it. */
export function MessageTouch({ onDoubleTap, onLongPress, style, children }: Props) {
  const view = useRef<View>(null);
  const gate = useRef<ReturnType<typeof createTapGate>>(null);
  const double = useEffectEvent(onDoubleTap);
  useEffect(() => {
    const made = createTapGate(() => double());
    gate.current = made;
    return made.end;
  }, []);
  const tap = useCallback<Tap>((action) => gate.current?.tap(action), []);
  const longPress = useLatest(() => void measureInFrame(view.current).then(onLongPress));
  return (
    <Pressable
      ref={view}
      accessibilityRole="none"
      delayLongPress={LONG_PRESS_MS}
      onPress={() => tap()}
      onLongPress={longPress}
      style={style}
      // The right button of a mouse, and the menu key.
      {...{
        onContextMenu(event: { preventDefault(): void }) {
          event.preventDefault();
          longPress();
        },
      }}
    >
      <TapContext value={tap}>
        <LongPressContext value={longPress}>{children}</LongPressContext>
      </TapContext>
    </Pressable>
  );
}

/** The same function for ever, which runs what was given last. */
function useLatest(run: () => void): () => void {
  const latest = useRef(run);
  useEffect(() => {
    latest.current = run;
  });
  return useCallback(() => latest.current(), []);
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
      onPress={() => (tap ? tap(onPress) : onPress())}
    />
  );
}
