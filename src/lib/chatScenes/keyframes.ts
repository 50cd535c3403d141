import type { KeyframeTable, Pose } from '#/platform/keyframes';
import { CANVAS_WIDTH } from './canvas';
import { motionAt } from './motion';
import { STILL_MOMENT } from './still';
import type { SceneLayer, ScenePiece, ScenePose } from './types';

export interface StageSize {
  w: number;
  h: number;
}

const STEPS = 40;
const FINE_STEPS = 240;
/** The moment just before a loop begins again. */
const END = 0.9999;
/** So near to the ends of the table the jump from a loop's end to its start needs no steps of its own. */
const EDGE = 0.0002;
/** A dragged browser window makes a new size at every step. */
const KEPT_SIZES = 2;

const tables = new WeakMap<ScenePiece, Map<string, KeyframeTable>>();

/** Phones hold each piece as a picture in memory; a larger one is drawn at this side and grows by its scale. */
const LARGEST_SIDE = 420;

/** Of the box that a piece is drawn in. */
export function pieceSide(piece: ScenePiece, stage: StageSize): number {
  return Math.min(LARGEST_SIDE, fullSide(piece, stage));
}

function fullSide({ size }: ScenePiece, { w }: StageSize): number {
  return (size * w) / CANVAS_WIDTH;
}

/** One loop of a piece, measured from the start of its layer's clock. */
export function pieceKeyframes(layer: SceneLayer, piece: ScenePiece, stage: StageSize): KeyframeTable {
  let sizes = tables.get(piece);
  if (!sizes) tables.set(piece, (sizes = new Map()));
  const key = `${stage.w}|${stage.h}`;
  let table = sizes.get(key);
  if (!table) {
    table = sampled(layer, piece, stage);
    sizes.set(key, table);
    if (sizes.size > KEPT_SIZES) sizes.delete(sizes.keys().next().value!);
  }
  return table;
}

export function stillPose(layer: SceneLayer, piece: ScenePiece, stage: StageSize): Pose {
  return placed(motionAt(layer, piece, (STILL_MOMENT + piece.ph) % 1), piece, stage);
}

function sampled(layer: SceneLayer, piece: ScenePiece, stage: StageSize): KeyframeTable {
  const samples = momentsOf(layer.fine ? FINE_STEPS : STEPS, piece.ph);
  const poses = samples.map(({ t }) => placed(motionAt(layer, piece, t), piece, stage));
  const channel = (name: keyof Pose) => {
    const values = poses.map((pose) => pose[name] ?? 0);
    const first = values[0] ?? 0;
    return values.some((value) => Math.abs(value - first) > 0.0001) ? values : first;
  };
  return {
    offsets: samples.map(({ offset }) => offset),
    x: channel('x'),
    y: channel('y'),
    rotation: channel('rotation'),
    scale: channel('scale'),
    scaleX: channel('scaleX'),
    scaleY: channel('scaleY'),
    opacity: channel('opacity'),
  };
}

/**
 * Offsets on the layer's clock, each with the moment of the piece's own loop. Where that loop begins again the piece
 * jumps; without two offsets close to each other it would sweep back over the whole stage.
 */
function momentsOf(steps: number, ph: number): { offset: number; t: number }[] {
  const cut = 1 - ph;
  const samples = Array.from({ length: steps + 1 }, (_, step) => {
    const offset = step / steps;
    return { offset, t: (offset + ph) % 1 };
  });
  if (cut >= 1 - EDGE) samples[steps]!.t = END;
  else if (cut <= EDGE) samples[0]!.t = 0;
  else samples.push({ offset: cut - 0.0001, t: END }, { offset: cut, t: (cut + ph) % 1 });
  samples.sort((a, b) => a.offset - b.offset);
  return samples.filter(({ offset }, index) => offset - (samples[index - 1]?.offset ?? -1) >= 0.000001);
}

function placed(pose: ScenePose, piece: ScenePiece, stage: StageSize): Pose {
  const side = pieceSide(piece, stage);
  return {
    x: pose.x * stage.w - side / 2,
    y: pose.y * stage.h - side / 2,
    rotation: pose.r,
    scale: pose.s * (fullSide(piece, stage) / side),
    scaleX: pose.sx,
    scaleY: pose.sy,
    opacity: Math.min(1, Math.max(0, pose.o)),
  };
}
