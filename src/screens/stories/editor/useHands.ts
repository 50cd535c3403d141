import { useEffect, useRef } from 'react';
import type { GestureResponderHandlers } from 'react-native';
import { useFingers } from '#/components/twoFingers';
import type { Box } from '#/lib/stories/records';
import type { LivePlace, Place } from './livePlace';

interface Rules {
  box: Box;
  /** Keeps a place within its bounds. */
  within: (place: Place) => Place;
  /** How far a finger goes before it moves anything. */
  slop: number;
  /** A touch that is over by then, and moved nothing, is a tap. */
  tapMs: number;
  onTap: () => void;
  /** Something is dragged or pinched, not merely turned. */
  onGrab?: () => void;
  onDrop: (place: Place) => void;
}

interface Change {
  /** Points on the screen. */
  x?: number;
  y?: number;
  factor?: number;
  degrees?: number;
}

export interface Hands {
  touches: GestureResponderHandlers;
  /** The same without fingers, as by a wheel: it is dropped once that rests. */
  nudge: (by: Change) => void;
  /** Moves it exactly so far, and drops nothing. */
  step: (by: Change) => void;
}

/** Fingers that really pinch or turn, and don't only lie there. */
const PINCH = 6;
const TURN = 0.03;
/** So long after its last turn, a wheel counts as let go. */
const NUDGE_MS = 250;

/** Moves, pinches and turns one thing. */
export function useHands(live: LivePlace, rules: Rules): Hands {
  const { box, within, slop, tapMs, onTap, onGrab, onDrop } = rules;
  const base = useRef<Place>(live.get());
  const touch = useRef<{ at: number; moves: boolean; grabs: boolean } | null>(null);
  const letGo = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(letGo.current), []);

  const moved = (from: Place, { x = 0, y = 0, factor = 1, degrees = 0 }: Change): Place =>
    within({
      x: from.x + x / box.w,
      y: from.y + y / box.h,
      scale: from.scale * factor,
      rotate: from.rotate + degrees,
    });

  const touches = useFingers({
    onBase() {
      base.current = live.get();
      touch.current ??= { at: Date.now(), moves: false, grabs: false };
    },
    onMove(now, from) {
      const held = touch.current;
      if (!held) return;
      const [x, y] = [now.middle.x - from.middle.x, now.middle.y - from.middle.y];
      const grabs = Math.hypot(x, y) >= slop || Math.abs(now.distance - from.distance) >= PINCH;
      const turn = now.angle - from.angle;
      if (!held.moves && !grabs && Math.abs(turn) < TURN) return;
      held.moves = true;
      if (grabs && !held.grabs) {
        held.grabs = true;
        onGrab?.();
      }
      const factor = now.distance / from.distance;
      live.move(moved(base.current, { x, y, factor, degrees: (turn * 180) / Math.PI }));
    },
    onEnd() {
      const held = touch.current;
      touch.current = null;
      if (held?.moves) onDrop(live.get());
      else if (held && Date.now() - held.at <= tapMs) onTap();
    },
  });

  const step = (by: Change) => {
    clearTimeout(letGo.current);
    live.move(moved(live.get(), by));
  };
  return {
    touches,
    step,
    nudge(by) {
      step(by);
      letGo.current = setTimeout(() => onDrop(live.get()), NUDGE_MS);
    },
  };
}
