import { serverAddress } from '#/config';
import type { CropEntry, LayerPlace, MediaCrop, OverlayStroke, StoryOverlay } from '#/contract/overlays';
import { gifSource } from '#/shared/gifService';

/** The width that sizes of layers are given for. */
export const OVERLAY_REF_WIDTH = 400;

/** What the media is shown in. */
export interface Box {
  w: number;
  h: number;
}

export const UNFRAMED: Readonly<MediaCrop> = { scale: 1, x: 0, y: 0, rotate: 0 };

/** How much larger than stored layers are drawn in a box. */
export const layerFactor = (box: Box): number => box.w / OVERLAY_REF_WIDTH;

/** Only what is absent is replaced: an `x` of 0 is the left edge. */
export function placeOf({ x = 0.5, y = 0.5, scale = 1, rotate = 0 }: LayerPlace): Required<LayerPlace> {
  return { x, y, scale, rotate };
}

/** A story's framing stands among its layers. */
export function framingOf(layers: readonly StoryOverlay[] | null | undefined): CropEntry | null {
  return layers?.find((layer) => layer.type === 'crop') ?? null;
}

export function framingTransform(crop: Partial<MediaCrop> | null | undefined, { w, h }: Box) {
  const { scale, x, y, rotate } = crop ?? UNFRAMED;
  return [
    { translateX: (x || 0) * w },
    { translateY: (y || 0) * h },
    { scale: scale || 1 },
    { rotate: `${rotate || 0}deg` },
  ];
}

/** Null for media that was left as it lay. */
export function storedFraming(crop: MediaCrop): MediaCrop | null {
  const touched = crop.scale !== 1 || crop.x !== 0 || crop.y !== 0 || crop.rotate !== 0;
  return touched ? crop : null;
}

export function strokePath(pts: OverlayStroke['pts'] | undefined, { w, h }: Box): string {
  if (!pts || pts.length < 2) return '';
  return pts
    .map(([x, y], index) => `${index === 0 ? 'M' : 'L'}${(x * w).toFixed(1)} ${(y * h).toFixed(1)}`)
    .join(' ');
}

/** Pictures of the app's own server are kept without its name, which is another one on another phone. */
export const storedGif = (url: string): string => gifSource(url) ?? url;

/** Null for a picture from anywhere else than the GIF service or the app's own server. */
export function gifAddress(url: string): string | null {
  const source = gifSource(url);
  return source?.startsWith('/') ? serverAddress(source) : source;
}
