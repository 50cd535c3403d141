import { useEffect, useMemo, useRef } from 'react';
import type { ViewProps, ViewStyle } from 'react-native';
import { goesByKeys } from '#/platform/focus';
import type { ReelPager } from './reelPager';
import type { Pages, Paging, ReelList } from './useReelPaging';

/** A wheel that is quiet for so long begins a new turn. */
const TURN_ENDS_MS = 140;

/** The browser itself brings the list to rest on pages; it tells of fingers, but of no drag. */
export function useReelPaging(pager: ReelPager, { shown }: Pages): Paging {
  const scroller = useRef<HTMLElement>(null);
  // Keys are not alone in turning the page: a voice that ends may do so, too.
  useEffect(() => {
    if (scroller.current && goesByKeys()) takeFocusTo(scroller.current, pager.goal());
  }, [pager, shown]);
  return useMemo(
    () => ({
      ref(list: ReelList | null) {
        pager.attach(list);
        const element = list?.getScrollableNode() as HTMLElement | undefined;
        scroller.current = element ?? null;
        if (!element) return;
        const stops = [followWheel(element, pager), followKeys(element, pager)];
        return () => stops.forEach((stop) => stop());
      },
      style: { flex: 1, scrollSnapType: 'y mandatory', overflowAnchor: 'none' } as ViewStyle,
      onScroll: pager.onScroll,
      onTouchStart: pager.dragStart,
      onTouchEnd: pager.dragEnd,
      onTouchCancel: pager.dragEnd,
    }),
    [pager],
  );
}

export const snapStyle = { scrollSnapAlign: 'start', scrollSnapStop: 'always' } as ViewStyle;

export const pageMark = (page: number) => ({ dataSet: { page } }) as ViewProps;
export const controlMark = (control: string) => ({ dataSet: { control } }) as ViewProps;

/**
 * Takes the focus from a control of another page to the same control of this one, else to the page itself: keys would
 * act on a voice that is out of sight.
 */
function takeFocusTo(list: HTMLElement, page: number) {
  const focused = document.activeElement;
  const target = list.querySelector<HTMLElement>(`[data-page="${page}"]`);
  if (!target || !focused || !list.contains(focused) || (focused !== target && target.contains(focused)))
    return;
  const from = focused.closest<HTMLElement>('[data-control], [data-page]')?.dataset;
  const control = from?.control ?? from?.kept ?? '';
  const same = `[data-control="${control}"]`;
  target
    .querySelector<HTMLElement>(`${same}[tabindex="0"], ${same} [tabindex="0"]`)
    ?.focus({ preventScroll: true });
  if (target.contains(document.activeElement)) return;
  // After several quick steps the control may not be drawn yet: it gets the focus once the page is on show.
  target.dataset.kept = control;
  target.tabIndex = -1;
  target.focus({ preventScroll: true });
}

const STEPS = new Map<string, 1 | -1>([
  ['ArrowDown', 1],
  ['PageDown', 1],
  ['ArrowUp', -1],
  ['PageUp', -1],
]);

/** Keys move the list wherever the focus is, unless something covers it or they move through a text. */
function followKeys(element: HTMLElement, pager: ReelPager): () => void {
  let touched: Node | null = null;
  function press(event: KeyboardEvent) {
    const pages = STEPS.get(event.key);
    if (!pages || event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey) return;
    const covered = element.closest('[inert], [aria-hidden=true]') !== null;
    // Without a focus the browser scrolls what was touched last, also beneath something else.
    const wouldScroll = event.target === document.body && element.contains(touched);
    if (covered ? !wouldScroll : isTyping(event.target)) return;
    event.preventDefault();
    if (covered || event.repeat) return;
    pager.step(pages);
    takeFocusTo(element, pager.goal());
  }
  const watching = new AbortController();
  const { signal } = watching;
  window.addEventListener('pointerdown', ({ target }) => (touched = target as Node), {
    signal,
    capture: true,
  });
  window.addEventListener('keydown', press, { signal });
  return () => watching.abort();
}

function isTyping(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && target.matches('input, textarea, [contenteditable=true]');
}

/** A notch of the wheel is far less than a page, and the list would spring back from it. */
function followWheel(element: HTMLElement, pager: ReelPager): () => void {
  let turnedAt = 0;
  function turn(event: WheelEvent) {
    if (event.ctrlKey || Math.abs(event.deltaY) <= Math.abs(event.deltaX)) return;
    event.preventDefault();
    const begins = event.timeStamp - turnedAt > TURN_ENDS_MS;
    turnedAt = event.timeStamp;
    if (begins) pager.step(event.deltaY > 0 ? 1 : -1);
  }
  element.addEventListener('wheel', turn, { passive: false });
  return () => element.removeEventListener('wheel', turn);
}
