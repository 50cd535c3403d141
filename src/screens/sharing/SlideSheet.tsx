import { useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { SheetUp } from '#/components/motion/cardLift';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { AppModal } from '#/components/overlay/AppModal';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';

interface Props {
  open: boolean;
  onClose: () => void;
  /** A share of the window's height, or at most so much of it. */
  height?: number;
  maxHeight?: number;
  /** Opacity of the black behind it. */
  scrim: number;
  corner: number;
  /** In ms. */
  opens: number;
  closes: number;
  /** The sheet waits for it before it moves. `up` goes from 0 to 1 as the sheet of that height comes into sight. */
  prepare?: (up: SheetUp) => Promise<void>;
  children: ReactNode;
}

const EASE = { easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };

/** A sheet that slides up with its scrim and stands on the keyboard. */
export function SlideSheet({ open, onClose, ...rest }: Props) {
  const [drawn, setDrawn] = useState(open);
  if (open && !drawn) setDrawn(true);
  return (
    <AppModal visible={drawn} transparent statusBarTranslucent onRequestClose={onClose}>
      <Sliding open={open} onClose={onClose} onGone={() => setDrawn(false)} {...rest} />
    </AppModal>
  );
}

function Sliding({ open, onClose, onGone, children, ...look }: Props & { onGone: () => void }) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const frame = useFrameSize();
  const [away, shade] = [useAnimatedValue(1), useAnimatedValue(0)];
  const { height, maxHeight = 1, opens, closes, prepare } = look;
  const way = frame.height + 100;

  const up = () => {
    const inputRange = [0, ((height ?? maxHeight) * frame.height) / way];
    return away.interpolate({ inputRange, outputRange: [1, 0], extrapolate: 'clamp' });
  };
  const move = useEffectEvent((isOpen: boolean) => {
    const slide = { toValue: isOpen ? 0 : 1, duration: isOpen ? opens : closes, ...EASE };
    const fade = { toValue: isOpen ? 1 : 0, duration: isOpen ? 180 : 160, useNativeDriver: NATIVE };
    let wanted = true;
    const run = Animated.parallel([Animated.timing(away, slide), Animated.timing(shade, fade)]);
    const start = () => {
      if (wanted) run.start(({ finished }) => finished && !isOpen && onGone());
    };
    const request = requestAnimationFrame(() => {
      if (isOpen && prepare) void prepare(up()).then(start, start);
      else start();
    });
    return () => {
      wanted = false;
      cancelAnimationFrame(request);
    };
  });
  useEffect(() => move(open), [open]);
  // One that is taken off the page while it is up leaves nothing lifted.
  useEffect(() => () => away.setValue(1), [away]);

  const translateY = away.interpolate({ inputRange: [0, 1], outputRange: [0, way] });
  const room = frame.height - keyboard - insets.top - 8;
  return (
    <View style={[styles.layer, { paddingBottom: keyboard }]}>
      <Animated.View
        style={[StyleSheet.absoluteFill, styles.scrim, { opacity: Animated.multiply(shade, look.scrim) }]}
      >
        <Touchable label="Close" pressedOpacity={1} around onPress={onClose} style={styles.fill} />
      </Animated.View>
      <Animated.View
        style={[
          {
            height: height && Math.min(height * frame.height, room),
            maxHeight: Math.min(maxHeight * frame.height, room),
            paddingBottom: (keyboard > 0 ? 0 : insets.bottom) + 14,
            borderTopLeftRadius: look.corner,
            borderTopRightRadius: look.corner,
            backgroundColor: theme.bg,
            borderColor: theme.hairline,
          },
          styles.edge,
          { transform: [{ translateY }] },
        ]}
      >
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end' },
  fill: { flex: 1 },
  edge: { borderWidth: 1, borderBottomWidth: 0, marginHorizontal: -1 },
  scrim: { backgroundColor: '#000000' },
});
