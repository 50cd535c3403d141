import { useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { NATIVE } from '#/platform/motion';

export type SlideBarHandle = ReturnType<typeof createBar>;

interface Props {
  bar: SlideBarHandle;
  color: string;
  height?: number;
  bottom?: number;
  visible?: boolean;
}

const WIDTH = 100;
const LEADING = { stiffness: 460, damping: 19, mass: 0.9, useNativeDriver: NATIVE };
const TRAILING = { stiffness: 190, damping: 21, mass: 1, useNativeDriver: NATIVE };

/** The line under the selected one of several tabs; `moveTo` takes it to another. */
export function useSlideBar(): SlideBarHandle {
  return useState(createBar)[0];
}

export function SlideBar({ bar, color, height = 3, bottom = 0, visible = true }: Props) {
  const look = { bottom, height, borderRadius: height / 2, backgroundColor: color, opacity: visible ? 1 : 0 };
  return <Animated.View style={[styles.bar, look, bar.style]} renderToHardwareTextureAndroid />;
}

/** Its ends move on their own: the one in front hurries to the new tab, the other follows. */
function createBar() {
  const left = new Animated.Value(0);
  const right = new Animated.Value(0);
  let ready = false;
  let middle = 0;
  return {
    style: {
      transform: [
        { translateX: Animated.subtract(Animated.divide(Animated.add(left, right), 2), WIDTH / 2) },
        { scaleX: Animated.divide(Animated.subtract(right, left), WIDTH) },
      ],
    },
    /** Whether the bar has a place yet. */
    get ready() {
      return ready;
    },
    /** The first time it jumps there. */
    moveTo(toLeft: number, toRight: number, instant = false) {
      const rightwards = toLeft + toRight > middle;
      middle = toLeft + toRight;
      if (!ready || instant) {
        ready = true;
        left.setValue(toLeft);
        right.setValue(toRight);
        return;
      }
      Animated.parallel([
        Animated.spring(left, { toValue: toLeft, ...(rightwards ? TRAILING : LEADING) }),
        Animated.spring(right, { toValue: toRight, ...(rightwards ? LEADING : TRAILING) }),
      ]).start();
    },
  };
}

const styles = StyleSheet.create({
  bar: { position: 'absolute', left: 0, width: WIDTH, pointerEvents: 'none' },
});
