import type { TextStyle } from 'react-native';
import type { TextEdge } from './textEdge';

const WIDTHS = [1.25, 2.5];
const ROUND = Array.from({ length: 12 }, (_, at) => (at * Math.PI) / 6);

export function textEdge(color: string, wide = false): TextEdge {
  const shadows = WIDTHS.slice(0, wide ? 2 : 1).flatMap((width) =>
    ROUND.map(
      (angle) =>
        `${(width * Math.cos(angle)).toFixed(2)}px ${(width * Math.sin(angle)).toFixed(2)}px 0.3px ${color}`,
    ),
  );
  return { own: { textShadow: shadows.join(', ') } as TextStyle, beneath: [] };
}
