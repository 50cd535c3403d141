import type { SpriteKey } from './sprites';

/** An animated background for a chat, as it is written down: a still picture and layers of small sprites over it. */
export interface ChatSceneRecord {
  /** Also the theme id that chats keep. */
  id: string;
  name: string;
  /** Decides the colours of what a chat shows over it. */
  dark: boolean;
  /** Shown before the picture is there. */
  paper: string;
  /** Paints the picture: a whole document that covers any shape of screen. */
  bgFn: () => string;
  /** The first one lies at the back. */
  layers: SceneLayer[];
}

/** Copies of one sprite that move in the same way, each from another moment on. */
export type SceneLayer = LayerLook & SceneMotion;

interface LayerLook {
  /** A key of the sprites' table. */
  sprite: SpriteKey;
  /** Each piece takes one at random. */
  colors?: readonly string[];
  accents?: readonly string[];
  /** Handed out in turn. */
  labels?: readonly string[];
  /** How many pieces the generator places; without effect beside `at`. */
  n?: number;
  /** One piece for each row. A size or colour that is left off, or 0 or empty, is drawn like any other. */
  at?: readonly FixedPiece[];
  /** Side of the sprite's box on a stage 390 wide, from and to. */
  size?: readonly [from: number, to?: number];
  /** Where pieces are placed, in parts of the stage. */
  x?: Range;
  y?: Range;
  /** False lets every piece begin at any moment; otherwise they are spread over the loop. */
  even?: boolean;
  /** How far a piece may stray from its own moment, in parts of the gap to the next. */
  jit?: number;
  /** Degrees to either side that a piece may be turned by. */
  rot?: number;
  /** Degrees that all pieces are turned by. */
  angle?: number;
  dir?: Direction;
  alternate?: boolean;
  alpha?: number;
  /** Of one loop, in milliseconds. */
  dur: number;
  /** Has moments too short for the usual number of steps. */
  fine?: boolean;
}

export type FixedPiece = readonly [x: number, y: number, size?: number, color?: string, k?: number];
export type Range = readonly [from: number, to: number];
export type Direction = 1 | -1;

/** How a layer moves. Distances are parts of the stage, angles degrees, rates times a loop; 0 is a value like others. */
export type SceneMotion =
  | {
      motion: 'rise' | 'fall';
      dist?: number;
      from?: number;
      slant?: number;
      sway?: number;
      waves?: number;
      spin?: number;
      tilt?: number;
      fadeIn?: number;
      fadeOut?: number;
      wobble?: number;
      flip?: number;
    }
  | {
      motion: 'drift';
      over?: number;
      bob?: number;
      waves?: number;
      tilt?: number;
      /** The sprite looks to the left and turns to where it goes. */
      face?: boolean;
      flap?: number;
      mirror?: boolean;
    }
  | { motion: 'twinkle'; speed?: number; lo?: number; turn?: number }
  | { motion: 'pulse'; amp?: number }
  | { motion: 'ring'; grow?: number }
  | { motion: 'spin' | 'eq' | 'flash' }
  | { motion: 'bob'; amp?: number; tilt?: number; flip?: number }
  | { motion: 'orbit'; cx: number; cy: number; rx: number; ry: number }
  | { motion: 'wander'; ax?: number; ay?: number; blink?: number; flap?: number; tilt?: number }
  | { motion: 'shoot'; dx?: number; dy?: number }
  | { motion: 'grid'; top: number }
  | { motion: 'flicker'; amp?: number; tilt?: number }
  | { motion: 'sway'; amp?: number; ax?: number; breathe?: number };

/** One copy of a layer's sprite. */
export interface ScenePiece {
  key: string;
  layer: number;
  /** Its picture; pieces that look the same share one text. */
  xml: string;
  x: number;
  y: number;
  size: number;
  /** Where in the layer's loop it begins. */
  ph: number;
  /** Shifts its waves against those of the others. */
  ph2: number;
  r0: number;
  dir: Direction;
  k: number;
  alpha: number;
}

/** Where a piece is at one moment: its middle in parts of the stage, scaled, then turned. */
export interface ScenePose {
  x: number;
  y: number;
  s: number;
  r: number;
  o: number;
  sx: number;
  sy: number;
}

export interface ChatScene extends ChatSceneRecord {
  bg: string;
  pieces: ScenePiece[];
}
