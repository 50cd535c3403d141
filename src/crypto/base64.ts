/**
 * Turns bytes into padded base64 text and back, three bytes to four characters, both directions
 * sharing one alphabet.
 */
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const VALUES = new Map([...ALPHABET].map((character, value) => [character, value]));

export function toB64(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += 3) {
    const [a = 0, b, c] = bytes.subarray(at, at + 3);
    const group = (a << 16) | ((b ?? 0) << 8) | (c ?? 0);
    // The byte 77 alone gives 19 and 16 here, so it becomes "TQ==".
    text += ALPHABET.charAt(group >> 18) + ALPHABET.charAt((group >> 12) & 63);
    text += b === undefined ? '=' : ALPHABET.charAt((group >> 6) & 63);
    text += c === undefined ? '=' : ALPHABET.charAt(group & 63);
  }
  return text;
}

/** Characters that don't belong are dropped, those of the URL alphabet too. */
export function fromB64(text: string): Uint8Array {
  const clean = text.replace(/[^A-Za-z0-9+/=]/g, '');
  const padding = /={0,2}$/.exec(clean)?.[0].length ?? 0;
  // "TQ==" gives 3 - 2 = 1 byte; without padding, "TQ" gives 1.5, floored to 1.
  const bytes = new Uint8Array(Math.max(0, Math.floor((clean.length * 3) / 4 - padding)));
  for (let from = 0, to = 0; to < bytes.length; from += 4, to += 3) {
    let group = 0;
    for (let place = 0; place < 4; place += 1) {
      group = (group << 6) | (VALUES.get(clean.charAt(from + place)) ?? 0);
    }
    // The last group is cut to the room left, since set throws past the end.
    bytes.set([group >> 16, (group >> 8) & 255, group & 255].slice(0, bytes.length - to), to);
  }
  return bytes;
}
