import { BRAND_A, BRAND_B } from '../../src/lib/brand';
import { DOT, MARK_SIZE } from '../../src/screens/intro/logoGeometry';

// The app's ring: a glossy tube that starts beside a ball and runs clockwise until it has come around to it.
// Everything is measured in the edge of the square that the whole mark fills.

interface Rgba {
  r: number;
  g: number;
  b: number;
  a: number;
}
interface Point {
  x: number;
  y: number;
}
type Colour = readonly [number, number, number];

/** From the mark's centre. */
const BALL: Point = { x: DOT.x / MARK_SIZE, y: DOT.y / MARK_SIZE };
const BALL_RADIUS = 10 / MARK_SIZE;
const RING_RADIUS = Math.hypot(BALL.x, BALL.y);
const TUBE_RADIUS = 7.2 / MARK_SIZE;
/** Between the ball's middle and the ends of the tube, in turns. */
const GAP = 0.115;

const LIGHT = normal(-0.45, -0.65, 0.62);
const BALL_COLOUR = parse('#ffc65c');
const START = parse(BRAND_A);
const MIDDLE = parse('#ff7a5c');
const END = parse(BRAND_B);
const WHITE: Colour = [255, 255, 255];
/** What a colour turns to where no light falls: warmer, not grey. */
const SHADOW: Colour = [0.82, 0.5, 0.48];
const SAMPLES = 3;

/** Square pixels of the mark, `edge` of them standing for `span` marks. `formed` runs from the ball alone to the whole ring. */
export function drawMark(edge: number, span: number, formed: number): Buffer {
  const at = (pixel: number) => ((pixel + 0.5) / edge - 0.5) * span;
  return paint(edge, edge, (x, y) => colourAt({ x: at(x), y: at(y) }, formed));
}

/** The ball alone, on a canvas where one mark is `mark` pixels wide. */
export function drawBall(width: number, height: number, centre: Point, mark: number): Buffer {
  return paint(width, height, (x, y) =>
    ball({ x: (x + 0.5 - centre.x) / mark + BALL.x, y: (y + 0.5 - centre.y) / mark + BALL.y }),
  );
}

/** Straight RGBA, each pixel the average of several points inside it. */
function paint(width: number, height: number, colour: (x: number, y: number) => Rgba | null): Buffer {
  const pixels = Buffer.alloc(width * height * 4);
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) {
      const sum: Rgba = { r: 0, g: 0, b: 0, a: 0 };
      for (let sample = 0; sample < SAMPLES * SAMPLES; sample += 1) {
        const inX = ((sample % SAMPLES) + 0.5) / SAMPLES - 0.5;
        const inY = (Math.floor(sample / SAMPLES) + 0.5) / SAMPLES - 0.5;
        const found = colour(x + inX, y + inY);
        if (!found) continue;
        sum.r += found.r * found.a;
        sum.g += found.g * found.a;
        sum.b += found.b * found.a;
        sum.a += found.a;
      }
      if (sum.a === 0) continue;
      const rgba = [sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, (255 * sum.a) / SAMPLES ** 2];
      pixels.set(rgba.map(Math.round), (y * width + x) * 4);
    }
  }
  return pixels;
}

function colourAt(point: Point, formed: number): Rgba | null {
  return ball(point) ?? (formed > 0 ? tube(point, formed) : null);
}

function ball(point: Point): Rgba | null {
  return shade((point.x - BALL.x) / BALL_RADIUS, (point.y - BALL.y) / BALL_RADIUS, BALL_COLOUR);
}

function tube(point: Point, formed: number): Rgba | null {
  const length = (1 - 2 * GAP) * formed;
  const along = turns(point) - GAP;
  const beyondEnd = along - length;
  // A point outside the arc belongs to the round cap that is nearer.
  const place =
    along >= 0 && beyondEnd <= 0 ? along : beyondEnd > 0 && beyondEnd < 1 - GAP - along ? length : 0;
  const angle = 2 * Math.PI * (place + GAP) + Math.atan2(BALL.y, BALL.x);
  const radius = TUBE_RADIUS * Math.min(1, 0.35 + formed * 6);
  const x = (point.x - RING_RADIUS * Math.cos(angle)) / radius;
  const y = (point.y - RING_RADIUS * Math.sin(angle)) / radius;
  const share = place / (1 - 2 * GAP);
  const colour = share < 0.5 ? mix(START, MIDDLE, share * 2) : mix(MIDDLE, END, share * 2 - 1);
  return shade(x, y, colour);
}

/** How far around the ring a point lies, clockwise from the ball. */
function turns({ x, y }: Point): number {
  const turn = (Math.atan2(y, x) - Math.atan2(BALL.y, BALL.x)) / (2 * Math.PI);
  return turn - Math.floor(turn);
}

/** A round body of radius 1 seen from the front, lit from the upper left. */
function shade(x: number, y: number, colour: Colour): Rgba | null {
  const height = 1 - x * x - y * y;
  if (height < 0) return null;
  const z = Math.sqrt(height);
  const light = Math.max(0, x * LIGHT.x + y * LIGHT.y + z * LIGHT.z);
  const dark: Colour = [colour[0] * SHADOW[0], colour[1] * SHADOW[1], colour[2] * SHADOW[2]];
  const [r, g, b] = mix(mix(dark, colour, Math.min(1, 1.25 * light)), WHITE, 0.6 * light ** 16);
  return { r, g, b, a: 1 };
}

function mix(from: Colour, to: Colour, share: number): [number, number, number] {
  const part = (index: 0 | 1 | 2) => from[index] + (to[index] - from[index]) * share;
  return [part(0), part(1), part(2)];
}

function parse(hex: string): Colour {
  const value = parseInt(hex.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

function normal(x: number, y: number, z: number) {
  const length = Math.hypot(x, y, z);
  return { x: x / length, y: y / length, z: z / length };
}
