import type { RingLayer } from './kit';

/** Opacity over one loop, in straight lines between evenly spaced points. */
export interface Fade {
  inputRange: number[];
  outputRange: number[];
}

export function fadeOf({ pulse, flicker }: RingLayer): Fade | null {
  if (pulse) {
    const [cycles, low, high, phase] = pulse;
    return evenly(
      8 * cycles,
      (t) => low + (high - low) * (0.5 + 0.5 * Math.sin(2 * Math.PI * (cycles * t + phase))),
    );
  }
  return flicker ? flickering(...flicker) : null;
}

/** Jumps through fixed levels and ends on the first, so that the loop closes. */
function flickering(n: number, low: number, high: number): Fade {
  let state = n * 9301 + 49297;
  const levels = Array.from({ length: 3 * n }, () => {
    state = (state * 9301 + 49297) % 233280;
    return low + ((high - low) * state) / 233280;
  });
  return evenly(3 * n, (_, index) => levels[index % levels.length] ?? high);
}

function evenly(steps: number, level: (t: number, index: number) => number): Fade {
  const inputRange = Array.from({ length: steps + 1 }, (_, index) => index / steps);
  return { inputRange, outputRange: inputRange.map(level) };
}
