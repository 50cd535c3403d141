const LONE_HIGH_SURROGATE = /[\uD800-\uDBFF]$/;

/** The first `limit` UTF-16 units, without half an emoji at the end. */
export function cutText(text: string, limit: number): string {
  return text.length <= limit ? text : text.slice(0, limit).replace(LONE_HIGH_SURROGATE, '');
}

/** For a preview: what was cut off is told by "…". */
export function shorten(text: string, limit: number): string {
  return text.length <= limit ? text : `${cutText(text, limit).trimEnd()}…`;
}
