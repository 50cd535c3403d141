import type { ViewStyle } from 'react-native';
import type { ThemePalette } from '#/components/theme';

export interface GlassColors {
  /** Top and bottom. */
  fill: [string, string];
  rim: string;
  spec: string;
  shadow: string;
}

/** Plain colours for surfaces that look like glass without a drawn face. */
export function glassColors(dark: boolean, raised: boolean): GlassColors {
  const white = (opacity: string) => `rgba(255,255,255,${opacity})`;
  if (dark) {
    return raised
      ? { fill: [white('0.34'), white('0.15')], rim: white('0.42'), spec: white('0.65'), shadow: '#000' }
      : { fill: [white('0.13'), white('0.05')], rim: white('0.16'), spec: white('0.22'), shadow: '#000' };
  }
  return raised
    ? { fill: [white('0.98'), white('0.72')], rim: white('0.95'), spec: white('1'), shadow: '#1a1a2e' }
    : {
        fill: ['rgba(60,60,80,0.10)', 'rgba(60,60,80,0.05)'],
        rim: white('0.7'),
        spec: white('0.7'),
        shadow: '#1a1a2e',
      };
}

/** A text field on a glass screen. */
export function glassField(palette: ThemePalette): ViewStyle {
  return { backgroundColor: palette.card, borderWidth: 0 };
}
