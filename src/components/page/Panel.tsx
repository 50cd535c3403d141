import { useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BackPlaceContext, useBack } from '#/lib/backLayers';
import { LEVELS } from '#/lib/levels';
import { isLedAway } from '#/lib/overlayCount';
import { focusIfLost } from '#/platform/focus';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { coverScrimOpacity, coverTransform, useSlideDepth } from './depth';
import { BackButton } from './BackButton';
import type { ScreenRect } from '../measure';
import { fadeAway } from '../motion/fadeAway';
import { createGrowth, startFrom } from '../motion/growth';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useCloseWithPage, usePageCovered } from './openPages';
import { outOfReach } from './outOfReach';
import { useTheme } from '../theme';
import { useOwnFocus } from './useOwnFocus';
import { DoubleTapShield } from '../overlay/DoubleTapShield';

/** How long a page takes to shrink back into a rectangle. */
export const CLOSE_MS = 420;

interface Props {
  open: boolean;
  title?: string;
  /** The back chevron and the back button; the caller sets `open` to false. Without it back passes on. */
  onBack?: () => void;
  children?: ReactNode;
  headerRight?: ReactNode;
  /** One of `LEVELS`. */
  zIndex?: number;
  /** Lies inside another page. */
  nested?: boolean;
  /** Keeps the header's space, without the header. */
  hideHeader?: boolean;
  noHeaderSpace?: boolean;
  /** The content keeps its state while the page is closed. */
  keepMounted?: boolean;
  /** A slower, softer slide. */
  calm?: boolean;
  /** Slides as a picture of itself, for pages that are costly to draw. */
  gpu?: boolean;
  /** Grows out of a rectangle, and shrinks into the second one, instead of sliding. */
  origin?: ScreenRect;
  closeOrigin?: ScreenRect;
}

/** A full-screen page that slides in from the right over the shell. */
export function Panel(props: Props) {
  const { open, title = '', onBack, nested = false, zIndex = LEVELS.page, gpu = false, origin } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const depth = useSlideDepth(open && !nested && !origin);
  const uncovered = useAnimatedValue(0);
  const cover = nested ? uncovered : depth;
  const { drawn, settled, moves } = usePageMotion(props);
  const page = useOwnFocus(open);
  // When the page shows something else, the pressed button may be gone, and the focus with it.
  useEffect(() => {
    if (open) focusIfLost(page.current);
  }, [open, title, page]);

  const back = () => {
    if (!onBack || origin) return false;
    onBack();
  };
  const place = useBack(open, back, zIndex);
  const covered = usePageCovered(open, place, zIndex);
  useCloseWithPage(open, () => onBack?.());

  const { noHeaderSpace = false, hideHeader = false } = props;
  const header = [
    styles.header,
    { paddingTop: (nested ? 0 : insets.top) + 10 },
    hideHeader && styles.hiddenHeader,
  ];
  const sheet = (
    <Animated.View
      ref={page}
      tabIndex={-1}
      {...outOfReach(!open || covered)}
      renderToHardwareTextureAndroid={gpu && drawn && !settled}
      style={[
        StyleSheet.absoluteFill,
        styles.page,
        { zIndex, elevation: zIndex, backgroundColor: theme.bg, pointerEvents: open ? 'auto' : 'none' },
        { opacity: moves.opacity, transform: [...moves.transform, ...coverTransform(cover)] },
      ]}
    >
      {!noHeaderSpace && (
        <View style={header} {...outOfReach(hideHeader)}>
          <BackButton onPress={onBack} size={36} iconSize={22} />
          <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: theme.text }]}>
            {title}
          </Text>
          {props.headerRight}
        </View>
      )}
      <View style={styles.body}>
        <BackPlaceContext value={place}>{(drawn || props.keepMounted) && props.children}</BackPlaceContext>
      </View>
      <Animated.View style={[StyleSheet.absoluteFill, styles.cover, { opacity: coverScrimOpacity(cover) }]} />
    </Animated.View>
  );
  return (
    <>
      {sheet}
      {open && <DoubleTapShield />}
    </>
  );
}

/** How the page comes and goes: whether it is there, whether it has come to rest, and the style that moves it. */
function usePageMotion({ open, calm = false, origin, closeOrigin }: Props) {
  const frame = useFrameSize();
  const presence = useAnimatedValue(0);
  const opacity = useAnimatedValue(1);
  const [growth] = useState(createGrowth);
  const [gone, setGone] = useState(!open);
  const [settled, setSettled] = useState(false);
  if (open && gone) setGone(false);

  const move = useEffectEvent(() => {
    const value = origin ? growth.p : presence;
    const fades = !open && isLedAway();
    if (open) {
      value.setValue(0);
      opacity.setValue(1);
    }
    if (origin) {
      const page = { x: 0, y: 0, w: frame.width, h: frame.height };
      growth.from(startFrom(open ? origin : (closeOrigin ?? origin), page));
    }
    const moving = () => (origin ? growing(value, open) : sliding(value, open, calm));
    const run = fades ? fadeAway(opacity) : moving();
    const frameRequest = requestAnimationFrame(() => {
      run.start(({ finished }) => {
        if (!finished || open) return;
        value.setValue(0);
        setGone(true);
      });
    });
    const rest = open ? setTimeout(() => setSettled(true), SETTLED_MS) : undefined;
    return () => {
      cancelAnimationFrame(frameRequest);
      clearTimeout(rest);
      setSettled(false);
    };
  });
  useEffect(() => (gone ? undefined : move()), [open, gone]);

  const translateX = presence.interpolate({ inputRange: [0, 1], outputRange: [frame.width, 0] });
  const moves = origin
    ? { ...growth.style, opacity: Animated.multiply(opacity, growth.style.opacity) }
    : { opacity, transform: [{ translateX }] };
  return { drawn: open || !gone, settled, moves };
}

function sliding(value: Animated.Value, open: boolean, calm: boolean) {
  const calmly = open
    ? { duration: 320, easing: Easing.bezier(0.22, 0.9, 0.28, 1) }
    : { duration: 260, easing: EASE_AWAY };
  return Animated.timing(value, {
    toValue: open ? 1 : 0,
    ...(calm ? calmly : { duration: 150 }),
    useNativeDriver: NATIVE,
  });
}

function growing(value: Animated.Value, open: boolean) {
  return open
    ? Animated.spring(value, { toValue: 1, stiffness: 170, damping: 15, mass: 1, useNativeDriver: NATIVE })
    : Animated.timing(value, {
        toValue: 0,
        duration: CLOSE_MS,
        easing: EASE_AWAY,
        useNativeDriver: NATIVE,
      });
}

const EASE_AWAY = Easing.bezier(0.4, 0, 0.2, 1);
const SETTLED_MS = 380;

const styles = StyleSheet.create({
  page: { shadowColor: 'transparent' },
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingBottom: 10, paddingHorizontal: 12 },
  hiddenHeader: { opacity: 0, pointerEvents: 'none' },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
  body: { flex: 1 },
  cover: { backgroundColor: '#000000', pointerEvents: 'none' },
});
