/** The server that delivered this page, when the app runs in one; a phone has none. */
export function pageServer(): string | null {
  return null;
}
