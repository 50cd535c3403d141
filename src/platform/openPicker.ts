import * as kv from './kv';

/** Who has opened the phone's camera or gallery: it may end the app meanwhile, and hands over the file at the next start. */
const OPENED_BY = 'kivo.openPicker.v1';

let lost: Promise<string | null> | null = null;

/** Null once it is closed, or where nobody waits for what it hands over later. */
export function noteOpenPicker(opener: string | null): void {
  lost = Promise.resolve(null);
  void (opener ? kv.set(OPENED_BY, opener) : kv.remove(OPENED_BY)).catch(() => undefined);
}

/** Who had opened one when the last run of the app ended. */
export function lostPicker(): Promise<string | null> {
  lost ??= kv.get(OPENED_BY).then(async (opener) => {
    if (opener) await kv.remove(OPENED_BY);
    return opener;
  });
  return lost;
}
