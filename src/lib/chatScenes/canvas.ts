import { box, coverDoc, linear, radial, type Paint, type Stop } from '#/art/svg';

export const CANVAS_WIDTH = 390;
export const CANVAS_HEIGHT = 844;

export { draw as between } from '#/art/kit';

/** A heart around the origin, 24 wide and 21 tall, its point down. */
export const heartPath =
  'M0 10C-4 6.4 -12 1.6 -12 -4C-12 -8.2 -9.2 -11 -6 -11C-3.2 -11 -1 -9.6 0 -7.5' +
  'C1 -9.6 3.2 -11 6 -11C9.2 -11 12 -8.2 12 -4C12 1.6 4 6.4 0 10Z';

/** The picture behind a chat. */
export function page(definitions: string, body: string): string {
  return coverDoc(CANVAS_WIDTH, CANVAS_HEIGHT, definitions, body);
}

/** A gradient from the top left corner to (x2, y2), in parts of the painted shape's box. */
export function lin(id: string, stops: readonly Stop[], x2 = 0, y2 = 1): string {
  return linear(id, stops, { x2, y2 });
}

export function fillAll(paint: Paint): string {
  return box(0, 0, CANVAS_WIDTH, CANVAS_HEIGHT, paint);
}

/** A light that fades from the middle of a shape to its rim. */
export function glow(id: string, color: string, opacity: number): string {
  return radial(id, [[0, color, opacity], [1, color, 0]]); // prettier-ignore
}

/** A band as wide as the canvas. */
export function band(y: number, height: number, paint: Paint): string {
  return box(0, y, CANVAS_WIDTH, height, paint);
}
