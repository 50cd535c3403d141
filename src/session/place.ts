import { shellSlots } from '#/lib/shellSlots';

const KEPT_MS = 5000;

let forget: ReturnType<typeof setTimeout> | undefined;

/** The next shell begins where the user is now, if it comes soon. */
export function keepPlace(): void {
  shellSlots.restorePlace = { ...shellSlots.place };
  clearTimeout(forget);
  forget = setTimeout(forgetPlace, KEPT_MS);
}

export function forgetPlace(): void {
  shellSlots.restorePlace = null;
}
