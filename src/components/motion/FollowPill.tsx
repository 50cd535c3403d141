/*
 * Draws a pill whose visibility depends on both the owner's `following` and its own `leaving`. A
 * tap sets `leaving`, tells the owner and starts a sequence on two animated values: `swap`
 * exchanges the labels and borders, then `shrink` takes the pill away. While `leaving` holds, the
 * pill stays drawn even though `following` has become true. When the sequence ends, `following`
 * alone decides again.
 */
import { useLayoutEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from './useAnimatedValue';
import { Touchable } from '../Touchable';

interface Props {
  /** The author's name, for those who don't see it beside the pill. */
  whom: string;
  following: boolean;
  /**
   * Typed as `true` because the pill can only ask to follow, never to unfollow.
   */
  onToggle: (following: true) => void;
  style?: StyleProp<ViewStyle>;
}

const ORANGE = '#ff7a4d';
const GREY = '#9a9a9a';
const REACH = 8;

/** "Follow" beside an author. Tapped, it says "Following" and shrinks away; it is back whenever the author isn't followed. */
export function FollowPill({ whom, following, onToggle, style }: Props) {
  const [leaving, setLeaving] = useState(false);
  const swap = useAnimatedValue(0);
  const shrink = useAnimatedValue(0);

  // The component stays mounted while it draws nothing, so both values would keep their final 1
  // and a returning pill would be invisible. A layout effect puts them back before the next paint.
  useLayoutEffect(() => {
    if (leaving) return;
    swap.setValue(0);
    shrink.setValue(0);
  }, [leaving, swap, shrink]);

  function follow() {
    // Taps during the sequence would otherwise call `onToggle` again and restart the animation.
    if (leaving) return;
    // Goes along with `onToggle`: if `following` turned true without it, the pill would vanish
    // before it could animate.
    setLeaving(true);
    onToggle(true);
    Animated.sequence([
      Animated.timing(swap, step(240, Easing.out(Easing.cubic))),
      Animated.delay(420),
      Animated.timing(shrink, step(340, Easing.in(Easing.cubic))),
    ]).start(() => setLeaving(false));
  }

  if (following && !leaving) return null;
  // Clamping matters for ranges that end early: without it the first label's opacity would go
  // below 0 once `swap` passes 0.6.
  const during = (value: Animated.Value, inputRange: number[], outputRange: number[]) =>
    value.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });
  // The labels overlap briefly: with `swap` at 0.5, both have an opacity of about 0.17.
  return (
    <Touchable
      label={`${leaving ? 'Following' : 'Follow'}, ${whom}`}
      reach={REACH}
      onPress={follow}
      style={style}
    >
      <Animated.View
        style={[
          styles.pill,
          {
            opacity: during(shrink, [0, 0.7, 1], [1, 0.6, 0]),
            transform: [{ scale: during(shrink, [0, 1], [1, 0.15]) }],
          },
        ]}
      >
        <Animated.View
          style={[styles.face, { borderColor: ORANGE }, { opacity: during(swap, [0, 1], [1, 0]) }]}
        />
        <Animated.View style={[styles.face, { borderColor: GREY }, { opacity: swap }]} />
        <Animated.Text
          style={[
            styles.label,
            {
              color: ORANGE,
              opacity: during(swap, [0, 0.6], [1, 0]),
              transform: [{ translateY: during(swap, [0, 1], [0, -12]) }],
            },
          ]}
        >
          Follow
        </Animated.Text>
        <Animated.Text
          style={[
            styles.label,
            {
              color: GREY,
              opacity: during(swap, [0.4, 1], [0, 1]),
              transform: [{ translateY: during(swap, [0, 1], [12, 0]) }],
            },
          ]}
        >
          Following
        </Animated.Text>
      </Animated.View>
    </Touchable>
  );
}

function step(duration: number, easing: (t: number) => number) {
  return { toValue: 1, duration, easing, useNativeDriver: NATIVE };
}

/**
 * The size is fixed and faces and labels lie over each other, so exchanging the words never
 * changes the pill's width.
 */
const styles = StyleSheet.create({
  pill: {
    width: 84,
    height: 27,
    borderRadius: 9,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  face: { ...StyleSheet.absoluteFill, borderRadius: 9, borderWidth: 1.3 },
  label: { position: 'absolute', fontSize: 12.5, fontWeight: '700' },
});
