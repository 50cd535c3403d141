/*
 * Turns each stroke into one SVG path on a surface as large as the box, which takes no touches.
 * Path and thickness are both worked out from the same box, so they must be given the same one.
 */
import { StyleSheet } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import type { OverlayStroke } from '#/contract/overlays';
import { memo } from '#/lib/memo';
import { layerFactor, strokePath, type Box } from '#/lib/stories/records';

interface Props {
  strokes: readonly OverlayStroke[];
  box: Box;
}

/** All strokes of a drawing on one surface. */
export const Drawing = memo(function Drawing({ strokes, box }: Props) {
  // Later strokes cover earlier ones. A width of 0 or none counts as 6.
  return (
    <Svg width={box.w} height={box.h} style={StyleSheet.absoluteFill} pointerEvents="none">
      {strokes.map(({ pts, color, width, brush }, index) => (
        <Path
          key={index}
          d={strokePath(pts, box)}
          stroke={color || '#fff'}
          strokeWidth={(width || 6) * layerFactor(box)}
          strokeOpacity={brush === 'marker' ? 0.35 : 1}
          strokeLinecap="round"
          strokeLinejoin="round"
          fill="none"
        />
      ))}
    </Svg>
  );
});
