import { isWithin } from '../isWithin';

// While the system's picker is open the app lies in the background without having been left.

const AFTER_MS = 8_000;

let open = 0;
let closedAt: number | undefined;

export function pickerBegin(): void {
  open += 1;
}

export function pickerEnd(): void {
  open = Math.max(0, open - 1);
  closedAt = Date.now();
}

export function pickerActive(): boolean {
  return open > 0 || isWithin(AFTER_MS, closedAt);
}
