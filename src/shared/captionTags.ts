/** Most distinct tags of one Moment, in its caption and apart from it together. */
export const MAX_TAGS = 10;
const TAG_LENGTH = 50;

/** Joining the texts of all pieces gives the caption back. */
export interface CaptionSegment {
  text: string;
  /** Only on a hashtag: lower case and without "#". */
  tag?: string;
}

const WORD = /[\p{L}\p{M}\p{N}_\u200c\u200d]/u;
const EDGES = /^[_\u200c\u200d]+|[_\u200c\u200d]+$/g;

/** Cuts a caption into plain pieces and hashtags; past the tenth tag all is plain. */
export function splitCaption(caption: unknown): CaptionSegment[] {
  const signs = Array.from(caption === undefined || caption === null ? '' : String(caption));
  const segments: CaptionSegment[] = [];
  const found = new Set<string>();
  let plain = '';
  let at = 0;
  while (at < signs.length) {
    const before = signs[at - 1];
    const mayBegin = signs[at] === '#' && found.size < MAX_TAGS && !(before && WORD.test(before));
    const run = mayBegin ? wordAt(signs, at + 1) : '';
    const tag = toTag(run);
    if (tag === null) {
      plain += signs[at];
      at += 1;
      continue;
    }
    if (plain) segments.push({ text: plain });
    plain = '';
    segments.push({ text: `#${run}`, tag });
    found.add(tag);
    at += 1 + Array.from(run).length;
  }
  if (plain) segments.push({ text: plain });
  return segments;
}

/** The hashtags written in a caption, lower case and without "#", each once. */
export function captionTags(caption: unknown): string[] {
  return [...new Set(splitCaption(caption).flatMap(({ tag }) => tag ?? []))];
}

/** The tag that a typed word stands for; null when it is none. */
export function normalizeTag(word: unknown): string | null {
  const typed = word === undefined || word === null ? '' : String(word);
  return splitCaption(`#${typed.trim().replace(/^#+/, '')}`)[0]?.tag ?? null;
}

/** The caption's tags, then the extra ones that still fit. */
export function mergeTags(caption: unknown, extra?: readonly unknown[] | null): string[] {
  const tags = new Set(captionTags(caption));
  for (const word of extra ?? []) {
    const tag = normalizeTag(word);
    if (tag !== null && tags.size < MAX_TAGS) tags.add(tag);
  }
  return [...tags];
}

function wordAt(signs: string[], from: number): string {
  let to = from;
  while (to < signs.length && WORD.test(signs[to]!)) to += 1;
  return signs.slice(from, to).join('');
}

function toTag(run: string): string | null {
  const tag = run.replace(EDGES, '').slice(0, TAG_LENGTH).toLowerCase();
  return /\p{L}/u.test(tag) ? tag : null;
}
