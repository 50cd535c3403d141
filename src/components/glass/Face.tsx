/*
 * Draws a glass panel as a stack of SVG shapes filled or outlined with gradients. The theme and
 * raised state select a set of opacities, and the size gives the corner radius and band width.
 * These feed a table of fades, which becomes the gradient definitions that the shapes then refer
 * to by id. Helpers work out boxes and the sheen's outline, and keep dimensions from going
 * negative on very small panels.
 */
import { useId } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Defs, Ellipse, LinearGradient, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import { memo } from '#/lib/memo';
import { BLUE, faceLook, faceShape, PINK } from './faceLooks';

interface Props {
  w: number;
  h: number;
  radius: number;
  raised: boolean;
  dark: boolean;
  /** A blur lies underneath: the body is thinner, so that it shows through. */
  clear: boolean;
}

/** The drawn glass: body, shade, sheen, lines of light, a fringe of colour and a bright spot. */
export const GlassFace = memo(function GlassFace({ w, h, radius, raised, dark, clear }: Props) {
  const look = faceLook(dark, raised);
  const { r, band } = faceShape(w, h, radius);
  // SVG ids are shared across a web document, so each face needs its own prefix, or it could pick
  // up another's gradients.
  const prefix = `glass${useId()}`;
  // `name` must be a key of `fades`, or 'spot', which is defined apart as the one radial gradient.
  const paint = (name: string) => `url(#${prefix}${name})`;
  // Shrinks the box on all sides and the corner by the same amount, so that nested outlines stay
  // parallel: 100 × 40 with corner 20, inset by 2, is 96 × 36 with corner 18.
  const inset = (by: number) => ({ x: by, y: by, ...size(w - 2 * by, h - 2 * by, r - by) });
  const [top, bottom] = look.body;

  // Each entry becomes one linear gradient, its key serving as the id's ending. Stops give the
  // offset first, then the opacity.
  const fades: Record<string, Fade> = {
    body: {
      to: DOWN,
      color: look.ink,
      stops: [
        [0, top * (clear ? 0.45 : 1)],
        [1, bottom * (clear ? 0.3 : 1)],
      ],
    },
    depth: {
      to: DOWN,
      color: '#000000',
      stops: [
        [0.45, 0],
        [1, look.depth],
      ],
    },
    sheen: {
      to: DOWN,
      stops: [
        [0, look.sheen],
        [1, 0],
      ],
    },
    streak: {
      to: ACROSS,
      stops: [
        [0, 0],
        [0.5, look.streak],
        [1, 0],
      ],
    },
    lip: {
      to: DOWN,
      stops: [
        [0.55, 0],
        [1, look.lip],
      ],
    },
    inner: {
      to: DOWN,
      stops: [
        [0, look.inner],
        [0.45, 0],
      ],
    },
    fringe: {
      to: DIAGONAL,
      stops: [
        [0, look.fringe, PINK],
        [0.35, 0, PINK],
        [0.65, 0, BLUE],
        [1, look.fringe, BLUE],
      ],
    },
    rim: {
      to: DIAGONAL,
      stops: [
        [0, look.rim[0]],
        [0.3, look.rim[1]],
        [0.65, look.rim[2]],
        [1, look.rim[3]],
      ],
    },
  };

  // Later shapes paint over earlier ones, so body and shade come first, the lines of light and the
  // spot last. A stroke is centred on its outline, so an outline is inset by at least half its
  // width to stay inside: the rim, 1.2 wide and inset by 0.6, just touches the edge.
  return (
    <Svg width={w} height={h} style={styles.face}>
      <Defs>
        {Object.entries(fades).map(([name, { to, color = '#ffffff', stops }]) => (
          <LinearGradient key={name} id={prefix + name} x1="0" y1="0" x2={to[0]} y2={to[1]}>
            {stops.map(([offset, opacity, own = color]) => (
              <Stop key={offset} offset={offset} stopColor={own} stopOpacity={opacity} />
            ))}
          </LinearGradient>
        ))}
        <RadialGradient id={`${prefix}spot`} cx="0.5" cy="0.5" r="0.5">
          <Stop offset="0" stopColor="#ffffff" stopOpacity={look.spot} />
          <Stop offset="1" stopColor="#ffffff" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Rect {...inset(0)} fill={paint('body')} />
      <Rect {...inset(0)} fill={paint('depth')} />
      <Rect
        {...inset(band / 2 + 0.5)}
        fill="none"
        stroke="#000000"
        strokeWidth={band}
        strokeOpacity={look.band}
      />
      <Path d={upperHalf(w, h, r)} fill={paint('sheen')} />
      <Rect
        x={0.85 * r}
        y={1.4}
        {...size(w - 1.7 * r, Math.max(1.6, 0.075 * h), 0.04 * h)}
        fill={paint('streak')}
      />
      <Rect {...inset(1.5)} fill="none" stroke={paint('lip')} strokeWidth={2} />
      <Rect {...inset(2)} fill="none" stroke={paint('inner')} strokeWidth={1} />
      {look.edge !== undefined && (
        <Rect {...inset(0.25)} fill="none" stroke="#141428" strokeWidth={0.5} strokeOpacity={look.edge} />
      )}
      <Rect {...inset(1.2)} fill="none" stroke={paint('fringe')} strokeWidth={1.4} />
      <Rect {...inset(0.6)} fill="none" stroke={paint('rim')} strokeWidth={1.2} />
      <Ellipse
        cx={Math.min(0.3 * w, 0.95 * r + 2)}
        cy={Math.max(3, 0.22 * h)}
        rx={Math.min(0.16 * w, 0.8 * r)}
        ry={Math.max(1.5, 0.09 * h)}
        fill={paint('spot')}
      />
    </Svg>
  );
});

/** A gradient over the shape's own box; a stop without a colour takes the gradient's. */
interface Fade {
  /**
   * The end point as fractions of the box; the start is its top left corner.
   */
  to: [number, number];
  /**
   * White when absent.
   */
  color?: string;
  /**
   * Offsets also serve as React keys, so they must differ within one fade.
   */
  stops: [offset: number, opacity: number, color?: string][];
}
const DOWN: [number, number] = [0, 1];
const ACROSS: [number, number] = [1, 0];
const DIAGONAL: [number, number] = [1, 1];

function size(width: number, height: number, corner: number) {
  // A panel 3 wide, inset by 2, would come out at -1; it gets 0 instead.
  return { width: Math.max(0, width), height: Math.max(0, height), rx: Math.max(0, corner) };
}

/** One unit inside the upper half. Only its upper corners are round: all four would not fit a pill's half, and spill. */
function upperHalf(w: number, h: number, r: number): string {
  // For 100 × 40 with r = 20, the corner is 19 and the side 1. The path starts at (1, 21), goes up
  // 1, curves to (20, 1), runs 60 across, curves to (99, 20), goes down 1 and closes along the
  // bottom.
  const corner = Math.max(0, r - 1);
  const side = Math.max(0, h / 2 - corner);
  return (
    `M1 ${1 + corner + side}v${-side}a${corner} ${corner} 0 0 1 ${corner} ${-corner}` +
    `h${Math.max(0, w - 2 - 2 * corner)}a${corner} ${corner} 0 0 1 ${corner} ${corner}v${side}Z`
  );
}

/**
 * Out of the layout and deaf to touches, so it neither moves nor blocks what shares its parent.
 */
const styles = StyleSheet.create({ face: { position: 'absolute', top: 0, left: 0, pointerEvents: 'none' } });
