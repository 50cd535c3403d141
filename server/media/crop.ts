import sharp, { type Sharp } from 'sharp';
import { PHOTO_GROUND } from '#/shared/photoGround';
import { refuse } from '../refusal';
import { createTurns } from '../turns';

/** A square of a picture, as fractions of its width and height, and by how far the picture was turned. */
export interface Crop {
  x: number;
  y: number;
  w: number;
  h: number;
  /** Clockwise, in degrees. */
  rot: number;
}

const LARGEST_SIDE = 1080;
/** The app's frame never leaves its picture; a little room is for rounding and other apps. */
const LARGEST_FRAME = 4;
/** A phone's 108 million pass; much more would take the memory of everybody else. */
export const MOST_POINTS = 120_000_000;

/** Reads "x,y,w,h" or "x,y,w,h,rot". */
export function readCrop(header: string): Crop {
  const parts = header.split(',').map(Number);
  const [x = NaN, y = NaN, w = NaN, h = NaN, rot = 0] = parts;
  const known =
    parts.length <= 5 &&
    [x, y, w, h].every((value) => Math.abs(value) <= LARGEST_FRAME) &&
    Math.abs(rot) <= 1000;
  // A frame beside the picture would be filled up from there, which may take gigabytes.
  const isOnPicture = [x + w / 2, y + h / 2].every((middle) => middle >= 0 && middle <= 1);
  if (!known || w <= 0 || h <= 0 || !isOnPicture) refuse(400, "That picture's frame could not be read");
  return { x, y, w, h, rot };
}

/** One at a time, since each needs the memory of a large picture. */
const inTurn = createTurns(1);

export const cropPicture = (
  from: string,
  to: string,
  crop: Crop,
  whose: string,
  signal?: AbortSignal,
): Promise<void> => inTurn(() => cut(from, to, crop), whose, signal);

/**
 * Turns the picture about the middle of the crop, then cuts the square. Only what the turned square can reach is
 * read, and made no larger than the result needs.
 */
async function cut(from: string, to: string, crop: Crop): Promise<void> {
  const source = sharp(from, { limitInputPixels: MOST_POINTS });
  const { width, height } = (await source.metadata()).autoOrient;
  const side = Math.max(1, Math.round(crop.w * width));
  const reach = crop.rot % 360 === 0 ? side / 2 : (side / 2) * Math.SQRT2 + 1;
  const across = span((crop.x + crop.w / 2) * width, reach, width);
  const down = span((crop.y + crop.h / 2) * height, reach, height);

  const scale = Math.min(1, LARGEST_SIDE / side);
  const scaled = (length: number) => Math.round(length * scale);
  const size = { width: Math.max(1, scaled(across.length)), height: Math.max(1, scaled(down.length)) };
  const region = await pixels(
    source
      .autoOrient()
      .extract({ left: across.start, width: across.length, top: down.start, height: down.length })
      .resize({ ...size, fit: 'fill' })
      .flatten({ background: PHOTO_GROUND }),
  );
  const around = {
    left: scaled(across.before),
    right: scaled(across.after),
    top: scaled(down.before),
    bottom: scaled(down.after),
  };
  const whole = await pixels(open(region).extend({ ...around, background: '#000' }));
  const turned =
    crop.rot % 360 === 0 ? whole : await pixels(open(whole).rotate(crop.rot, { background: '#000' }));
  const { width: w, height: h } = turned.info;
  const edge = Math.min(scaled(side) || 1, w, h);
  await open(turned)
    .extract({ left: Math.floor((w - edge) / 2), top: Math.floor((h - edge) / 2), width: edge, height: edge })
    .jpeg({ quality: 90 })
    .toFile(to);
}

type Pixels = Awaited<ReturnType<typeof pixels>>;

function pixels(picture: Sharp) {
  return picture.raw().toBuffer({ resolveWithObject: true });
}

function open({ data, info }: Pixels): Sharp {
  return sharp(data, { raw: { width: info.width, height: info.height, channels: info.channels } });
}

/** The part of a line around its middle that the picture covers, and how much is missing on either side. */
function span(middle: number, reach: number, size: number) {
  const first = Math.round(middle - reach);
  const last = Math.round(middle + reach);
  const start = Math.min(Math.max(first, 0), size - 1);
  const end = Math.min(Math.max(last, start + 1), size);
  return { start, length: end - start, before: Math.max(0, start - first), after: Math.max(0, last - end) };
}
