import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LayerPlace } from '#/contract/overlays';
import { layerFactor, OVERLAY_REF_WIDTH, placeOf, type Box } from '#/lib/stories/records';

interface CanvasProps {
  box: Box;
  children: ReactNode;
}

/**
 * What lies inside is laid out 400 wide and enlarged as a whole: lines break at the same words, and everything keeps
 * its place to the pixel, in a small card as on a large phone.
 */
export function Canvas({ box, children }: CanvasProps) {
  const scale = layerFactor(box);
  const height = box.h / scale;
  return (
    <View
      style={[
        styles.canvas,
        { height, left: (box.w - OVERLAY_REF_WIDTH) / 2, top: (box.h - height) / 2, transform: [{ scale }] },
      ]}
    >
      {children}
    </View>
  );
}

interface PlacedProps {
  place: LayerPlace;
  box: Box;
  touchable?: boolean;
  children: ReactNode;
}

/** A layer by its centre, which needs no measuring: the middle of a view as large as the canvas goes there. */
export function Placed({ place, box, touchable = false, children }: PlacedProps) {
  const { x, y, scale, rotate } = placeOf(place);
  const height = box.h / layerFactor(box);
  const aside = [{ translateX: (x - 0.5) * OVERLAY_REF_WIDTH }, { translateY: (y - 0.5) * height }];
  return (
    <View style={[styles.placed, { transform: aside }]}>
      <View
        style={[
          touchable ? styles.touchable : styles.untouched,
          { transform: [{ scale }, { rotate: `${rotate}deg` }] },
        ]}
      >
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  canvas: { position: 'absolute', width: OVERLAY_REF_WIDTH, pointerEvents: 'box-none' },
  placed: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  touchable: { pointerEvents: 'box-none' },
  untouched: { pointerEvents: 'none' },
});
