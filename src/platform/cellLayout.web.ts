import { type RefObject, useLayoutEffect } from 'react';
import type { LayoutChangeEvent, View, ViewProps, ViewStyle } from 'react-native';

const listeners = new WeakMap<Element, ViewProps['onLayout']>();
let observer: ResizeObserver | undefined;
/** Of boxes in boxes in boxes a browser measures the inner ones again and again, unless one has nothing to share out. */
const BLOCK = { display: 'block' } as unknown as ViewStyle;

/**
 * Views look for their place through everything that lies around them, up to the page: a hundred questions for each new
 * row of a list that scrolls. A cell is asked where it stands in its list.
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
  // The list may change at once: not in the middle of the browser's own measuring.
  setTimeout(() => {
    for (const { target, layout } of cells) {
      if (target.isConnected) listeners.get(target)?.({ nativeEvent: { layout } } as LayoutChangeEvent);
    }
  });
}
