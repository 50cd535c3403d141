// Draws every picture of the logo: `npx tsx scripts/art/logo.ts`. The pictures are committed with it.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp, { type OverlayOptions } from 'sharp';
import {
  MARK_SIZE,
  REST,
  RING_CELL_SCALE,
  RING_COLS,
  RING_FRAMES,
  WRITE_COLS,
  WRITE_FRAMES,
} from '../../src/screens/intro/logoGeometry';
import { drawBall, drawMark } from './ring';
import { drawWord, inkOfWord, WORD } from './word';

const ROOT = join(__dirname, '..', '..');
const ASSETS = join(ROOT, 'assets');
/** Pixels for each unit of the layout, enough for the sharpest screens. */
const DENSITY = 3;
const ICON = 1024;
const BACKGROUND = '#0a0b0f';
/** The picture of the dot, which is laid over the middle of the window. */
const DOT_CANVAS = { width: 200, height: 300 };

interface Frame {
  width: number;
  height: number;
  pixels: Buffer;
}

async function main() {
  for (const folder of ['kivo-forming', 'kivo-write']) mkdirSync(join(ASSETS, folder), { recursive: true });

  const cell = Math.round(MARK_SIZE * RING_CELL_SCALE * DENSITY);
  const ring = Array.from({ length: RING_FRAMES }, (_, index) => ({
    width: cell,
    height: cell,
    pixels: drawMark(cell, RING_CELL_SCALE, index / (RING_FRAMES - 1)),
  }));
  await saveSheet(ring, RING_COLS, 'kivo-forming/sheet.png');

  const ink = inkOfWord();
  const word = Array.from({ length: WRITE_FRAMES }, (_, index) => ({
    ...WORD,
    pixels: drawWord(ink, (index + 1) / WRITE_FRAMES),
  }));
  await saveSheet(word, WRITE_COLS, 'kivo-write/sheet.png');

  const edge = MARK_SIZE * DENSITY;
  await save({ width: edge, height: edge, pixels: drawMark(edge, 1, 1) }, 'kivo-ring-3d.png');
  await saveIcon();
  await saveDot();
}

/** The mark stays inside the circle that phones cut their icons to. */
async function saveIcon() {
  const pixels = drawMark(ICON, 1.75, 1);
  const icon = toImage({ width: ICON, height: ICON, pixels }).flatten({ background: BACKGROUND });
  await icon.png({ palette: true, effort: 10 }).toFile(join(ASSETS, 'icon.png'));
}

/** The picture is part of the code: the screen between two versions of the app has no other files. */
async function saveDot() {
  const [width, height] = [DOT_CANVAS.width * DENSITY, DOT_CANVAS.height * DENSITY];
  const centre = { x: width / 2 + REST.x * DENSITY, y: height / 2 + REST.y * DENSITY };
  const pixels = drawBall(width, height, centre, MARK_SIZE * DENSITY);
  const png = await toImage({ width, height, pixels }).png({ palette: true, effort: 10 }).toBuffer();
  writeFileSync(
    join(ROOT, 'src', 'lib', 'dotImage.ts'),
    `// Written by scripts/art/logo.ts.

/** The size at which the picture is shown. */
export const DOT_CANVAS = { width: ${DOT_CANVAS.width}, height: ${DOT_CANVAS.height} };
export const DOT_DATA_URI =
  'data:image/png;base64,${png.toString('base64')}';
`,
  );
}

async function saveSheet(frames: Frame[], columns: number, name: string) {
  const { width, height } = frames[0]!;
  const placed: OverlayOptions[] = frames.map((frame, index) => ({
    input: frame.pixels,
    raw: { width, height, channels: 4 },
    left: (index % columns) * width,
    top: Math.floor(index / columns) * height,
  }));
  const size = { width: width * columns, height: height * Math.ceil(frames.length / columns) };
  const sheet = sharp({ create: { ...size, channels: 4, background: '#00000000' } }).composite(placed);
  await sheet.png({ palette: true, quality: 95, effort: 10 }).toFile(join(ASSETS, name));
}

async function save(frame: Frame, name: string) {
  await toImage(frame).png({ compressionLevel: 9 }).toFile(join(ASSETS, name));
}

function toImage({ width, height, pixels }: Frame) {
  return sharp(pixels, { raw: { width, height, channels: 4 } });
}

void main();
