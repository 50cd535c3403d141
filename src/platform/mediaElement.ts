/** Ways of the browser's own audio and video elements, for the browser halves of sound and video. */

/** A stream, or a recording that doesn't say how long it is, reports an infinite length. */
export function knownLength(element: HTMLMediaElement): number {
  return Number.isFinite(element.duration) ? element.duration : 0;
}

/** Plays, and tells when the browser refuses sound because the user hasn't touched the page yet. */
export function playOrWait(element: HTMLMediaElement, onRefused: () => void): void {
  element.play().catch((error: DOMException) => {
    // Any other failure is told by the element's own events, or is a pause that came first.
    if (error.name === 'NotAllowedError') onRefused();
  });
}

/** The next touch or key, after which sound is allowed. Answers the function that ends the waiting. */
export function onNextTouch(listener: () => void): () => void {
  const end = () => {
    document.removeEventListener('pointerup', told, true);
    document.removeEventListener('keydown', told, true);
  };
  const told = () => {
    end();
    listener();
  };
  document.addEventListener('pointerup', told, true);
  document.addEventListener('keydown', told, true);
  return end;
}

/** Frees the element's decoder and download at once, without waiting for the garbage collector. */
export function unload(element: HTMLMediaElement): void {
  element.pause();
  element.removeAttribute('src');
  element.load();
}
