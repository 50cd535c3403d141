/*
 * Works out the pose of one piece from its layer's settings and a moment of its loop, with no
 * state and no clock, so the same input gives the same pose. `motionAt` starts from a resting
 * pose, lays over it what `moved` returns for the layer's kind of motion, and applies the piece's
 * own strength last. Pieces that rise or fall go on to `travel`. Positions are fractions of the
 * stage with y growing downwards, rotation is in degrees, and the rest are factors. The keyframe
 * code samples this at many moments and turns the poses into stage pixels.
 */
import { CANVAS_HEIGHT, CANVAS_WIDTH } from './canvas';
import type { SceneLayer, SceneMotion, ScenePiece, ScenePose } from './types';

const TURN = 2 * Math.PI;
/**
 * The part of a loop in which a shooting piece is seen: with a `dur` of 8000 it crosses in 1120 ms
 * and stays hidden for the other 6880.
 */
const SHOT = 0.14;

/** Where a piece of a layer is at a moment of its loop, from 0 to 1. */
export function motionAt(layer: SceneLayer, piece: ScenePiece, t: number): ScenePose {
  const { x, y, r0, alpha } = piece;
  // The spread comes last, so a motion replaces the resting values it returns and keeps those it
  // leaves out. A motion that returns `r` therefore drops `r0` unless it adds it itself, as
  // `travel` does. A field set to undefined would also replace its default, so leave it out
  // instead.
  const pose = { x, y, s: 1, r: r0, o: 1, sx: 1, sy: 1, ...moved(layer, piece, t) };
  // The motion's own light is multiplied by the piece's, so a fade still ends at 0 for a faint
  // piece. Nothing is clamped here; `placed` in the keyframe code keeps opacity between 0 and 1.
  return { ...pose, o: pose.o * alpha };
}

/**
 * Returns only the fields that the motion changes. Defaults in the branches stand in for settings
 * that are undefined; a 0 in a layer is kept as 0.
 */
function moved(layer: SceneLayer, piece: ScenePiece, t: number): Partial<ScenePose> {
  const { x, y, ph2, dir } = piece;
  // `times` is the number of full waves in a loop, and `shift` and `ph2` are parts of a turn. With
  // a whole `times` the value at the end of the loop equals that at its start, so the piece
  // doesn't jump when the loop begins again.
  const wave = (times: number, shift = 0) => Math.sin(TURN * (times * t + shift + ph2));
  /** Turns about an upright or level axis: 1 is full width, 0 edge on. */
  const facing = (times: number) => Math.cos(TURN * (times * t + ph2));

  switch (layer.motion) {
    case 'rise':
    case 'fall':
      return travel(layer, piece, t, wave, facing);
    // Crosses the stage from `over` outside one edge to `over` outside the other, so that the jump
    // back happens out of sight if `over` is wide enough for the piece. With 0.2, x runs from -0.2
    // to 1.2, or back from 1.2 to -0.2 when `dir` is not positive.
    case 'drift': {
      const { over = 0.2, bob = 0.015, waves = 2, tilt = 0, face, flap, mirror } = layer;
      // Half a turn together with the negative `sy` below amounts to a left-right mirror, so the
      // picture faces right without being upside down. `mirror` does the same through `sx`, but
      // for pieces that go left.
      const turned = face && dir > 0;
      // The whole way is the stage plus both margins: with `over` at 0.2 it is 1.4, and half of
      // the loop brings the piece to 0.7 - 0.2 = 0.5, the middle.
      const way = (1 + 2 * over) * t;
      return {
        x: dir > 0 ? way - over : 1 + over - way,
        y: y + bob * wave(waves),
        r: tilt * wave(waves, 0.25) + (turned ? 180 : 0),
        sx: mirror && dir < 0 ? -1 : 1,
        sy: (turned ? -1 : 1) * (flap ? 0.35 + 0.65 * Math.abs(facing(flap)) : 1),
      };
    }
    case 'twinkle': {
      const { speed = 1, lo = 0.15, turn = 0 } = layer;
      // The lower half of the wave is cut to 0, so a piece rests at `lo` for half of each cycle.
      // Squaring the light below makes the glow narrower than the growth: a wave of 0.5 gives a
      // size of 0.85 but, with `lo` at 0.15, an opacity of only 0.3625.
      const light = Math.max(0, wave(speed));
      return { o: lo + (1 - lo) * light * light, s: 0.7 + 0.3 * light, r: turn * t * 360 };
    }
    case 'pulse':
      // Two beats and then a rest: the second comes at 0.32 with 0.7 of the strength. There the
      // first has all but died away, so the default `amp` gives 1 + 0.12 * 0.7 = 1.084.
      return { s: 1 + (layer.amp ?? 0.12) * (bump(t, 0.12, 0.0028) + 0.7 * bump(t, 0.32, 0.0028)) };
    case 'ring':
      // Opacity is 0 at both ends, which hides the jump from the widest ring back to the smallest.
      // At 0.04 the fade-in is half done: 0.96 * 0.5 = 0.48, at a size of 0.3 + 1.9 * 0.04 =
      // 0.376.
      return { s: 0.3 + (layer.grow ?? 1.9) * t, o: (1 - t) * Math.min(1, t / 0.08) };
    case 'spin':
      return { r: 360 * t * dir };
    case 'bob': {
      const { amp = 0.012, tilt = 4, flip } = layer;
      // The tilt runs a quarter of a wave ahead of the height, so it is strongest as the piece
      // passes its middle height. With `flip`, `sx` goes down to -1, which shows the piece
      // mirrored for half of each turn.
      return { y: y + amp * wave(1), r: tilt * wave(1, 0.25), sx: flip ? facing(flip) : 1 };
    }
    case 'orbit': {
      // The piece's own x and y are not used: the centre and radii come from the layer, and `k`
      // scales both radii, which gives pieces of one layer separate paths. The size follows the
      // same sine as the height, so with a positive `ry` a piece is largest, 1.3, at the lowest
      // point, as if nearest.
      const angle = TURN * (t + ph2) * dir;
      return {
        x: layer.cx + layer.rx * piece.k * Math.cos(angle),
        y: layer.cy + layer.ry * piece.k * Math.sin(angle),
        s: 1 + 0.3 * Math.sin(angle),
      };
    }
    case 'wander': {
      const { ax = 0.06, ay = 0.05, blink = 2, flap, tilt = 0 } = layer;
      // A slow wave plus a weaker, quicker one makes the path look irregular, yet whole wave
      // counts close it at the loop's end. The piece strays at most 1.4 * `ax` sideways and 1.5 *
      // `ay` up or down. A `blink` of 0 needs its own case, since a wave that never moves would
      // fix the light at a level set by `ph2`.
      return {
        x: x + ax * wave(1) + 0.4 * ax * wave(2, 0.3),
        y: y + ay * wave(1, 0.25) + 0.5 * ay * wave(3, 0.1),
        o: blink === 0 ? 1 : 0.15 + 0.85 * Math.max(0, wave(blink, 0.4)),
        sx: flap ? 0.3 + 0.7 * Math.abs(facing(flap)) : 1,
        r: tilt * wave(1, 0.5),
      };
    }
    case 'shoot': {
      const { dx = 0.5, dy = 0.22 } = layer;
      // Stops at 1, so the hidden piece waits at its end point until the loop begins again.
      const way = Math.min(1, t / SHOT);
      // `dx` and `dy` are fractions of different sides, so they are scaled to the canvas before
      // the angle is taken; otherwise the trail would not lie along the path. Opacity is a half
      // sine: 0 at the start, 1 at 0.07, and 0 again on arrival.
      return {
        x: x + dx * way,
        y: y + dy * way,
        r: (Math.atan2(dy * CANVAS_HEIGHT, dx * CANVAS_WIDTH) * 360) / TURN,
        o: t < SHOT ? Math.sin(Math.PI * way) : 0,
      };
    }
    case 'grid': {
      // The layer's strength counts twice: lines far away are fainter.
      const near = t * t;
      // Squaring the time makes a line creep near the horizon at `top` and rush towards 1.02, just
      // below the stage. At 0.5 with a `top` of 0.535, y is 0.535 + 0.485 * 0.25 = 0.656 and the
      // line is 1.75 times as thick.
      return {
        y: layer.top + (1.02 - layer.top) * near,
        sy: 1 + 3 * near,
        o: Math.min(1, 3 * t) * (layer.alpha ?? 1),
      };
    }
    case 'eq':
      // `k` sets the pace of each bar: 1 gives 4 waves in a loop, which the absolute value turns
      // into 8 peaks. The height never drops below a quarter.
      return { sy: 0.25 + 0.75 * Math.abs(wave(2 * piece.k + 2)) };
    case 'flash':
      // One strong flash and two weaker echoes. Taking the largest instead of the sum keeps the
      // light at 1 or below where they overlap. The peaks are so narrow that layers need `fine`:
      // at 40 steps with no phase the nearest sample to the echo at 0.56 is 0.55, which shows 0.43
      // instead of 0.55.
      return {
        o: Math.max(bump(t, 0.5, 0.00025), 0.55 * bump(t, 0.56, 0.0004), 0.3 * bump(t, 0.62, 0.0003)),
      };
    case 'flicker': {
      const { amp = 0.18, tilt = 5 } = layer;
      // Stays between -1 and 1, and drives height, width and light together: at 1 with the default
      // `amp` the flame is 1.18 high, 0.919 wide and fully lit; at -1 it is 0.82 high, 1.081 wide
      // and at 0.76.
      const heat = 0.5 * wave(3) + 0.5 * wave(5, ph2);
      return {
        sx: 1 - 0.45 * amp * heat,
        sy: 1 + amp * heat,
        r: tilt * wave(2),
        o: 0.88 + 0.12 * heat,
      };
    }
    case 'sway': {
      // `breathe` is the share of light lost at the dimmest moment: 0.5 moves the opacity between
      // 1 and 0.5. Together with an `amp` of 0 the piece stays still and only its light changes.
      const { amp = 8, ax = 0, breathe } = layer;
      return {
        r: amp * wave(1),
        x: x + ax * wave(1),
        o: breathe ? 1 - breathe * (0.5 + 0.5 * wave(1, 0.3)) : 1,
      };
    }
    default:
      // The piece then stands at its own place with its own rotation.
      return {};
  }
}

function travel(
  layer: Extract<SceneMotion, { motion: 'rise' | 'fall' }>,
  { x, r0, dir }: ScenePiece,
  t: number,
  wave: (times: number, shift?: number) => number,
  facing: (times: number) => number,
): Partial<ScenePose> {
  // The sign turns one formula into both motions. It must be set before the settings are read,
  // because the default of `from` depends on it: a fall runs from -0.1 to 1.15, a rise from 1.1 to
  // -0.15. It also turns `slant` round, so a positive one leads a fall to the right and a rise to
  // the left.
  const down = layer.motion === 'fall' ? 1 : -1;
  const { dist = 1.25, from = down > 0 ? -0.1 : 1.1, slant = 0, sway = 0.03, waves = 1.5 } = layer;
  const { spin, tilt = 12, fadeIn = 0.1, fadeOut = 0.15, wobble, flip } = layer;
  // Added to the width and taken from the height below, so the piece grows wider as it grows
  // flatter. With `flip` the width follows the turn instead, but the height still wobbles.
  const squeeze = wobble ? wobble * wave(3) : 0;
  let o = 1;
  // A fade of 0 is never entered for moments from 0 to 1, so nothing is divided by 0. If the two
  // fades overlap, the fade-in wins.
  if (t < fadeIn) o = t / fadeIn;
  else if (t > 1 - fadeOut) o = Math.max(0, (1 - t) / fadeOut);
  // Any `spin` but 0 takes the place of the tilt; both are added to `r0`. A `spin` of 1.5 turns
  // the piece 540 degrees in a loop, in the direction of `dir`.
  return {
    x: x + down * slant * t + sway * wave(waves),
    y: from + down * dist * t,
    r: r0 + (spin ? spin * 360 * t * dir : tilt * wave(waves, 0.25)),
    o,
    sx: flip ? facing(flip) : 1 + squeeze,
    sy: 1 - squeeze,
  };
}

/** 1 at `middle`, falling off to both sides. */
function bump(t: number, middle: number, width: number): number {
  // `width` is the square of the distance at which the value has dropped to about 0.37: 0.0028
  // stands for about 0.053 of a loop.
  return Math.exp(-((t - middle) ** 2) / width);
}
