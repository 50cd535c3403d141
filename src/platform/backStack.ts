/** Answers true when it took the press: nobody else is asked then. */
export type BackListener = () => boolean;

const stack: { call: BackListener }[] = [];

export function addBackListener(call: BackListener): () => void {
  const entry = { call };
  stack.push(entry);
  return () => {
    const at = stack.indexOf(entry);
    if (at >= 0) stack.splice(at, 1);
  };
}

/** Asks the listeners, the newest first; true when one of them took the press. */
export function pressBack(): boolean {
  for (const entry of [...stack].reverse()) {
    if (!stack.includes(entry)) continue;
    try {
      if (entry.call()) return true;
    } catch (error) {
      console.warn('a back listener failed', error);
    }
  }
  return false;
}

export function hasBackListeners(): boolean {
  return stack.length > 0;
}
