import { useEffect, useLayoutEffect, useState } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { fadeAway } from '#/components/motion/fadeAway';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { coverScrimOpacity, coverTransform, useSlideDepth } from '#/components/page/depth';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { useTheme } from '#/components/theme';
import { isLedAway } from '#/lib/overlayCount';
import type { Person } from '#/lib/person';
import { isProfileShellUp, useProfileShell } from '#/lib/profileShell';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { PersonView, type PersonProps } from './person/PersonView';

interface Props extends PersonProps {
  /** Whose profile shows; null keeps it closed. */
  person: Person | null;
}

const IN_MS = 220;
const OUT_MS = 200;
/** After this time the page is gone, even if its slide was cut short. */
const GONE_MS = 380;

/** Other people's profiles: one page over the tabs, which stays while it goes from one person to the next. */
export function UserProfileScreen({ person, ...rest }: Props) {
  const theme = useTheme();
  const shown = useLastShown(person);
  const open = person !== null;
  const { drawn, opacity, translateX } = useSlide(open);
  const cover = useSlideDepth(open);
  const isAwaited = useProfileShell() !== null;
  const page = useOwnFocus(open, open || isAwaited);
  if (!shown || !drawn) return null;
  return (
    <Animated.View
      ref={page}
      tabIndex={-1}
      style={[
        StyleSheet.absoluteFill,
        {
          backgroundColor: theme.bg,
          pointerEvents: open ? 'auto' : 'none',
          opacity,
          transform: [{ translateX }, ...coverTransform(cover)],
        },
      ]}
    >
      <PersonView key={shown.turn} {...rest} opened={shown.person} open={open} />
      <Animated.View style={[StyleSheet.absoluteFill, styles.cover, { opacity: coverScrimOpacity(cover) }]} />
    </Animated.View>
  );
}

/** Whom the page shows, also while it slides away. Each opening and each person is a `turn`. */
function useLastShown(person: Person | null) {
  const [held, setHeld] = useState({ now: person, person: person ?? { username: '' }, turn: 0 });
  if (held.now === person) return held.turn || person ? held : null;
  const next = {
    now: person,
    person: person ?? held.person,
    turn: held.turn + Number(person !== null),
  };
  setHeld(next);
  return next;
}

/** Slides the page in and out. It is in place at once where `ProfileShell` has slid in before it. */
function useSlide(open: boolean) {
  const { width } = useFrameSize();
  const away = useAnimatedValue(1);
  const opacity = useAnimatedValue(1);
  const [gone, setGone] = useState(!open);
  if (open && gone) setGone(false);
  useLayoutEffect(() => {
    if (!open) return;
    away.setValue(isProfileShellUp() ? 0 : 1);
    opacity.setValue(1);
  }, [open, away, opacity]);
  useEffect(() => {
    const way = { toValue: open ? 0 : 1, duration: open ? IN_MS : OUT_MS, easing: Easing.out(Easing.cubic) };
    const fades = !open && isLedAway();
    const run = fades ? fadeAway(opacity) : Animated.timing(away, { ...way, useNativeDriver: NATIVE });
    const frame = requestAnimationFrame(() =>
      run.start(({ finished }) => finished && !open && setGone(true)),
    );
    const timer = open ? undefined : setTimeout(() => setGone(true), GONE_MS);
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [open, away, opacity]);
  const translateX = away.interpolate({ inputRange: [0, 1], outputRange: [0, width] });
  return { drawn: open || !gone, opacity, translateX };
}

const styles = StyleSheet.create({ cover: { backgroundColor: '#000000', pointerEvents: 'none' } });
