/** Our server delivers the built client and answers its calls; a page of the bundler calls the server beside it. */
export function pageServer(): string | null {
  if (typeof location === 'undefined' || !location.hostname) return null;
  if (!__DEV__) return location.origin;
  return `http://${location.hostname}:${process.env.EXPO_PUBLIC_KIVO_PORT || 8787}`;
}

// Some browsers scroll the first rows of a list to where others stood before the page was loaded anew.
if (typeof history !== 'undefined') history.scrollRestoration = 'manual';

// A file that is dropped on the page would take its place.
for (const name of ['dragover', 'drop'] as const)
  globalThis.addEventListener?.(name, (event: DragEvent) => {
    if (event.dataTransfer?.types.includes('Files')) event.preventDefault();
  });

export function onPageGone(listener: () => void): () => void {
  const leave = ({ persisted }: PageTransitionEvent) => {
    if (!persisted) listener();
  };
  window.addEventListener('pagehide', leave);
  return () => window.removeEventListener('pagehide', leave);
}

let returning: Promise<void> | null = null;
globalThis.addEventListener?.('pagehide', () => {
  returning = new Promise((resolve) => {
    const end = () => {
      returning = null;
      resolve();
    };
    window.addEventListener('pageshow', end, { once: true });
  });
});
export const pageReturn = () => returning;

export function restartOnReturn(): () => void {
  const restart = ({ persisted }: PageTransitionEvent) => {
    if (persisted) location.reload();
  };
  window.addEventListener('pageshow', restart);
  return () => window.removeEventListener('pageshow', restart);
}

export function askBeforeLeaving(isNeeded: () => boolean): () => void {
  const ask = (event: BeforeUnloadEvent) => {
    if (isNeeded()) event.preventDefault();
  };
  window.addEventListener('beforeunload', ask);
  return () => window.removeEventListener('beforeunload', ask);
}

export function colourSurroundings(isLight: boolean): void {
  document.documentElement.dataset.theme = isLight ? 'light' : 'dark';
}

export function galleryPage(): string | null {
  return typeof location === 'undefined' ? null : new URLSearchParams(location.search).get('gallery');
}
