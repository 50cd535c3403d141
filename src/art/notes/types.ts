/** The card that all coordinates of a scene belong to. */
export const CW = 300;
export const CH = 180;

/**
 * A row of motion: the part of the play that has passed, the middle of the sprite on the card, its scale (1), turn in
 * degrees (0), opacity (1) and extra scale along its own height (1).
 */
export type NoteKeyframe = readonly [
  t: number,
  x: number,
  y: number,
  scale?: number,
  rotation?: number,
  opacity?: number,
  scaleY?: number,
];

/** A row with every column filled. */
export type FullKeyframe = readonly [
  t: number,
  x: number,
  y: number,
  scale: number,
  rotation: number,
  opacity: number,
  scaleY: number,
];

/** An endless motion on top of the play. Lengths are card units; what is absent or 0 is off. */
export interface NoteIdle {
  /** Part of a loop that the motion is ahead. */
  phase?: number;
  /** Swings a loop (1) of bob, sway, pulse and squash. */
  rate?: number;
  bob?: number;
  /** Downwards over a loop, fading in and out. */
  drift?: number;
  /** From right to left over a loop, fading in and out. */
  slide?: number;
  sway?: number;
  /** Turns a loop. */
  spin?: number;
  pulse?: number;
  squash?: number;
}

export interface NoteSprite {
  /** A whole SVG document of 40 by 40 units around the origin. Equal sprites share one text. */
  xml: string;
  /** The side of its square on the card, before the factor 1.2. */
  size: number;
  kf: readonly NoteKeyframe[];
  idle?: NoteIdle;
}

/** What lists and pickers show of a scene. */
export interface NoteSceneInfo {
  id: string;
  name: string;
  paper: string;
  /** For what is written on the scene. */
  text: string;
  accent: string;
}

export interface NoteScene extends NoteSceneInfo {
  /** Its figures stand at the sides, and leave room for words between them. */
  aisle: boolean;
  /** Milliseconds of one play. */
  dur: number;
  /** A whole SVG document of the card's shape. */
  bg: string;
  /** Back to front. */
  sprites: readonly NoteSprite[];
}
