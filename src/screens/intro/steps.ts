interface Frames {
  frames: number;
  /** Into how many equal parts the progress from 0 to 1 falls. */
  parts: number;
}

/**
 * How much of the progress the step from one frame to the next takes. A progress that slows down stands so close to its
 * end for a while that anything larger shows: the window lies between two frames then.
 */
const GAP = 1e-12;

/** An interpolation that stands still during each frame and jumps to the next. */
export function steps({ frames, parts }: Frames, valueOf: (frame: number) => number) {
  const inputRange: number[] = [];
  const outputRange: number[] = [];
  for (let frame = 0; frame < frames; frame += 1) {
    const from = frame / parts;
    const to = frame === frames - 1 ? Math.max(1, from) : (frame + 1) / parts - GAP;
    inputRange.push(from);
    outputRange.push(valueOf(frame));
    if (to <= from) continue;
    inputRange.push(to);
    outputRange.push(valueOf(frame));
  }
  return { inputRange, outputRange, extrapolate: 'clamp' as const };
}
