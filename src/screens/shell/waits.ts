import { hideProfileShell } from '#/lib/profileShell';
import type { ShellCore } from './core';

type Timer = ReturnType<typeof setTimeout>;

/** What one shell is about to do. */
interface Waits {
  profile?: Timer;
  reads?: Timer;
  dropStories?: () => void;
}
const waits = new WeakMap<ShellCore, Waits>();

export function waitsOf(core: ShellCore): Waits {
  const held = waits.get(core) ?? {};
  waits.set(core, held);
  return held;
}

/** Gives all of that up when the shell ends. */
export function dropWaits(core: ShellCore): void {
  const { profile, reads, dropStories } = waitsOf(core);
  [profile, reads].forEach(clearTimeout);
  dropStories?.();
  hideProfileShell();
}
