import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import type { FeedTracker } from '#/lib/posts/feedTracker';
import { useCellLayout } from '#/platform/cellLayout';
import { placeInParent } from '#/platform/placeInParent';

interface Row {
  post: { id: string; mine: boolean };
  /** Its place among the posts. */
  index: number;
}

interface CellProps<Item> {
  item: Item;
  index: number;
  onLayout?: (event: LayoutChangeEvent) => void;
  children?: ReactNode;
}

/** Measuring makes a browser lay out the page at once, which a list in full flight has no time for. */
const CALM_MS = 150;

/**
 * For a list that grows and shrinks by itself: tells the tracker where its posts stand. Within its cell a row always
 * begins at 0, so only the cell knows. `rowOf` answers null for what is no post; it and the tracker stay the same.
 */
export function useTrackedCells<Item>(tracker: FeedTracker, rowOf: (item: Item) => Row | null) {
  return useState(() => cellsOf(tracker, rowOf))[0];
}

function cellsOf<Item>(tracker: FeedTracker, rowOf: (item: Item) => Row | null) {
  const places = new Set<() => void>();
  let waiting: ReturnType<typeof setTimeout> | undefined;

  /** In a browser a cell isn't told when those above it grow. */
  function placeSoon() {
    clearTimeout(waiting);
    waiting = setTimeout(() => places.forEach((measure) => measure()), CALM_MS);
  }

  function Cell({ item, index, onLayout, ...rest }: CellProps<Item>) {
    const cell = useRef<View>(null);
    const place = useEffectEvent((y: number, height: number) => {
      const row = rowOf(item);
      if (row) tracker.setLayout(row.post.id, y, height, row.index, row.post.mine);
    });
    useEffect(() => {
      const measure = () => placeInParent(cell.current, (y, height) => place(y, height));
      places.add(measure);
      placeSoon();
      return () => {
        places.delete(measure);
        // Taken out of the list, or out of its window: nobody sees it any more.
        place(-Infinity, 1);
      };
    }, []);
    return <View ref={cell} onLayout={useCellLayout(cell, onLayout, index)} {...rest} />;
  }

  return { CellRendererComponent: Cell, onContentSizeChange: placeSoon };
}
