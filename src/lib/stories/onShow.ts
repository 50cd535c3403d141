import { createBus } from '../store';

const gone = createBus();
let shown = 0;

/** A story viewer is up, or still shrinks into the picture that it grew from, until the returned function is called. */
export function storiesShown(): () => void {
  shown += 1;
  return () => {
    shown -= 1;
    if (shown === 0) gone.emit();
  };
}

export const areStoriesShown = () => shown > 0;
export const onStoriesGone = gone.on;

/** Settles when no story viewer is up, for whatever would move that picture away. */
export async function whenStoriesAreGone(): Promise<void> {
  if (shown === 0) return;
  await new Promise<void>((go) => {
    const stop = gone.on(() => {
      stop();
      go();
    });
  });
}
