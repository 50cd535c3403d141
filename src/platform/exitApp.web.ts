/** A page can't close a tab that it didn't open, so it leaves a blank one behind. */
export function exitApp(): void {
  window.location.replace('about:blank');
}
