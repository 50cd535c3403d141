import type { CropEntry } from '#/contract/overlays';
import type { Box } from './records';

type Shape = number | null | undefined;

/** Of a page or a picture; anything else would be a line, or nothing. */
const isShape = (value: Shape): value is number => Boolean(value && value >= 0.1 && value <= 10);

/** The page that a story was made on, as large as fits on this screen. An older story takes the screen as it is. */
export function pageOn(screen: Box, framing: Pick<CropEntry, 'aspect'> | null): Box {
  const aspect = framing?.aspect;
  if (!isShape(aspect)) return screen;
  const w = Math.min(screen.w, screen.h * aspect);
  return { w, h: w / aspect };
}

/** What covers a box and has a shape of its own, height / width. Without a known one it is just as large. */
export function covering(box: Box, ar: Shape): Box {
  if (!isShape(ar)) return box;
  const w = Math.max(box.w, box.h / ar);
  return { w, h: w * ar };
}

/** The style of a view that lies in the middle of a box. */
export function centredIn(box: Box, { w, h }: Box) {
  return { position: 'absolute', left: (box.w - w) / 2, top: (box.h - h) / 2, width: w, height: h } as const;
}
