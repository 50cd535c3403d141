/*
 * Draws a small menu at a touch point, above a scrim, and scales it up from there and back down
 * again. `placeMenu` works out its side, size and origin from the window and the insets, while
 * `useSheetLife` decides how long it is drawn and starts `enter` and `leave`. Scrim, scale and
 * opacities all follow the one value `growth`, so they stay in step when closing interrupts
 * opening. The caller owns `open`: a press on the scrim calls `onClose`, and the menu begins to
 * shrink once `open` has turned false.
 */
import type { ReactNode } from 'react';
import { Animated, ScrollView, StyleSheet, Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { TouchAnchor } from '#/lib/touchAnchor';
import { fadeEndsDown } from '#/platform/fadedEnds';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { WindowLayer } from '../overlay/AppModal';
import { Backdrop } from '../overlay/Backdrop';
import { useTheme } from '../theme';
import { MENU_OVER, placeMenu } from './menuPlace';
import { useSheetLife } from './useSheetLife';

interface Props {
  open: boolean;
  /** The scrim or the back button was pressed; the caller sets `open` to false. */
  onClose?: () => void;
  /**
   * Without one no heading is drawn, and the layer is labelled "Menu" instead.
   */
  title?: string;
  /** Where the finger is. */
  anchor: TouchAnchor;
  children?: ReactNode;
}

/** A small menu that grows out of the finger. */
export function MenuPop({ open, onClose, title = '', anchor, children }: Props) {
  const theme = useTheme();
  const place = placeMenu(anchor, useFrameSize(), useSafeAreaInsets());
  const growth = useAnimatedValue(0);
  const { drawn, place: backPlace } = useSheetLife({
    open,
    onClose,
    enter() {
      // A menu that reopens while it still shrinks grows from the start again, not from the size
      // it had reached.
      growth.setValue(0);
      // Damping is about 0.8 of the critical value (30 against 2 × √(460 × 0.75) ≈ 37), so the
      // menu grows slightly past its full size before it settles.
      const spring = { stiffness: 460, damping: 30, mass: 0.75 };
      const growing = Animated.spring(growth, { toValue: 1, ...spring, useNativeDriver: NATIVE });
      growing.start();
      return () => growing.stop();
    },
    leave(gone) {
      const shrinking = Animated.timing(growth, { toValue: 0, duration: 110, useNativeDriver: NATIVE });
      // Stopping the animation calls this too, with `finished` false, and a menu that reopens must
      // not count as gone.
      shrinking.start(({ finished }) => finished && gone());
      // Twice the animation's length: the menu goes even if the end of the animation is never
      // reported.
      const limit = setTimeout(gone, 220);
      return () => {
        clearTimeout(limit);
        shrinking.stop();
      };
    },
  });
  // Stands below the hooks, which have to run in each render. `drawn` outlasts `open` by the
  // closing animation.
  if (!drawn) return null;

  const { isDark } = theme;
  // The card is fixed by the edge nearer the finger. With a finger at y 200 in a window 800 high
  // it opens downward from 182, and the origin 18 below that edge is the finger's height again.
  const up = place.opens === 'up';
  // Clamped, so that the spring's overshoot moves the scale alone. The ranges set an order: at 0.2
  // the card is opaque while its content, which begins at 0.45, is still invisible.
  const over = (inputRange: number[], outputRange: number[]) =>
    growth.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });
  return (
    <WindowLayer label={title ? '' : 'Menu'} place={backPlace} open={open}>
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          {
            backgroundColor: isDark ? 'rgba(0,0,0,0.32)' : 'rgba(0,0,0,0.14)',
            opacity: over([0, 1], [0, 1]),
          },
        ]}
      >
        <Backdrop onPress={onClose} />
      </Animated.View>
      <Animated.View
        style={[
          styles.card,
          {
            left: place.left,
            width: place.width,
            [up ? 'bottom' : 'top']: place.edge,
            backgroundColor: theme.sheet,
            borderColor: isDark ? 'rgba(255,255,255,0.14)' : 'rgba(0,0,0,0.06)',
            opacity: over([0, 0.2], [0, 1]),
            // Not as a text: the phone reads no fractions there.
            transformOrigin: [place.originX, up ? '100%' : MENU_OVER, 0],
            transform: [{ scale: growth.interpolate({ inputRange: [0, 1], outputRange: [0.14, 1] }) }],
          },
        ]}
      >
        <Animated.View
          style={[styles.content, { maxHeight: place.maxHeight - 4, opacity: over([0.45, 1], [0, 1]) }]}
        >
          <ScrollView
            ref={fadeEndsDown}
            fadingEdgeLength={20}
            bounces={false}
            showsVerticalScrollIndicator={false}
            keyboardShouldPersistTaps="handled"
            style={styles.scroll}
            contentContainerStyle={styles.padding}
          >
            {!!title && (
              <Text
                accessibilityRole="header"
                numberOfLines={1}
                style={[styles.title, { color: theme.text2 }]}
              >
                {title}
              </Text>
            )}
            {children}
          </ScrollView>
        </Animated.View>
      </Animated.View>
    </WindowLayer>
  );
}

/**
 * The card has the shadow and the view inside it clips, because on iOS a view that hides its
 * overflow cuts off its own shadow.
 */
const styles = StyleSheet.create({
  card: {
    position: 'absolute',
    borderRadius: 24,
    borderWidth: 2 * StyleSheet.hairlineWidth,
    shadowColor: '#000000',
    shadowOpacity: 0.28,
    shadowRadius: 22,
    shadowOffset: { width: 0, height: 10 },
    elevation: 18,
  },
  content: { borderRadius: 24, overflow: 'hidden' },
  scroll: { flexGrow: 0 },
  padding: { padding: 10 },
  title: {
    fontSize: 13.5,
    fontWeight: '600',
    textAlign: 'center',
    marginTop: 4,
    marginBottom: 10,
    marginHorizontal: 8,
  },
});
