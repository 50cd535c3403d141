/** What people are told of a failure: its own words, where it has any. */
export function errorText(error: unknown, otherwise = ''): string {
  return (error instanceof Error && error.message) || otherwise;
}
