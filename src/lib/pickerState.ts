// While the system's picker is open the app lies in the background without having been left.

const OPEN_MOST_MS = 600_000;
const AFTER_MS = 8_000;

let open = 0;
let activeUntil = 0;

export function pickerBegin(): void {
  open += 1;
  activeUntil = Date.now() + OPEN_MOST_MS;
}

export function pickerEnd(): void {
  open = Math.max(0, open - 1);
  activeUntil = Date.now() + AFTER_MS;
}

export function pickerActive(): boolean {
  return open > 0 || Date.now() < activeUntil;
}
