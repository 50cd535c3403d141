import { createStore, useStore } from './store';

export interface ToastMessage {
  id: number;
  text: string;
  /** A bold first line; "" for none. */
  title: string;
  kind: 'info' | 'warn';
}

const current = createStore<ToastMessage | null>(null);
let clearing: ReturnType<typeof setTimeout> | undefined;

/** A short message near the bottom edge that goes by itself, above everything that is open. */
export function showToast(
  text: string,
  duration = 1700,
  { title = '', kind = 'info' }: Partial<Pick<ToastMessage, 'title' | 'kind'>> = {},
): void {
  current.set({ id: Date.now() + Math.random(), text, title, kind });
  clearTimeout(clearing);
  clearing = setTimeout(() => current.set(null), duration);
}

/** The newest last. */
const buttons = createStore<readonly { height: number }[]>([]);

/** Toasts stand above the buttons that take so much of the lower edge, until the returned function is called. */
export function keepToastsAbove(height: number): () => void {
  const mine = { height };
  buttons.set((held) => [...held, mine]);
  return () => buttons.set((held) => held.filter((each) => each !== mine));
}

/** How much of the lower edge toasts leave free. */
export function useRoomBelowToasts(): number {
  return useStore(buttons).at(-1)?.height ?? 0;
}

const announced = createStore('');
let forgetting: ReturnType<typeof setTimeout> | undefined;
const HEARD_MS = 3000;

/** Tells those who can't see it what has just happened on the screen. */
export function announce(text: string): void {
  announced.set(text);
  clearTimeout(forgetting);
  // The same words are news again.
  forgetting = setTimeout(() => announced.set(''), HEARD_MS);
}

export function useAnnounced(): string {
  return useStore(announced);
}

export function useToast(): ToastMessage | null {
  return useStore(current);
}
