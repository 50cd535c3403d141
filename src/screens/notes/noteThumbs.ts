import { noteScene } from '#/art/notes/catalogue';
import * as files from './noteThumbFiles';

/** Small pictures to pick a scene by. */
export const NOTE_THUMBS: ReadonlyMap<string, number> = new Map(Object.entries(files));

/** What stands for a scene without such a picture: its largest figure, and the first of equals. */
export function heroOf(id: string): string | null {
  const sprites = noteScene(id)?.sprites ?? [];
  const largest = Math.max(...sprites.map(({ size }) => size));
  return sprites.find(({ size }) => size === largest)?.xml ?? null;
}
