import { createBus } from '../store';

const gone = createBus();
let shown = 0;

/** A story viewer lies over the app, or is shrinking back into the picture that it grew from, until the answer is called. */
export function storiesShown(): () => void {
  shown += 1;
  return () => {
    shown -= 1;
    if (shown === 0) gone.emit();
  };
}

/** For whatever would move that picture away. */
export async function whenStoriesAreGone(): Promise<void> {
  if (shown === 0) return;
  await new Promise<void>((go) => {
    const stop = gone.on(() => {
      stop();
      go();
    });
  });
}
