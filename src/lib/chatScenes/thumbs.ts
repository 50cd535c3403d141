import type { PictureSource } from '#/platform/picture';
import * as files from './thumbFiles';

/** The small picture of a scene, by its id; scenes that are no longer offered have none. */
export const SCENE_THUMBS: ReadonlyMap<string, PictureSource> = new Map(Object.entries(files));
