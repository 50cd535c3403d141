import type { Cursor } from '#/contract';
import { loadSurely } from './serverBack';

/** How much of a long list comes at a time. */
export const PAGE = 30;

export interface Page<Row> {
  rows: Row[];
  /** Where the next one begins; null at the end. */
  next: Cursor | null;
}

/** A list that grows by pages towards its end. */
export interface Paged<Row> {
  /** The list with a fresh first page: what stands below that stays. */
  renew(shown: readonly Row[] | null, first: Page<Row>): Row[];
  /** Asks for the next page. One that fails is asked for again at the next call, or once the server is back. */
  more(): void;
  stop(): void;
}

/** `load` fails when a page can't be had; `add` gets the rows of each. */
export function createPaged<Row extends { id: string }>(
  load: (before: Cursor) => Promise<Page<Row>>,
  add: (rows: Row[]) => void,
): Paged<Row> {
  /** null at the end, and while a page is on its way. */
  let next: Cursor | null = null;
  let hasBegun = false;
  let stop = () => {};

  function begin(first: Page<Row>): void {
    stop();
    next = first.next;
    hasBegun = true;
  }
  return {
    renew(shown, first) {
      const below = first.next === null ? [] : restOf(shown ?? [], first.rows);
      if (!hasBegun || below === null || first.next === null) begin(first);
      return [...first.rows, ...(below ?? [])];
    },
    more() {
      const before = next;
      if (before === null) return;
      next = null;
      stop();
      stop = loadSurely(
        () => load(before),
        (page) => {
          next = page.next;
          add(page.rows);
        },
        () => {
          next = before;
        },
      );
    },
    stop: () => stop(),
  };
}

export function withMore<Row extends { id: string }>(shown: readonly Row[], rows: readonly Row[]): Row[] {
  const known = new Set(shown.map(({ id }) => id));
  return [...shown, ...rows.filter(({ id }) => !known.has(id))];
}

/** The rows shown below a fresh first page; null when none of its rows was shown: there may be a gap. */
function restOf<Row extends { id: string }>(shown: readonly Row[], fresh: readonly Row[]): Row[] | null {
  const places = new Map(shown.map(({ id }, place) => [id, place]));
  const last = fresh.findLast(({ id }) => places.has(id));
  if (!last) return null;
  const known = new Set(fresh.map(({ id }) => id));
  return shown.slice((places.get(last.id) ?? 0) + 1).filter(({ id }) => !known.has(id));
}
