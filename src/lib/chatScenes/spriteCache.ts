import { spriteDoc } from '#/art/svg';
import { SCENE_SPRITES, type SpriteKey } from './sprites';

const pictures = new Map<string, string>();

/** A sprite as a picture of its own. Pieces that look the same share one text, whatever scene they are in. */
export function spriteXml(sprite: SpriteKey, color: string, accent?: string, label = ''): string {
  const key = JSON.stringify([sprite, color, accent, label]);
  let xml = pictures.get(key);
  if (!xml) {
    xml = spriteDoc(SCENE_SPRITES[sprite](color, accent || color, label));
    pictures.set(key, xml);
  }
  return xml;
}
