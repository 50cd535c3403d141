/** A short name for a long text: another text has another one. Quick also on phones, and no secret. */
export function digestOf(text: string): string {
  let one = 0x811c9dc5;
  let other = 0x9e3779b9;
  for (let place = 0; place < text.length; place += 1) {
    const unit = text.charCodeAt(place);
    one = Math.imul(one ^ unit, 16777619);
    other = Math.imul(other ^ unit ^ (other >>> 15), 0x85ebca6b);
  }
  return [text.length, one >>> 0, other >>> 0].map((part) => part.toString(36)).join('-');
}
