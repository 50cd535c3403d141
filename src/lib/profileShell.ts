import { createStore, useStore } from './store';

/** A page that stays longer than this belongs to a profile that never opened. */
const LONGEST_MS = 4000;

const shown = createStore<{ name: string } | null>(null);
let timer: ReturnType<typeof setTimeout> | undefined;

/** Answers the tap at once, while the profile itself is still being built. */
export function showProfileShell(name?: string | null): void {
  clearTimeout(timer);
  timer = setTimeout(hideProfileShell, LONGEST_MS);
  shown.set({ name: name ?? '' });
}

export function hideProfileShell(): void {
  clearTimeout(timer);
  shown.set(null);
}

export const isProfileShellUp = () => shown.get() !== null;
export const useProfileShell = () => useStore(shown);
