import type { SpritePainter } from '#/art/svg';
import { cast } from './cast';
import { love } from './love';
import { nature } from './nature';
import { party } from './party';
import { props } from './props';
import { sky } from './sky';

const all = { ...love, ...nature, ...sky, ...party, ...props, ...cast };

export type SpriteKey = keyof typeof all;

/**
 * What moves in chat scenes, around the origin, 20 units to each side. The third argument is a short text. Some keys
 * are also those of other tables, which draw other pictures under them.
 */
export const SCENE_SPRITES: Readonly<Record<SpriteKey, SpritePainter>> = all;
