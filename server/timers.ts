/** Runs the work again and again; a failure is told and ends nothing. Answers how to stop. */
export function repeat(work: () => void, ms: number): () => void {
  const timer = setInterval(() => guarded(work), ms).unref();
  return () => clearInterval(timer);
}

export function guarded(work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(error);
  }
}
