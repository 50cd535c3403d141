import { createStore, useStore } from './store';

export interface ToastMessage {
  id: number;
  text: string;
  /** A bold first line; "" for none. */
  title: string;
  kind: 'info' | 'warn';
  /** How much higher than others it stands, so as to cover no buttons. */
  lift: number;
}

const current = createStore<ToastMessage | null>(null);
let clearing: ReturnType<typeof setTimeout> | undefined;

/** A short message near the bottom edge that goes by itself, above everything that is open. */
export function showToast(
  text: string,
  duration = 1700,
  { title = '', kind = 'info', lift = 0 }: Partial<Pick<ToastMessage, 'title' | 'kind' | 'lift'>> = {},
): void {
  current.set({ id: Date.now() + Math.random(), text, title, kind, lift });
  clearTimeout(clearing);
  clearing = setTimeout(() => current.set(null), duration);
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
