/** Runs the work again and again; a failure is told and ends nothing. Answers how to stop. */
export function repeat(work: () => void, ms: number): () => void {
  const timer = setInterval(() => guarded(work), ms).unref();
  return () => clearInterval(timer);
}

/** Starts what nobody waits for. A failure, also a late one, is told in the log; without this it would end the server. */
export const guarded: (work: () => unknown) => void = async (work) => {
  try {
    await work();
  } catch (error) {
    console.error(error);
  }
};
