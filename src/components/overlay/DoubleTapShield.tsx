import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { measureInFrame } from '#/components/measure';
import { REACH } from '#/lib/secondTap';
import { getAnchor } from '#/lib/touchAnchor';
import { keepsWriting } from '#/platform/focus';

/** Most second taps have come by then. Later ones still may, but whoever has read what came up may tap it, too. */
const ALL_MS = 250;
/** A phone counts 300 ms between two taps, and the second one is pressed for a moment, too. */
const DOUBLE_TAP_MS = 400;

/**
 * Lies over what has just come up: the second tap of a double tap must not press anything there. At last only the place
 * that was tapped is covered.
 */
export function DoubleTapShield({ bottom = 0 }: { bottom?: number }) {
  const shield = useRef<View>(null);
  const [tapped] = useState(getAnchor);
  const [place, setPlace] = useState<object | null>({ ...StyleSheet.absoluteFill, bottom });
  useEffect(() => {
    const shrink = async () => {
      const rect = tapped && (await measureInFrame(shield.current));
      if (!rect) return;
      const [left, top] = [tapped.x - rect.x - REACH, tapped.y - rect.y - REACH];
      setPlace((now) => now && { position: 'absolute', left, top, width: 2 * REACH, height: 2 * REACH });
    };
    const shrinking = setTimeout(() => void shrink(), ALL_MS);
    const ending = setTimeout(() => setPlace(null), DOUBLE_TAP_MS);
    return () => {
      clearTimeout(shrinking);
      clearTimeout(ending);
    };
  }, [tapped]);
  return place && <View ref={shield} {...keepsWriting} style={[styles.shield, place]} />;
}

const styles = StyleSheet.create({ shield: { zIndex: 1000, elevation: 1000 } });
