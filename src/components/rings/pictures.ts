import type { RingArt, RingLayer } from './kit';
import { fadeOf } from './motion';

/** Below this the outer layers would be specks. */
const SMALL_AVATAR = 34;

/** Flames and crystals reach beyond the ring's box, by this many of its 100 units at most. */
export const MARGIN = 5;

const cores = new Map<RingArt, readonly RingLayer[]>();
const stills = new Map<readonly RingLayer[], string>();
const singles = new Map<RingLayer, string>();

export function shownLayers(art: RingArt, avatarSize: number): readonly RingLayer[] {
  if (avatarSize >= SMALL_AVATAR) return art.layers;
  return kept(cores, art, () => art.layers.filter((layer) => layer.core));
}

export function layerPicture(layer: RingLayer): string {
  return kept(singles, layer, () => picture(layer.el));
}

/** All layers as they stand when the loop begins, in one picture: phones that get no motion save the views too. */
export function stillPicture(layers: readonly RingLayer[]): string {
  return kept(stills, layers, () => picture(layers.map(asGroup).join('')));
}

function asGroup(layer: RingLayer, index: number): string {
  const opacity = fadeOf(layer)?.outputRange[0] ?? 1;
  const withOwnIds = layer.el.replace(/ id="|url\(#/g, (start) => `${start}l${index}`);
  return `<g opacity="${opacity.toFixed(4)}">${withOwnIds}</g>`;
}

function picture(content: string): string {
  const side = 100 + 2 * MARGIN;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${-MARGIN} ${-MARGIN} ${side} ${side}">${content}</svg>`;
}

function kept<K, V>(values: Map<K, V>, key: K, make: () => V): V {
  const known = values.get(key);
  if (known !== undefined) return known;
  const made = make();
  values.set(key, made);
  return made;
}
