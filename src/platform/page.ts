/** The server that delivered this page, when the app runs in one; a phone has none. */
export function pageServer(): string | null {
  return null;
}

/** Tells that the page goes for good: it is closed or loaded anew. A phone's app ends without a word. */
export function onPageGone(_listener: () => void): () => void {
  return () => undefined;
}

/**
 * While the page is being left, which ends its requests: settles if it comes back from the browser's cache. Otherwise
 * null, as always on a phone.
 */
export function pageReturn(): Promise<void> | null {
  return null;
}

/**
 * Safari may freeze a page that is left while it starts, and bring it back without the answers that it waited for: it
 * is loaded anew then, until the answered function is called. A phone's app starts in one go.
 */
export function restartOnReturn(): () => void {
  return () => undefined;
}

/** The browser asks its user whether to leave the page while `isNeeded` says so. Nobody asks on a phone. */
export function askBeforeLeaving(_isNeeded: () => boolean): () => void {
  return () => undefined;
}

/** What lies around the app in a wide window. */
export function colourSurroundings(_isLight: boolean): void {}

/** Which page of the widget gallery the address asks for; null where it asks for none. */
export function galleryPage(): string | null {
  return null;
}
