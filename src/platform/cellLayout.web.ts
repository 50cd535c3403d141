import { type RefObject, useLayoutEffect } from 'react';
import type { LayoutChangeEvent, View, ViewProps, ViewStyle } from 'react-native';

const listeners = new WeakMap<Element, ViewProps['onLayout']>();
let observer: ResizeObserver | undefined;
/** A browser measures nested boxes that share out their room (flex) again and again: a block ends that. */
const BLOCK = { display: 'block' } as unknown as ViewStyle;

/**
 * Usually a view's place is measured through everything around it, up to the page: a hundred questions for each new row
 * of a list that scrolls. Here a cell is only asked where it stands in its list.
 */
export function useCellLayout(
  cell: RefObject<View | null>,
  style: ViewProps['style'],
  onLayout: ViewProps['onLayout'],
): Pick<ViewProps, 'style' | 'onLayout'> {
  useLayoutEffect(() => {
    const element = cell.current as unknown as HTMLElement | null;
    if (!element) return undefined;
    listeners.set(element, onLayout);
    const watching = (observer ??= new ResizeObserver(tell));
    watching.observe(element);
    return () => watching.unobserve(element);
  }, [cell, onLayout]);
  return { style: [style, BLOCK] };
}

function tell(entries: ResizeObserverEntry[]): void {
  const cells = entries.map(({ target }) => {
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = target as HTMLElement;
    return { target, layout: { x, y, width, height } };
  });
  // Listeners may change the list at once, which must not happen while the browser still measures.
  setTimeout(() => {
    for (const { target, layout } of cells) {
      if (target.isConnected) listeners.get(target)?.({ nativeEvent: { layout } } as LayoutChangeEvent);
    }
  });
}
