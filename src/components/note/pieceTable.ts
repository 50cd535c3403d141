import { idleAt } from '#/art/notes/idle';
import { playedKf } from '#/art/notes/motion';
import type { NoteIdle, NoteSprite } from '#/art/notes/types';
import type { KeyframeTable, Pose } from '#/platform/keyframes';

/** Of a sprite's square, over the size that its scene gives it. */
const ROOM = 1.2;
const IDLE_STEPS = 96;

export function sideOf({ size }: NoteSprite, k: number): number {
  return size * ROOM * k;
}

/** A sprite's play on a card `k` times as wide as its scene. */
export function playTable(sprite: NoteSprite, k: number): KeyframeTable {
  const rows = playedKf(sprite.kf);
  const half = sideOf(sprite, k) / 2;
  return {
    offsets: rows.map(([t]) => t),
    x: rows.map(([, x]) => x * k - half),
    y: rows.map(([, , y]) => y * k - half),
    scale: rows.map((row) => row[3]),
    rotation: rows.map((row) => row[4]),
    opacity: rows.map((row) => row[5]),
    scaleY: rows.map((row) => row[6]),
  };
}

/** The endless motion at one moment of its loop, or through all of it. */
export function idlePose(idle: NoteIdle, k: number, u = 0): Pose {
  const { x, y, turn, scale, scaleY, opacity } = idleAt(idle, u);
  const fades = idle.slide || idle.drift;
  return { x: x * k, y: y * k, rotation: turn, scale, scaleY, ...(fades && { opacity }) };
}

export function idleTable(idle: NoteIdle, k: number): KeyframeTable {
  const offsets = Array.from({ length: IDLE_STEPS + 1 }, (_, step) => step / IDLE_STEPS);
  const poses = offsets.map((u) => idlePose(idle, k, u));
  const along = (property: keyof Pose) => poses.map((pose) => pose[property] ?? 0);
  return {
    offsets,
    x: along('x'),
    y: along('y'),
    rotation: along('rotation'),
    scale: along('scale'),
    scaleY: along('scaleY'),
    ...((idle.slide || idle.drift) && { opacity: along('opacity') }),
  };
}
