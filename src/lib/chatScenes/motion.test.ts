/*
 * Checks `motionAt` at single moments of a loop, one row for each behaviour. Every row is laid
 * over a plain piece and a small base layer, so it names only the settings that matter to it. The
 * loop then compares just the pose fields that the row lists; the others stay unchecked.
 */
import { expect, test } from 'vitest';
import { motionAt } from './motion';
import type { SceneMotion, ScenePiece, ScenePose } from './types';

/**
 * With `ph2` at 0 a wave without a shift starts from zero, and with `dir`, `k` and `alpha` at 1
 * the expected numbers come from the motion alone. A row that needs another value gives it in its
 * last column.
 */
const piece: ScenePiece = {
  ...{ key: '0_0', layer: 0, xml: '', x: 0.5, y: 0.5, size: 20 },
  ...{ ph: 0, ph2: 0, r0: 0, dir: 1, k: 1, alpha: 1 },
};

/**
 * The second row, traced: a rise at 0.05 has y = 1.1 - 1.25 * 0.05 = 1.0375, and it is halfway
 * through its fade-in of 0.1, so `o` is 0.5.
 */
const cases: [
  name: string,
  motion: SceneMotion & { alpha?: number },
  t: number,
  pose: Partial<ScenePose>,
  of?: Partial<ScenePiece>,
][] = [
  ['rises from below', { motion: 'rise' }, 0, { y: 1.1, r: 12, o: 0 }],
  ['fades in', { motion: 'rise' }, 0.05, { y: 1.0375, o: 0.5 }],
  ['swings to the side', { motion: 'rise' }, 0.5, { x: 0.47, y: 0.475, o: 1 }],
  ['fades out', { motion: 'rise' }, 0.9, { o: 0.667 }],
  ['takes 0 as it is', { motion: 'fall', sway: 0, tilt: 0, spin: 0 }, 0.3, { x: 0.5, r: 33 }, { r0: 33 }],
  ['drifts to the right', { motion: 'drift' }, 1, { x: 1.2 }],
  ['drifts to the left', { motion: 'drift' }, 0, { x: 1.2 }, { dir: -1 }],
  ['faces where it goes', { motion: 'drift', face: true }, 0, { r: 180, sy: -1 }],
  ['opens a ring', { motion: 'ring' }, 0.04, { s: 0.376, o: 0.48 }],
  ['shoots across', { motion: 'shoot' }, 0.07, { x: 0.75, y: 0.61, o: 1, r: 43.6 }],
  ['then hides', { motion: 'shoot' }, 0.14, { x: 1, y: 0.72, o: 0 }],
  ['flashes a second time', { motion: 'flash' }, 0.56, { o: 0.55 }],
  ['beats', { motion: 'pulse' }, 0.32, { s: 1.084 }],
  ['runs down the floor', { motion: 'grid', top: 0.535, alpha: 0.85 }, 0.5, { y: 0.656, sy: 1.75, o: 0.7225 }, { alpha: 0.85 }], // prettier-ignore
  ['never blinks', { motion: 'wander', blink: 0 }, 0.6, { o: 1 }],
  ['blinks', { motion: 'wander' }, 0.1, { o: 0.15 }],
];

test.each(cases)('a piece %s', (_, motion, t, pose, of) => {
  const at = motionAt({ sprite: 'dot', dur: 1000, ...motion }, { ...piece, ...of }, t);
  for (const [name, value] of Object.entries(pose)) {
    // Angles in the table have one decimal, so they may differ by less than 0.05; the other fields
    // must agree within 0.0005. The field's name is the message, which tells which part of the
    // pose failed.
    expect(at[name as keyof ScenePose], name).toBeCloseTo(value, name === 'r' ? 1 : 3);
  }
});
