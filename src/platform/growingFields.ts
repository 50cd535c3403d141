/**
 * Fields of several lines that grow with their text, where the browser doesn't see to it (`field-sizing`): Safari does
 * since its version 26.2.
 */

/** The style that marks such a field. */
const MARK = '--grows';
const byItself = globalThis.CSS?.supports?.('field-sizing', 'content') ?? true;

export const GROWS = byItself ? { fieldSizing: 'content' } : { [MARK]: 'yes' };

/** For a text that nobody typed. */
export function fitField(field: Element): void {
  if (byItself || !(field instanceof HTMLTextAreaElement) || !field.style.getPropertyValue(MARK)) return;
  const { style, offsetHeight } = field;
  // What lies around keeps its room meanwhile, or a list would scroll.
  style.marginBottom = `${offsetHeight}px`;
  style.height = '0';
  const height = field.scrollHeight + field.offsetHeight - field.clientHeight;
  style.marginBottom = '';
  style.height = `${height}px`;
}

const widths = new WeakMap<Element, number>();

function follow(): void {
  const fields = document.getElementsByTagName('textarea');
  const sizes = new ResizeObserver((entries) => {
    for (const { target } of entries) {
      const { offsetWidth } = target as HTMLElement;
      if (widths.get(target) === offsetWidth) continue;
      widths.set(target, offsetWidth);
      fitField(target);
    }
  });
  // React writes a field's text into the page as well, which tells of texts from elsewhere.
  new MutationObserver((changes) => {
    for (const { target } of changes) fitField(target as Element);
    for (const field of fields) {
      if (widths.has(field)) continue;
      widths.set(field, 0);
      sizes.observe(field, { box: 'border-box' });
    }
  }).observe(document, { childList: true, subtree: true });
  document.addEventListener('input', ({ target }) => fitField(target as Element), { capture: true });
}
if (!byItself) follow();
