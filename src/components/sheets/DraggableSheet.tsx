import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, View, type GestureResponderEvent, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLayerBack } from '#/lib/backLayers';
import { retainOverlay } from '#/lib/overlayCount';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { useKeyboardHeight } from '../page/keyboard';
import { useCloseLayer } from '../page/openPages';
import type { SheetUp } from '../motion/cardLift';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { WindowLayer } from '../overlay/AppModal';
import { Backdrop } from '../overlay/Backdrop';
import { useTheme } from '../theme';
import { dragSpeed, endOfDrag, type DragMoment } from './dragRules';

interface Props {
  open: boolean;
  /** The user closed the sheet, and it has gone. */
  onClose?: () => void;
  /** It begins to open; `up` goes from 0 to 1 with it, and follows the finger that drags it down. */
  onOpening?: (up: SheetUp) => void;
  /** It begins to close, whoever closed it. */
  onClosing?: () => void;
  /** The heights at which it opens and to which it can be dragged, as shares of the window's. */
  partial?: number;
  full?: number;
  /** Stands on the keyboard while that is up. */
  keyboardAware?: boolean;
  /** The scrim's opacity in the dark theme. */
  scrim?: number;
  children?: ReactNode;
  /** In place of `children`. */
  renderContent?: () => ReactNode;
}

/** "leaving": the user closed it. "closing": `open` turned false. Neither takes touches or follows a finger. */
type Phase = 'closed' | 'open' | 'leaving' | 'closing';

const FAINT = 0.2;
const MOVE = { duration: 260, easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };

/** A bottom sheet that is dragged by its top edge between two heights, or away. */
export function DraggableSheet({
  open,
  onClose,
  onOpening,
  onClosing,
  partial = 0.58,
  full = 0.92,
  keyboardAware = false,
  scrim = 0.6,
  children,
  renderContent,
}: Props) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const windowHeight = useFrameSize().height;
  const partialHeight = Math.round(windowHeight * partial);
  const fullHeight = Math.round(windowHeight * full);
  const shown = useAnimatedValue(0);
  const darkness = useAnimatedValue(0);

  const [wasOpen, setWasOpen] = useState(false);
  const [phase, setPhase] = useState<Phase>('closed');
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setPhase('open');
    else if (phase === 'open') setPhase('closing');
  }
  const isOpen = phase === 'open';
  const isDrawn = phase !== 'closed';
  const leave = () => setPhase((now) => (now === 'open' ? 'leaving' : now));

  const place = useLayerBack(isOpen, leave);
  useCloseLayer(isOpen, leave);
  useEffect(() => (isDrawn ? retainOverlay() : undefined), [isDrawn]);

  // An owner who has closed it meanwhile may have opened something else in its place.
  const gone = useEffectEvent(() => open && onClose?.());
  const move = useEffectEvent((to: Phase) => {
    const run = Animated.parallel(
      [
        Animated.timing(shown, { ...MOVE, toValue: to === 'open' ? partialHeight : 0 }),
        Animated.timing(darkness, { toValue: to === 'open' ? 1 : 0, duration: 180, useNativeDriver: NATIVE }),
      ],
      // A finger that stops the sheet on its way up leaves the scrim to darken.
      { stopTogether: false },
    );
    if (to === 'open') {
      shown.setValue(0);
      darkness.setValue(0);
      onOpening?.(
        shown.interpolate({ inputRange: [0, partialHeight], outputRange: [0, 1], extrapolate: 'clamp' }),
      );
      const frame = requestAnimationFrame(() => run.start());
      return () => cancelAnimationFrame(frame);
    }
    onClosing?.();
    run.start(({ finished }) => {
      if (!finished) return;
      setPhase('closed');
      if (to === 'leaving') gone();
    });
    return () => run.stop();
  });
  useEffect(() => (phase === 'closed' ? undefined : move(phase)), [phase]);
  // One that is taken off the page while it is up leaves nothing lifted.
  useEffect(() => () => shown.setValue(0), [shown]);

  const drag = useDrag(isOpen, shown, fullHeight, (speed, height) => {
    const end = endOfDrag(speed, height, partialHeight);
    if (end === 'closed') return leave();
    Animated.timing(shown, { ...MOVE, toValue: end === 'full' ? fullHeight : partialHeight }).start();
  });
  if (!isDrawn) return null;

  const lift = keyboardAware && keyboard > 0 ? keyboard + insets.bottom : 0;
  const room = windowHeight - lift - insets.top - 8;
  const down = shown.interpolate({
    inputRange: [0, fullHeight],
    outputRange: [fullHeight, 0],
    extrapolate: 'clamp',
  });
  const opacity = Animated.multiply(darkness, theme.isDark ? scrim : scrim * 0.55);
  return (
    <WindowLayer place={place} open={isOpen}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.scrim, { opacity }]}>
        <Backdrop onPress={leave} />
      </Animated.View>
      <Animated.View
        style={[
          styles.sheet,
          { bottom: lift, height: lift > 0 ? Math.min(fullHeight, room) : fullHeight },
          { transform: [{ translateY: down }] },
        ]}
      >
        <View
          style={[
            styles.panel,
            { backgroundColor: theme.sheet },
            // Over a page that stays bright the sheet needs an edge: cards may have the same colour.
            scrim < FAINT && [styles.edge, { borderColor: theme.hairline }],
          ]}
        >
          <View style={styles.handle} testID="sheet-handle" {...drag} />
          <View style={styles.content}>{renderContent ? renderContent() : children}</View>
        </View>
        <View style={[styles.below, { backgroundColor: theme.sheet }]} />
      </Animated.View>
    </WindowLayer>
  );
}

/** Moves the shown height with the finger, and tells how fast and at which height it let go. */
function useDrag(
  open: boolean,
  shown: Animated.Value,
  fullHeight: number,
  released: (speed: number, height: number) => void,
): ViewProps {
  const height = useRef(0);
  const drag = useRef<{ startHeight: number; trail: [DragMoment, ...DragMoment[]] } | null>(null);
  useEffect(() => {
    const listener = shown.addListener(({ value }) => {
      height.current = value;
    });
    return () => shown.removeListener(listener);
  }, [shown]);
  // A sheet that closes has let go of the finger.
  useLayoutEffect(() => {
    if (!open) drag.current = null;
  }, [open]);

  const end = () => {
    if (drag.current) released(dragSpeed(drag.current.trail, Date.now()), height.current);
    drag.current = null;
  };
  return {
    onStartShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant({ nativeEvent }: GestureResponderEvent) {
      shown.stopAnimation();
      drag.current = { startHeight: height.current, trail: [{ y: nativeEvent.pageY, at: Date.now() }] };
      // Keeps native views, such as a scroll view around the sheet, from taking the gesture.
      return true;
    },
    onResponderMove({ nativeEvent }) {
      if (!drag.current) return;
      const { startHeight, trail } = drag.current;
      trail.push({ y: nativeEvent.pageY, at: Date.now() });
      shown.setValue(Math.max(0, Math.min(fullHeight, startHeight - (nativeEvent.pageY - trail[0].y))));
    },
    onResponderRelease: end,
    onResponderTerminate: end,
  };
}

const styles = StyleSheet.create({
  scrim: { backgroundColor: '#000000' },
  sheet: { position: 'absolute', left: 0, right: 0 },
  edge: { borderWidth: 1, borderBottomWidth: 0, marginHorizontal: -1 },
  panel: { flex: 1, borderTopLeftRadius: 28, borderTopRightRadius: 28, overflow: 'hidden' },
  // A mouse that drags it would otherwise select the texts below.
  handle: { height: 21, userSelect: 'none' },
  content: { flex: 1 },
  // Nothing shows beneath the panel while it moves.
  below: { position: 'absolute', left: 0, right: 0, top: '100%', height: 900 },
});
