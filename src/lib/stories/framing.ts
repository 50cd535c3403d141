import type { MediaCrop } from '#/contract/overlays';
import { UNFRAMED } from './records';

/** The shapes that a Moment's card may take besides that of its media. */
export const MOMENT_ASPECTS: readonly { label: string; aspect: number }[] = [
  { label: '1:1', aspect: 1 },
  { label: '4:5', aspect: 0.8 },
  { label: '16:9', aspect: 16 / 9 },
  { label: '9:16', aspect: 0.5625 },
];

/** The zoom at which media that stands whole in a card covers it. */
export function fillScale(card: number, media: number): number {
  return Math.max(card / media, media / card, 1);
}

/** What a Moment's framing settles at when the fingers leave: whole, filling or upright if it nearly was. */
export function snapFraming({ scale, x, y, rotate }: MediaCrop, fill: number): MediaCrop {
  const upright = Math.round(rotate / 90) * 90;
  const snapped = {
    scale: Math.abs(scale - 1) < 0.12 ? 1 : Math.abs(scale - fill) < 0.08 * fill ? fill : scale,
    x,
    y,
    // Adding 0 takes the sign off a zero.
    rotate: Math.abs(rotate - upright) < 6 ? upright + 0 : rotate,
  };
  if (snapped.scale !== 1) return snapped;
  return { ...snapped, x: Math.abs(x) < 0.07 ? 0 : x, y: Math.abs(y) < 0.07 ? 0 : y };
}

/** Turns add up: four of them lead to 360. */
export function quarterTurn(crop: MediaCrop): MediaCrop {
  return { ...crop, rotate: Math.round(crop.rotate / 90) * 90 + 90 };
}

export function filling(card: number, media: number): MediaCrop {
  return { ...UNFRAMED, scale: fillScale(card, media) };
}
