/** What people are told of a failure: its own words, where it has any. */
export function errorText(error: unknown, otherwise = ''): string {
  const text = (error instanceof Error && error.message) || otherwise;
  return text.replace(/^BLOCKED_\w+\|/, '');
}
