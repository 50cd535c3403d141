export const MAX_TAGS = 30;

const SEPARATORS = /[\s,]+/;

/** Leaves only what a hashtag may be made of. */
function cleanTag(word: string): string {
  return word.replace(/[^A-Za-z0-9_]/g, '');
}

/** The tags with one more, unless it is empty, there already or one too many. */
export function addTag(tags: readonly string[], word: string): readonly string[] {
  const tag = cleanTag(word);
  return !tag || tags.includes(tag) || tags.length >= MAX_TAGS ? tags : [...tags, tag];
}

/** What the tag field's text amounts to: finished words become tags, the last one is still being typed. */
export function readTagField(tags: readonly string[], text: string) {
  const words = text.split(SEPARATORS);
  const draft = cleanTag(words.pop() ?? '');
  return { tags: words.reduce(addTag, tags), draft };
}
