/*
 * Turns a scene's record into what a chat can show: a painted background and a flat list of placed
 * pieces. The id leads to the record and to a seed; each layer then makes its pieces from its own
 * generator, and the result is kept for the next call with that id.
 */
import { draw, pick, rng } from '#/art/kit';
import { sceneRecord, sceneSeed } from './catalogue';
import { spriteXml } from './spriteCache';
import type { ChatScene, SceneLayer, ScenePiece } from './types';

const built = new Map<string, ChatScene>();

/** The scene with its picture painted and its pieces placed; null when the id names none. Built once. */
export function chatScene(id: string | null | undefined): ChatScene | null {
  const record = sceneRecord(id);
  if (!record) return null;
  let scene = built.get(record.id);
  if (!scene) {
    const seed = sceneSeed(record.id);
    const pieces = record.layers.flatMap((layer, index) => piecesOf(layer, index, seed));
    scene = { ...record, bg: record.bgFn(), pieces };
    built.set(record.id, scene);
  }
  return scene;
}

/** The order of the draws decides every layout: one whose result isn't used is made all the same. */
function piecesOf(layer: SceneLayer, index: number, seed: number): ScenePiece[] {
  // The layer's index is part of the seed, so draws added to one layer leave the others alone:
  // seed 3 and layer 1 give 393 + 977 = 1370. Moving a layer reshuffles it.
  const next = rng((seed * 131 + index * 977) >>> 0);
  const { at, colors = ['#ffffff'], accents, labels, jit = 0.5, rot = 0, angle = 0 } = layer;
  const [small, large = small] = layer.size ?? [0];
  const [left, right] = layer.x ?? [0.05, 0.95];
  const [top, bottom] = layer.y ?? [0, 1];
  const count = at?.length ?? layer.n ?? 0;

  return Array.from({ length: count }, (_, i) => {
    const row = at?.[i];
    const color = row?.[3] || pick(next, colors);
    const accent = accents && pick(next, accents);
    const label = labels?.[i % labels.length];
    const x = row?.[0] ?? draw(next, left, right);
    const y = row?.[1] ?? draw(next, top, bottom);
    // A zero size in a row means "draw one", while a zero x or y is a real place and is kept.
    const size = row?.[2] || draw(next, small, large);
    const begin = next();
    // Starts are spread evenly, then shifted: piece 3 of 10 with jit 0.5 and a draw of 0.4 gets
    // 3.2 / 10 = 0.32.
    const ph = layer.even === false ? begin : (i + jit * begin) / count;
    const ph2 = next();
    const r0 = angle + (rot ? draw(next, -rot, rot) : 0);
    let dir = layer.dir ?? (next() < 0.5 ? -1 : 1);
    if (layer.alternate) dir = i % 2 ? -1 : 1;
    const k = row?.[4] ?? (i + 1) / count;
    const xml = spriteXml(layer.sprite, color, accent, label);
    const { alpha = 1 } = layer;
    return { key: `${index}_${i}`, layer: index, xml, x, y, size, ph, ph2, r0, dir, k, alpha };
  });
}
