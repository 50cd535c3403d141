import { Resvg } from '@resvg/resvg-js';
import { createRequire } from 'node:module';
import { WRITE_FRAME_H, WRITE_FRAME_W } from '../../src/screens/intro/logoGeometry';

const FONT = createRequire(__filename).resolve(
  '@expo-google-fonts/grand-hotel/400Regular/GrandHotel_400Regular.ttf',
);
export const WORD = { width: WRITE_FRAME_W, height: WRITE_FRAME_H };
/** The ink stands in the middle of the picture. */
const ORIGIN = { x: 9, y: -2 };
/** How long the pen's edge takes to colour a point, as a share of the whole writing. */
const EDGE = 0.03;

type Stroke = [x: number, y: number][];

/** The way of the pen through the letters, in the order of writing; the i gets its dot at the end. */
const STROKES: Stroke[] = [
  [
    [93, 90],
    [87, 97],
    [80, 87],
    [76, 68],
    [80, 50],
    [92, 36],
    [106, 30],
    [117, 31],
    [117, 60],
    [117, 100],
    [117, 136],
  ],
  [
    [159, 19],
    [152, 34],
    [148, 55],
    [143, 72],
    [134, 84],
    [124, 91],
    [134, 97],
    [144, 112],
    [151, 132],
    [158, 148],
    [166, 153],
  ],
  [
    [174, 76],
    [174, 118],
    [178, 130],
    [186, 133],
    [194, 126],
    [199, 112],
    [201, 76],
    [201, 118],
    [204, 130],
    [213, 133],
    [224, 125],
    [232, 110],
    [233, 94],
    [229, 80],
    [222, 76],
  ],
  [
    [262, 76],
    [252, 94],
    [250, 114],
    [256, 129],
    [267, 133],
    [280, 127],
    [288, 110],
    [285, 90],
    [277, 81],
    [270, 88],
    [269, 100],
    [275, 114],
    [285, 122],
    [297, 123],
    [306, 116],
    [309, 108],
  ],
  [
    [172, 44],
    [177, 49],
    [182, 54],
  ],
];

interface Ink {
  /** How much of each pixel is covered, 0 to 255. */
  cover: Uint8Array;
  /** When the pen passes each pixel, 0 to 1. */
  time: Float32Array;
}

/** Straight RGBA pixels of the white word as far as it is written; at 1 it stands whole. */
export function drawWord(ink: Ink, written: number): Buffer {
  const pixels = Buffer.alloc(WORD.width * WORD.height * 4, 255);
  ink.cover.forEach((cover, index) => {
    const passed = (written * (1 + EDGE) - (ink.time[index] ?? 0)) / EDGE;
    pixels[index * 4 + 3] = Math.round(cover * Math.min(1, Math.max(0, passed)));
  });
  return pixels;
}

export function inkOfWord(): Ink {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${WORD.width}" height="${WORD.height}" viewBox="${ORIGIN.x} ${ORIGIN.y} ${WORD.width} ${WORD.height}"><text x="184" y="134" text-anchor="middle" font-family="Grand Hotel" font-size="156" fill="#fff">Kivo</text></svg>`;
  const { pixels } = new Resvg(svg, { font: { fontFiles: [FONT], loadSystemFonts: false } }).render();
  const cover = new Uint8Array(WORD.width * WORD.height).map((_, index) => pixels[index * 4 + 3] ?? 0);
  const way = penWay();
  const time = new Float32Array(cover.length).map((_, index) => {
    if (!cover[index]) return 0;
    const x = (index % WORD.width) + 0.5 + ORIGIN.x;
    const y = Math.floor(index / WORD.width) + 0.5 + ORIGIN.y;
    let nearest = Infinity;
    let when = 0;
    for (const point of way) {
      const distance = (point.x - x) ** 2 + (point.y - y) ** 2;
      if (distance < nearest) [nearest, when] = [distance, point.when];
    }
    return when;
  });
  return { cover, time };
}

/** The pen's places, one a unit of length. */
function penWay(): { x: number; y: number; when: number }[] {
  const places = STROKES.flatMap((stroke) =>
    stroke.slice(1).flatMap(([toX, toY], index) => {
      const [x, y] = stroke[index]!;
      const steps = Math.ceil(Math.hypot(toX - x, toY - y));
      return Array.from({ length: steps }, (_, step) => ({
        x: x + ((toX - x) * step) / steps,
        y: y + ((toY - y) * step) / steps,
      }));
    }),
  );
  return places.map((place, index) => ({ ...place, when: index / (places.length - 1) }));
}
