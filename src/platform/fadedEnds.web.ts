import type { Scroller } from './fadedEnds';

const LENGTH = 20;

export function fadeEndsAcross(list: Scroller): void {
  if (list) follow(list.getScrollableNode() as HTMLElement, 'right');
}

export function fadeEndsDown(list: Scroller): void {
  if (list) follow(list.getScrollableNode() as HTMLElement, 'bottom');
}

/** Listener and observer go with the element: nobody has to remove them. */
function follow(element: HTMLElement, towards: 'right' | 'bottom'): void {
  let shown = '';
  function fade() {
    const { scrollLeft, scrollTop, scrollWidth, scrollHeight, clientWidth, clientHeight } = element;
    const [before, after] =
      towards === 'right'
        ? [scrollLeft, scrollWidth - clientWidth - scrollLeft]
        : [scrollTop, scrollHeight - clientHeight - scrollTop];
    // The fade grows with the way to the end, so that it doesn't appear at once.
    const [first, last] = [before, after].map((more) => Math.round(Math.min(LENGTH, Math.max(0, more))));
    const mask =
      first || last
        ? `linear-gradient(to ${towards}, transparent, #000 ${first}px calc(100% - ${last}px), transparent)`
        : '';
    if (mask === shown) return;
    shown = mask;
    element.style.setProperty('mask-image', mask);
    element.style.setProperty('-webkit-mask-image', mask);
  }
  element.addEventListener('scroll', fade, { passive: true });
  const sizes = new ResizeObserver(fade);
  sizes.observe(element);
  if (element.firstElementChild) sizes.observe(element.firstElementChild);
}
