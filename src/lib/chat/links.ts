/** A piece of a message's text; with `url` it is a link. */
export interface TextPiece {
  t: string;
  url?: string;
}

const LONGEST_SCANNED = 4_000;
const ENDINGS = 'com|org|net|in|io|co|app|me|tv|ly|gl|be|link|page|dev|xyz|info|edu|gov';
/** An address with its scheme or "www.", or a domain with a known ending and perhaps a path. */
const CANDIDATE = new RegExp(
  `(?:https?://|www\\.)[^\\s<>"']+|\\b(?:[a-z0-9-]+\\.)+(?:${ENDINGS})(?![a-z0-9-]|\\.[a-z0-9])(?:/[^\\s<>"']*)?`,
  'gi',
);
const PUNCTUATION = /[.,;:!?)\]}'"»]+$/;

export function splitLinks(text: string | null | undefined): TextPiece[] {
  const whole = String(text ?? '');
  if (whole === '' || whole.length > LONGEST_SCANNED) return [{ t: whole }];
  const pieces: TextPiece[] = [];
  const search = new RegExp(CANDIDATE);
  let from = 0;
  for (let found = search.exec(whole); found; found = search.exec(whole)) {
    const url = found[0].replace(PUNCTUATION, '');
    // The rest of an e-mail address, or of a name.
    if (!url || whole[found.index - 1] === '@') continue;
    if (found.index > from) pieces.push({ t: whole.slice(from, found.index) });
    pieces.push({ t: url, url });
    from = found.index + url.length;
    search.lastIndex = from;
  }
  if (from < whole.length) pieces.push({ t: whole.slice(from) });
  return pieces;
}

export function linkAddress(url: string): string {
  return /^https?:\/\//i.test(url) ? url : `https://${url}`;
}

/** A blue that can be read on the bubble whose text has this colour. */
export function linkBlue(textColor: string | null | undefined): string {
  const [, ...parts] = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(textColor ?? '') ?? [];
  if (parts.length === 0) return '#2f7fe8';
  const [red = 0, green = 0, blue = 0] = parts.map((part) => parseInt(part, 16));
  return 0.299 * red + 0.587 * green + 0.114 * blue > 150 ? '#8ec5ff' : '#1a63d6';
}
