/*
 * Lays out signed-out pages and staggers the entrance of their parts. The screen flattens its
 * children into a keyed list, wraps the kinds that should rise in an animation with a growing
 * delay, and puts the result in a scrolling or a fixed column. The navigation row, progress bar
 * and spacer are parts meant to stand among those children. A part's key decides whether it
 * animates again, so keys must stay stable from one render to the next.
 */
import { LinearGradient } from 'expo-linear-gradient';
import {
  Children,
  Fragment,
  isValidElement,
  useEffect,
  type ElementType,
  type ReactElement,
  type ReactNode,
} from 'react';
import { Animated, Easing, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { BackButton } from '#/components/page/BackButton';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { APP_MAX_WIDTH, BRAND_LINE } from '#/lib/brand';
import { GhostButton, LinkButton, PrimaryButton } from './buttons';
import { CodeField, Field, PasswordField } from './fields';
import { Rise } from './Rise';
import { Foot, Heading, Note, Sub } from './texts';

const RISE_STEP_MS = 60;
/**
 * Caps the wait at 8 × 60 = 480 ms: from the ninth rising part on, they start together.
 */
const RISE_MAX_STEPS = 8;
/**
 * Pulls the row outwards past the column's padding of 26, leaving 18 on either side.
 */
const NAV_BLEED = 8;

interface ScreenProps {
  children: ReactNode;
  scroll?: boolean;
  /** Under the header of a page of the signed-in app. */
  inPage?: boolean;
}

/** The frame of every signed-out page. Its parts rise one after another when they first appear. */
export function AuthScreen({ children, scroll = true, inPage = false }: ScreenProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  // In a page the header already takes up the top inset, so only the fixed 8 is added.
  const column = [
    styles.column,
    { paddingTop: (inPage ? 0 : insets.top) + 8, paddingBottom: insets.bottom + 20 },
  ];
  const parts = risen(children);
  return (
    <View style={[styles.page, { backgroundColor: theme.bg, paddingBottom: keyboard }]}>
      {scroll ? (
        <ScrollView
          contentContainerStyle={column}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
        >
          {parts}
        </ScrollView>
      ) : (
        <View style={[column, styles.fits]}>{parts}</View>
      )}
    </View>
  );
}

export function AuthNav({ onBack }: { onBack?: () => void }) {
  // Without `onBack` the row stays, empty, so what follows keeps its height on the page.
  return <View style={styles.nav}>{onBack && <BackButton onPress={onBack} size={40} hitSlop={8} />}</View>;
}

export function Progress({ step, total }: { step: number; total: number }) {
  const theme = useTheme();
  // A total of 0 gives an empty bar instead of a division by zero. Step 2 of 4 gives 0.5, and a
  // step past the total stays at 1.
  const fraction = total ? Math.min(1, Math.max(0, step / total)) : 0;
  const shown = useAnimatedValue(fraction);
  useEffect(() => {
    // Width is a layout property, which the native driver can't animate.
    const move = Animated.timing(shown, {
      toValue: fraction,
      duration: 450,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    });
    move.start();
    // A new step stops the running move first; the next one sets out from wherever the bar has got
    // to.
    return () => move.stop();
  }, [fraction, shown]);
  const width = shown.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] });
  return (
    <View
      accessibilityRole="progressbar"
      accessibilityLabel="Progress"
      aria-valuemin={0}
      aria-valuemax={total}
      aria-valuenow={step}
      style={[styles.track, { backgroundColor: theme.card }]}
    >
      <Animated.View style={[styles.trackFill, { width }]}>
        <LinearGradient colors={BRAND_LINE} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={styles.fill} />
      </Animated.View>
    </View>
  );
}

export function Spacer() {
  return <View style={styles.spacer} />;
}

/**
 * Matched by component identity: a component that merely wraps one of these appears without rising
 * unless it is added here.
 */
const RISING = new Set<unknown>([
  Heading,
  Sub,
  Field,
  PasswordField,
  CodeField,
  PrimaryButton,
  GhostButton,
  Foot,
  Note,
  AuthNav,
  Progress,
  LinkButton,
]);

/** Keys are places among siblings: what stays in its place doesn't rise again when its neighbours change. */
function risen(children: ReactNode): ReactNode[] {
  // Counts rising parts only, so a plain one between two of them leaves no gap in the rhythm.
  let count = 0;
  return flatten(children, '').map(({ key, element }) => {
    if (!RISING.has(element.type)) return <Fragment key={key}>{element}</Fragment>;
    const delay = Math.min(count, RISE_MAX_STEPS) * RISE_STEP_MS;
    count += 1;
    // The type's name is part of the key, so a different component in the same place mounts anew
    // and rises.
    return (
      <Rise key={`${key} ${nameOf(element.type)}`} delay={delay}>
        {element}
      </Rise>
    );
  });
}

function flatten(children: ReactNode, prefix: string): { key: string; element: ReactElement }[] {
  // `toArray` leaves out null and booleans yet keys the others by their original position, so a
  // conditional part that comes or goes doesn't disturb its neighbours.
  return Children.toArray(children).flatMap((child) => {
    // Bare strings and numbers are dropped: text has to come inside an element.
    if (!isValidElement<{ children?: ReactNode }>(child)) return [];
    const key = prefix + child.key;
    // Fragments are opened at any depth, and their key goes in front of their children's to keep
    // those unique.
    return child.type === Fragment ? flatten(child.props.children, `${key}.`) : [{ key, element: child }];
  });
}

function nameOf(type: string | ElementType): string {
  return typeof type === 'function' ? type.name : String(type);
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  column: {
    flexGrow: 1,
    width: '100%',
    maxWidth: APP_MAX_WIDTH,
    alignSelf: 'center',
    paddingHorizontal: 26,
  },
  /** Lets a list among the parts take what is left. */
  fits: { flexShrink: 1 },
  nav: {
    height: 44,
    marginHorizontal: -NAV_BLEED,
    marginBottom: 4,
    flexDirection: 'row',
    alignItems: 'center',
  },
  track: { height: 4, borderRadius: 2, marginBottom: 28, overflow: 'hidden' },
  trackFill: { height: 4, borderRadius: 2, overflow: 'hidden' },
  fill: { flex: 1 },
  spacer: { flex: 1 },
});
