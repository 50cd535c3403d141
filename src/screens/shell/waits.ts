import { hideProfileShell } from '#/lib/profileShell';
import type { ShellCore } from './core';

type Timer = ReturnType<typeof setTimeout>;

/** Timers of one shell. */
interface Waits {
  profile?: Timer;
  reads?: Timer;
  stories?: Timer;
}
const waits = new WeakMap<ShellCore, Waits>();

export function waitsOf(core: ShellCore): Waits {
  const held = waits.get(core) ?? {};
  waits.set(core, held);
  return held;
}

/** For the shell's end. */
export function dropWaits(core: ShellCore): void {
  const { profile, reads, stories } = waitsOf(core);
  [profile, reads, stories].forEach(clearTimeout);
  hideProfileShell();
}
