export function keepFocus(): () => void {
  const focused = document.activeElement;
  return () => {
    if (!(focused instanceof HTMLElement) || focused.matches('input, textarea')) return;
    // In the next frame, when nothing covers it any more.
    requestAnimationFrame(() => {
      const now = document.activeElement;
      const isFree = !now || now === document.body || now.closest('[inert]');
      if (isFree) focused.focus({ preventScroll: true });
    });
  };
}
