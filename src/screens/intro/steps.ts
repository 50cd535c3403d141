interface Frames {
  frames: number;
  /** Into how many equal parts the progress from 0 to 1 falls. */
  parts: number;
  /** How much of the progress the step from one frame to the next takes: next to nothing. */
  gap: number;
}

/** An interpolation that stands still during each frame and jumps to the next. */
export function steps({ frames, parts, gap }: Frames, valueOf: (frame: number) => number) {
  const inputRange: number[] = [];
  const outputRange: number[] = [];
  for (let frame = 0; frame < frames; frame += 1) {
    const from = frame / parts;
    const to = frame === frames - 1 ? Math.max(1, from) : (frame + 1) / parts - gap;
    inputRange.push(from);
    outputRange.push(valueOf(frame));
    if (to <= from) continue;
    inputRange.push(to);
    outputRange.push(valueOf(frame));
  }
  return { inputRange, outputRange, extrapolate: 'clamp' as const };
}
