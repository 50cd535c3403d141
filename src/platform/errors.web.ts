export function onUncaughtError(handler: (error: unknown, fatal: boolean) => void): void {
  window.addEventListener('error', (event) => {
    // Browsers report a layout that took two rounds as an error of the page. It is none.
    if (event.message.startsWith('ResizeObserver loop')) return;
    handler(event.error ?? event.message, false);
  });
  window.addEventListener('unhandledrejection', (event) => handler(event.reason, false));
}
