import type { NoteIdle } from './types';

/** What the endless motion adds to a sprite, in its own frame. The order is that of the transforms. */
export interface IdlePose {
  x: number;
  y: number;
  turn: number;
  scale: number;
  scaleY: number;
  opacity: number;
}

/** At a part of the loop, from 0 to 1. */
export function idleAt(idle: NoteIdle, u: number): IdlePose {
  const { phase = 0, bob = 0, drift = 0, slide = 0, sway = 0, spin = 0, pulse = 0, squash = 0 } = idle;
  const swing = (ahead = 0) => Math.sin(2 * Math.PI * (u * (idle.rate || 1) + phase + ahead));
  const way = (((u + phase) % 1) + 1) % 1;
  return {
    x: slide * (0.5 - way) + 0.4 * sway * swing(0.25),
    y: drift * way - bob * swing(),
    turn: sway * swing() + (spin && 360 * (phase + spin * u)),
    scale: 1 + pulse * swing(),
    scaleY: 1 + squash * swing(),
    opacity: slide ? fade(way, 0.08, 0.08) : drift ? fade(way, 0.15, 0.2) : 1,
  };
}

function fade(way: number, rise: number, fall: number): number {
  if (way < rise) return way / rise;
  return way > 1 - fall ? Math.max(0, (1 - way) / fall) : 1;
}
