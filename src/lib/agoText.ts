/** How long ago a moment in Unix seconds was, in full: "3h ago". 0 when it isn't known. */
export function agoText(moment: number | null | undefined, now = Date.now()): string {
  const age = Math.max(0, now / 1000 - (moment || 0));
  if (age < 60) return 'just now';
  if (age < 3600) return `${Math.floor(age / 60)}m ago`;
  if (age < 86_400) return `${Math.floor(age / 3600)}h ago`;
  return `${Math.floor(age / 86_400)}d ago`;
}
