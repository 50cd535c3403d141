import type { Scroller } from './fadedEnds';

let rows = 0;

/** Only the order for screen readers changes: the rows stay in the page, where the list knows their places. */
export function readUpwards(list: Scroller): () => void {
  const content = (list?.getScrollableNode() as HTMLElement | undefined)?.firstElementChild;
  if (!content) return () => undefined;
  const order = () => {
    const ids = Array.from(content.children, (row) => (row.id ||= `row-${++rows}`));
    content.setAttribute('aria-owns', ids.reverse().join(' '));
  };
  order();
  const watch = new MutationObserver(order);
  watch.observe(content, { childList: true });
  return () => watch.disconnect();
}
