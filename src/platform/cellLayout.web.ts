import { type RefObject, useLayoutEffect } from 'react';
import type { LayoutChangeEvent, LayoutRectangle, View, ViewProps, ViewStyle } from 'react-native';

/** A browser measures nested boxes that share out their room (flex) again and again: a block ends that. */
export const ONE_VIEW: ViewStyle | undefined = { display: 'block' } as unknown as ViewStyle;

interface Cell {
  onLayout: ViewProps['onLayout'];
  /** Where its list believes it to be. */
  told?: LayoutRectangle;
}

/** The cells of each list, by the box that holds them. */
const lists = new WeakMap<Element, Map<Element, Cell>>();
let observer: ResizeObserver | undefined;

/**
 * Usually a view's place is measured through everything around it, up to the page: a hundred questions for each new row
 * of a list that scrolls. Here a cell is only asked where it stands in its list. A browser tells of new sizes alone, so
 * whenever a list or one of its cells has one, or a cell has another `index`, all cells of the list are looked at.
 */
export function useCellLayout(
  cell: RefObject<View | null>,
  onLayout: ViewProps['onLayout'],
  index: number,
): ViewProps['onLayout'] {
  useLayoutEffect(() => {
    const element = cell.current as unknown as HTMLElement | null;
    const list = element?.parentElement;
    if (!element || !list) return undefined;
    const watching = (observer ??= new ResizeObserver(look));
    const cells = lists.get(list) ?? new Map<Element, Cell>();
    if (cells.size === 0) {
      lists.set(list, cells);
      watching.observe(list);
    }
    cells.set(element, { onLayout });
    // Also where it is watched anew, it is measured after the browser's next layout, which costs no other one.
    watching.observe(element);
    return () => {
      watching.unobserve(element);
      cells.delete(element);
      if (cells.size === 0) watching.unobserve(list);
    };
  }, [cell, onLayout, index]);
  return undefined;
}

function look(entries: ResizeObserverEntry[]): void {
  const changed = new Set(entries.map(({ target }) => (lists.has(target) ? target : target.parentElement)));
  const moved = [...changed].flatMap((list) => {
    const cells = (list && lists.get(list)) ?? new Map<Element, Cell>();
    return [...cells].filter(([element, cell]) => hasMoved(element as HTMLElement, cell));
  });
  // Listeners may change the list at once, which must not happen while the browser still measures.
  setTimeout(() => {
    for (const [element, { onLayout, told: layout }] of moved) {
      if (element.isConnected) onLayout?.({ nativeEvent: { layout } } as LayoutChangeEvent);
    }
  });
}

/** Answers whether its list has yet to be told of its present place, and notes that place. */
function hasMoved(element: HTMLElement, cell: Cell): boolean {
  const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = element;
  const { told } = cell;
  cell.told = { x, y, width, height };
  return !told || told.x !== x || told.y !== y || told.width !== width || told.height !== height;
}
