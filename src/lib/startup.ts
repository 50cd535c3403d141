// The parts of a start wait for each other here without knowing each other.

type MarkName = 'check' | 'left' | 'ready';

const origin = Date.now();
const marks: Partial<Record<MarkName, number>> = {};
const appReady = createLatch();
const introDone = createLatch();

/** Notes how long after the start of the logic something happened for the first time. */
export function markAt(name: MarkName): void {
  marks[name] ??= Date.now() - origin;
}

export function startupMarks(): Partial<Record<MarkName, number>> {
  return { ...marks };
}

/** The stored session is restored and the first screen stands. */
export function markAppReady(): void {
  if (appReady.isSet()) return;
  markAt('ready');
  appReady.set();
}

/** Calls once: at once when it has happened already. Answers the function that ends the wait. */
export const onAppReady = appReady.wait;

/** Nothing of the launch intro covers the app any more. */
export const markIntroDone = introDone.set;
export const onIntroDone = introDone.wait;

function createLatch() {
  let happened = false;
  const waiting = new Set<{ call: () => void }>();
  return {
    isSet: () => happened,
    set() {
      if (happened) return;
      happened = true;
      const calls = [...waiting];
      for (const entry of calls) {
        // One that failed, or that an earlier one has ended, must not stop the others.
        if (!waiting.delete(entry)) continue;
        try {
          entry.call();
        } catch (error) {
          console.warn('a part of the start failed', error);
        }
      }
    },
    wait(call: () => void): () => void {
      if (happened) {
        call();
        return () => undefined;
      }
      const entry = { call };
      waiting.add(entry);
      return () => void waiting.delete(entry);
    },
  };
}
