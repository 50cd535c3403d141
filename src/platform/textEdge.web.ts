import type { TextStyle } from 'react-native';
import type { TextEdge } from './textEdge';

const WIDTH = 1.25;
const ROUND = Array.from({ length: 12 }, (_, at) => (at * Math.PI) / 6);

export function textEdge(color: string): TextEdge {
  const shadow = (angle: number) =>
    `${(WIDTH * Math.cos(angle)).toFixed(2)}px ${(WIDTH * Math.sin(angle)).toFixed(2)}px 0.3px ${color}`;
  return { own: { textShadow: ROUND.map(shadow).join(', ') } as TextStyle, beneath: [] };
}
