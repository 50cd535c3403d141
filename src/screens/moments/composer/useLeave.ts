import { useEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { isWithin } from '#/lib/isWithin';
import { hideKeyboard } from '#/platform/keyboard';
import { NATIVE } from '#/platform/motion';
import { frameSize } from '#/platform/window';

const SLIDE_MS = 260;
/** After this time the page closes, even if its slide hasn't ended. */
const GONE_MS = 320;
const AGAIN_MS = 900;

/** Slides the composer in, and out when it is left. */
export function useLeave(onClose: () => void) {
  const [away] = useState(() => new Animated.Value(frameSize().width));
  const leftAt = useRef(-Infinity);
  useEffect(() => {
    slide(away, 0, Easing.out(Easing.cubic)).start();
  }, [away]);

  const isLeaving = () => isWithin(AGAIN_MS, leftAt.current);

  function leave(then?: () => void) {
    if (isLeaving()) return;
    hideKeyboard();
    leftAt.current = Date.now();
    let told = false;
    const finish = () => {
      if (told) return;
      told = true;
      clearTimeout(timer);
      onClose();
      then?.();
    };
    const timer = setTimeout(finish, GONE_MS);
    slide(away, frameSize().width, Easing.in(Easing.cubic)).start(finish);
  }
  return { away, leave, isLeaving };
}

function slide(value: Animated.Value, toValue: number, easing: (t: number) => number) {
  return Animated.timing(value, { toValue, duration: SLIDE_MS, easing, useNativeDriver: NATIVE });
}
