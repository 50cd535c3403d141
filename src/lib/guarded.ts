/** For a video's player, which may have been released meanwhile: its failure changes nothing but its picture. */
export function guarded(work: () => void): void {
  try {
    work();
  } catch (error) {
    console.warn('the video player failed', error);
  }
}
