import sharp, { type Sharp } from 'sharp';
import { refuse } from '../refusal';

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

/** Reads "x,y,w,h" or "x,y,w,h,rot". */
export function readCrop(header: string): Crop {
  const parts = header.split(',').map(Number);
  const [x = NaN, y = NaN, w = NaN, h = NaN, rot = 0] = parts;
  const known = parts.length <= 5 && [x, y, w, h, rot].every((value) => Math.abs(value) <= 1000);
  if (!known || w <= 0 || h <= 0) refuse(400, "That picture's frame could not be read");
  return { x, y, w, h, rot };
}

/** Turns the picture about the middle of the crop, then cuts the square. */
export async function cropPicture(from: string, to: string, crop: Crop): Promise<void> {
  const upright = await pixels(sharp(from).autoOrient());
  const { width, height } = upright.info;
  const side = Math.max(1, Math.round(crop.w * width));
  const turned =
    crop.rot === 0 ? upright : await pixels(open(upright).rotate(crop.rot, { background: '#000' }));

  // Where the middle of the crop has gone, seen from the middle of the picture.
  const angle = (crop.rot * Math.PI) / 180;
  const dx = (crop.x + crop.w / 2 - 0.5) * width;
  const dy = (crop.y + crop.h / 2 - 0.5) * height;
  const middleX = turned.info.width / 2 + dx * Math.cos(angle) - dy * Math.sin(angle);
  const middleY = turned.info.height / 2 + dx * Math.sin(angle) + dy * Math.cos(angle);

  const across = span(middleX - side / 2, side, turned.info.width);
  const down = span(middleY - side / 2, side, turned.info.height);
  const square = open(turned)
    .extract({ left: across.start, width: across.length, top: down.start, height: down.length })
    .extend({
      left: across.before,
      right: across.after,
      top: down.before,
      bottom: down.after,
      background: '#000',
    });
  const cut = await pixels(square);
  const most = { width: LARGEST_SIDE, height: LARGEST_SIDE, withoutEnlargement: true };
  await open(cut).resize(most).flatten({ background: '#000' }).jpeg({ quality: 90 }).toFile(to);
}

type Pixels = Awaited<ReturnType<typeof pixels>>;

function pixels(picture: Sharp) {
  return picture.raw().toBuffer({ resolveWithObject: true });
}

function open({ data, info }: Pixels): Sharp {
  return sharp(data, { raw: { width: info.width, height: info.height, channels: info.channels } });
}

/** The part of a line that the picture covers, and how much is missing on either side. */
function span(from: number, side: number, size: number) {
  const first = Math.round(from);
  const start = Math.min(Math.max(first, 0), size - 1);
  const end = Math.min(Math.max(first + side, start + 1), size);
  const length = Math.min(end - start, side);
  const before = Math.min(Math.max(start - first, 0), side - length);
  return { start, length, before, after: side - length - before };
}
