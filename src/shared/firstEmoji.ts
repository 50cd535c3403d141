const RANGES: readonly (readonly [number, number])[] = [
  [0x1f300, 0x1faff],
  [0x1f000, 0x1f2ff],
  [0x2600, 0x27bf],
  [0x2190, 0x21ff],
  [0x2300, 0x23ff],
  [0x25a0, 0x25ff],
  [0x2900, 0x297f],
  [0x2b00, 0x2bff],
];
const SINGLE = new Set([0xa9, 0xae, 0x203c, 0x2049, 0x2122, 0x2139, 0x3030, 0x303d, 0x3297, 0x3299]);
const JOINER = 0x200d;
const LONGEST = 16;

export function isEmojiCp(cp: number): boolean {
  return SINGLE.has(cp) || RANGES.some(([from, to]) => cp >= from && cp <= to);
}

/** The first emoji in a text, with its skin tone, as a flag or as a family. */
export function firstEmoji(text: string): string | null {
  const signs = Array.from(text);
  const codes = signs.map((sign) => sign.codePointAt(0) ?? 0);
  const start = codes.findIndex(isEmojiCp);
  if (start < 0) return null;
  let end = start + 1;
  if (isRegional(codes[start]) && isRegional(codes[end])) end += 1;
  for (;;) {
    const next = codes[end];
    if (next !== undefined && isAddition(next)) end += 1;
    else if (next === JOINER && isEmojiCp(codes[end + 1] ?? 0)) end += 2;
    else break;
  }
  const emoji = signs.slice(start, end).join('');
  return emoji.length <= LONGEST ? emoji : null;
}

const isRegional = (cp = 0) => cp >= 0x1f1e6 && cp <= 0x1f1ff;
const isAddition = (cp: number) =>
  cp === 0xfe0f || cp === 0x20e3 || (cp >= 0x1f3fb && cp <= 0x1f3ff) || (cp >= 0xe0020 && cp <= 0xe007f);
