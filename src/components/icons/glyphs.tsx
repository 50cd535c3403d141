/*
 * Draws glyphs as SVG on a 24 by 24 grid, scaled to `size`. `Outline` sets up the canvas and a
 * group whose line paint its children inherit, so a shape names its own paint only where it
 * differs. `Tile` builds on it for the glyphs made of a rounded square with a mark inside. The
 * filled forms swap lines for solid areas.
 */
import type { ReactNode } from 'react';
import Svg, { Circle, G, Path, Rect } from 'react-native-svg';

interface Props {
  size?: number;
  color?: string;
}
interface FilledProps extends Props {
  filled?: boolean;
}
interface CutOutProps extends FilledProps {
  /** What the glyph lies on: shows through where the filled form is cut out. */
  bg?: string;
}

export function HomeOutline({ size = 26, color = '#0a0a0a' }: Props) {
  return (
    <Outline size={size} color={color}>
      <Path d="M3 10.5 12 3l9 7.5" />
      <Path d="M5 9v11a1 1 0 0 0 1 1h4v-6h4v6h4a1 1 0 0 0 1-1V9" />
    </Outline>
  );
}

export function MomentsGlyph(props: CutOutProps) {
  return (
    <Tile
      {...props}
      corner={6}
      mark="M10 9.2v5.6a.6.6 0 0 0 .9.5l4.7-2.8a.6.6 0 0 0 0-1L10.9 8.7a.6.6 0 0 0-.9.5Z"
    />
  );
}

export function FeedsGlyph(props: CutOutProps) {
  return (
    <Tile
      {...props}
      corner={5.5}
      mark="M12 7.5c.4 2.8 1.7 4.1 4.5 4.5-2.8.4-4.1 1.7-4.5 4.5-.4-2.8-1.7-4.1-4.5-4.5 2.8-.4 4.1-1.7 4.5-4.5Z"
    />
  );
}

/**
 * The solid lens has no line round it, so its radius is 8, where the outlined one has 7.5 plus
 * half a line width.
 */
export function SearchGlyph({ size = 26, color = '#0a0a0a', filled = false }: FilledProps) {
  const handle = 'm21 21-4.5-4.5';
  return (
    <Outline size={size} color={color}>
      {filled ? (
        <Circle cx={11} cy={11} r={8} fill={color} stroke="none" />
      ) : (
        <Circle cx={11} cy={11} r={7.5} />
      )}
      <Path d={handle} strokeWidth={filled ? 2.4 : STROKE} />
    </Outline>
  );
}

/**
 * Read only while a glyph renders, when the module has long run, so it may stand below its first
 * use.
 */
const STROKE = 1.9;

function Tile({
  size = 26,
  color = '#0a0a0a',
  filled = false,
  bg = '#fff',
  corner,
  mark,
}: CutOutProps & { corner: number; mark: string }) {
  // With `filled` false the spreads add nothing and both shapes inherit the group's line; with it
  // true the square takes `color` and the mark `bg`.
  return (
    <Outline size={size} color={color}>
      <Rect x={3} y={3} width={18} height={18} rx={corner} {...(filled && { fill: color, stroke: 'none' })} />
      <Path d={mark} {...(filled && { fill: bg, stroke: 'none' })} />
    </Outline>
  );
}

function Outline({ size, color, children }: Required<Props> & { children: ReactNode }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <G fill="none" stroke={color} strokeWidth={STROKE} strokeLinecap="round" strokeLinejoin="round">
        {children}
      </G>
    </Svg>
  );
}
