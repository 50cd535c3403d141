/*
 * Draws a named icon from the tables on a 24 by 24 grid, scaled to `size`. A name among the filled
 * icons is painted solid in `color`; otherwise its lines are stroked in that colour.
 */
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import Svg, { G, Path } from 'react-native-svg';
import { memo } from '#/lib/memo';
import { filledIcons, strokeIcons, type Drawing, type IconName } from './table';

export type { IconName };

interface Props {
  name: IconName;
  size?: number;
  color?: string;
  /** Line icons only, as is `fill`. */
  strokeWidth?: number;
  /**
   * Colours the inside of a line icon, which is empty by default.
   */
  fill?: string;
  style?: StyleProp<ViewStyle>;
}

export const Icon = memo(function Icon({
  name,
  size = 24,
  color = '#0a0a0a',
  strokeWidth = 1.8,
  fill = 'none',
  style,
}: Props) {
  // The filled table is asked first and wins if both hold the name. A name in neither falls back
  // to the 'help' drawing, and without that to an empty one.
  const solid = filledIcons.get(name);
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" style={[styles.icon, style]}>
      {solid ? (
        <G fill={color}>{shapes(solid)}</G>
      ) : (
        <G fill={fill} stroke={color} strokeWidth={strokeWidth} strokeLinecap="round" strokeLinejoin="round">
          {shapes(strokeIcons.get(name) ?? strokeIcons.get('help') ?? [])}
        </G>
      )}
    </Svg>
  );
});

function shapes(drawing: Drawing) {
  return drawing.map((shape, index) => <Path key={index} {...shape} />);
}

const styles = StyleSheet.create({
  // A browser would squeeze it beside a long text.
  icon: { flexShrink: 0 },
});
