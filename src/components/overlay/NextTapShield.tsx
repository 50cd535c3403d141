import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { shieldedTaps } from '#/lib/nextTap';
import { REACH } from '#/lib/secondTap';
import { useStore } from '#/lib/store';
import { getAnchor } from '#/lib/touchAnchor';
import { DoubleTapShield } from './DoubleTapShield';

/** Once, over everything. Only the place that was tapped is covered: a quick tap somewhere else is meant. */
export function NextTapShield() {
  const count = useStore(shieldedTaps);
  return count > 0 && <Spot key={count} />;
}

function Spot() {
  const [tapped] = useState(getAnchor);
  const { x, y } = tapped ?? { x: 0, y: 0 };
  const place = tapped
    ? { left: x - REACH, top: y - REACH, width: 2 * REACH, height: 2 * REACH }
    : StyleSheet.absoluteFill;
  return (
    <View style={[styles.spot, place]}>
      <DoubleTapShield />
    </View>
  );
}

const styles = StyleSheet.create({
  spot: { position: 'absolute', zIndex: 1000, elevation: 1000, pointerEvents: 'box-none' },
});
