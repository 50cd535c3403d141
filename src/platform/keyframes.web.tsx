import { useLayoutEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { browserKeyframes } from './browserKeyframes';
import { type KeyframeTable, poseStyle } from './keyframeTable';
import type { Clock, ClockOptions, KeyframeViewProps } from './keyframes';

interface BrowserClock extends Clock {
  /** Moves the effect's element from now on. Answers the function that lets go of it. */
  carry(effect: KeyframeEffect): () => void;
}

export function createClock({ duration, endless = false }: ClockOptions): Clock {
  const carried = new Set<Animation>();
  let startedAt: number | null = null;
  /** Where it rests, in milliseconds. */
  let rest = 0;

  const place = (animation: Animation) => {
    const running = startedAt !== null;
    // An endless run has no end to rest at.
    animation.effect?.updateTiming({ duration, fill: 'both', iterations: running && endless ? Infinity : 1 });
    if (running) {
      // A view that comes late is where the others are.
      animation.startTime = startedAt;
    } else {
      animation.pause();
      animation.currentTime = rest;
    }
  };
  const restAt = (position: number) => {
    startedAt = null;
    rest = position;
    carried.forEach(place);
  };

  const clock: BrowserClock = {
    start() {
      startedAt = now();
      carried.forEach(place);
    },
    stop() {
      if (startedAt === null) return;
      const passed = now() - startedAt;
      restAt(endless ? passed % duration : Math.min(passed, duration));
    },
    finish: () => restAt(duration),
    carry(effect) {
      const animation = new Animation(effect);
      carried.add(animation);
      place(animation);
      return () => {
        carried.delete(animation);
        animation.cancel();
      };
    },
  };
  return clock;
}

/** The time of the frame that is being made: all that begins in it begins together. */
function now(): number {
  return Number(document.timeline.currentTime);
}

export function KeyframeView({ clock, table, pose, style, children }: KeyframeViewProps) {
  const view = useRef<View>(null);
  const effect = useRef<KeyframeEffect>(null);
  const steps = useMemo(() => table && browserKeyframes(table), [table]);

  useLayoutEffect(() => {
    if (!clock) return;
    effect.current = new KeyframeEffect(view.current as unknown as Element, null);
    return (clock as BrowserClock).carry(effect.current);
  }, [clock]);
  useLayoutEffect(() => {
    if (steps) effect.current?.setKeyframes(steps);
  }, [clock, steps]);

  return (
    <View ref={view} pointerEvents="none" style={[style, pose ? poseStyle(pose) : steadyStyle(table)]}>
      {children}
    </View>
  );
}

function steadyStyle({ opacity }: KeyframeTable) {
  return typeof opacity === 'number' && { opacity };
}
