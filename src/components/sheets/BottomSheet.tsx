/*
 * Shows a panel above a scrim, both driven by animated values: `slide` is 1 when the panel is out
 * of sight and 0 when it is up, and `scrim` is the opacity behind it. useSheetLife gets the two
 * ways, `enter` and `leave`, and its `drawn` decides whether anything is rendered. That lets the
 * sheet stay on screen after `open` turns false, until the way out has finished.
 */
import type { ReactNode } from 'react';
import { Animated, Easing, ScrollView, StyleSheet, Text, View } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { useComposerBottomSpace } from '../page/keyboard';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { WindowLayer } from '../overlay/AppModal';
import { Backdrop } from '../overlay/Backdrop';
import { useTheme } from '../theme';
import { useSheetLife } from './useSheetLife';

/** Also the least room below the content. */
const SIDE = 14;
/** The way begins a window's height further down: the part of it that is seen is the last one. */
const SLOWING = Easing.out(Easing.cubic);

interface Props {
  open: boolean;
  /** The scrim or the back button was pressed; the caller sets `open` to false. */
  onClose?: () => void;
  title?: string;
  /** Up to 94 % of the window high, for content that scrolls itself. */
  tall?: boolean;
  /**
   * With `tall` they sit directly in the panel and must scroll themselves; otherwise a ScrollView
   * holds them.
   */
  children?: ReactNode;
}

/** Slides up from the lower edge. It can't be dragged. */
export function BottomSheet({ open, onClose, title = '', tall = false, children }: Props) {
  const theme = useTheme();
  const { height } = useFrameSize();
  const paddingBottom = useComposerBottomSpace(SIDE);
  const slide = useAnimatedValue(1);
  const scrim = useAnimatedValue(0);
  const { drawn, place: backPlace } = useSheetLife({
    open,
    onClose,
    // Puts both values back to the closed state, then starts on the next frame. The returned
    // function cancels a start that is still waiting.
    enter() {
      slide.setValue(1);
      scrim.setValue(0);
      const frame = requestAnimationFrame(() => run(slide, 0, 200, scrim, 1, 140, SLOWING).start());
      return () => cancelAnimationFrame(frame);
    },
    // Sets no starting values, so a sheet closed halfway up goes down from where it is.
    leave(gone) {
      const leaving = run(slide, 1, 160, scrim, 0, 120);
      // A stopped animation reports `finished` as false, so `gone` is called only after a complete
      // way out.
      leaving.start(({ finished }) => finished && gone());
      return () => leaving.stop();
    },
  });
  if (!drawn) return null;

  const { isDark } = theme;
  // At a window height of 800 the panel starts 900 further down. As it is never higher than 94 %
  // of the window, it is fully out of sight there.
  const down = slide.interpolate({ inputRange: [0, 1], outputRange: [0, height + 100] });
  const grabber = {
    backgroundColor: isDark ? 'rgba(255,255,255,0.22)' : 'rgba(0,0,0,0.14)',
    marginBottom: title ? 12 : 16,
  };
  // Without a title the layer is labelled "Menu"; with one the label stays empty and the header in
  // the panel carries the name.
  return (
    <WindowLayer label={title ? '' : 'Menu'} place={backPlace} open={open}>
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          { backgroundColor: isDark ? 'rgba(0,0,0,0.7)' : 'rgba(0,0,0,0.32)', opacity: scrim },
        ]}
      >
        <Backdrop onPress={onClose} />
      </Animated.View>
      <Animated.View style={[styles.sheet, { transform: [{ translateY: down }] }]}>
        <View
          style={[
            styles.panel,
            {
              maxHeight: Math.round(height * (tall ? 0.94 : 0.88)),
              paddingBottom,
              backgroundColor: theme.sheet,
              borderTopColor: isDark ? 'rgba(255,255,255,0.14)' : 'rgba(0,0,0,0.05)',
            },
          ]}
        >
          <View style={[styles.grabber, grabber]} />
          {!!title && (
            <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
              {title}
            </Text>
          )}
          {tall ? (
            children
          ) : (
            <ScrollView
              bounces={false}
              showsVerticalScrollIndicator={false}
              keyboardShouldPersistTaps="handled"
              style={styles.scroll}
            >
              {children}
            </ScrollView>
          )}
        </View>
        <View style={[styles.below, { backgroundColor: theme.sheet }]} />
      </Animated.View>
    </WindowLayer>
  );
}

/**
 * `easing` applies to the slide alone. Left out, as on the way down, Animated uses its default
 * curve. The pair counts as finished when the longer of the two is.
 */
function run(
  slide: Animated.Value,
  slideTo: number,
  slideMs: number,
  scrim: Animated.Value,
  scrimTo: number,
  scrimMs: number,
  easing?: (t: number) => number,
) {
  return Animated.parallel([
    Animated.timing(slide, { toValue: slideTo, duration: slideMs, easing, useNativeDriver: NATIVE }),
    Animated.timing(scrim, { toValue: scrimTo, duration: scrimMs, useNativeDriver: NATIVE }),
  ]);
}

/**
 * `scroll` takes the height of its content and shrinks once the panel reaches its maxHeight, which
 * is when it begins to scroll. `below` hangs under the sheet and moves with it.
 */
const styles = StyleSheet.create({
  sheet: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  panel: {
    paddingTop: 8,
    paddingHorizontal: SIDE,
    borderTopLeftRadius: 28,
    borderTopRightRadius: 28,
    borderTopWidth: 2 * StyleSheet.hairlineWidth,
    overflow: 'hidden',
  },
  grabber: { alignSelf: 'center', width: 36, height: 5, borderRadius: 3, marginTop: 2 },
  title: { fontSize: 15, fontWeight: '600', textAlign: 'center', marginBottom: 14 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  // Nothing shows beneath the panel while it moves.
  below: { position: 'absolute', left: 0, right: 0, top: '100%', height: 900 },
});
