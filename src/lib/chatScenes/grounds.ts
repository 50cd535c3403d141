import type { PictureAddress } from '#/platform/picture';
import { GROUNDS } from './groundFile';

const grounds = new Map(Object.entries(GROUNDS));

/** A scene's picture, small and blurred, by the scene's id: it is there in the first frame and costs next to nothing. */
export function sceneGround(id: string): PictureAddress | null {
  const picture = grounds.get(id);
  return picture ? { uri: `data:image/webp;base64,${picture}` } : null;
}
