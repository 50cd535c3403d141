/** The server that delivered this page, when the app runs in one; a phone has none. */
export function pageServer(): string | null {
  return null;
}

/** Which page of the widget gallery the address asks for; null where it asks for none. */
export function galleryPage(): string | null {
  return null;
}
