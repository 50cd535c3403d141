/** What the user has changed in a list, shown over the server's rows until they hold it, too. */
export interface Change {
  id: string;
  /** null takes the row out. */
  patch: object | null;
  /** The first load that was asked for after the server had it; null while it hasn't. */
  untilLoad: number | null;
}

/** Rows that didn't change stay the same objects, so that only the others are drawn again. */
export function withChanges<Row extends object>(
  rows: Row[],
  idOf: (row: Row) => string,
  changes: Change[],
  before: Row[],
): Row[] {
  const shown = new Map(before.map((row) => [idOf(row), row]));
  const next = rows.flatMap((row) => {
    const mine = changes.filter(({ id }) => id === idOf(row));
    if (mine.some(({ patch }) => patch === null)) return [];
    const changed = mine.length > 0 ? Object.assign({}, row, ...mine.map(({ patch }) => patch)) : row;
    const old = shown.get(idOf(row));
    return [old && isSame(old, changed) ? old : (changed as Row)];
  });
  return next.length === before.length && next.every((row, index) => row === before[index]) ? before : next;
}

function isSame(one: object, other: object): boolean {
  return one === other || JSON.stringify(one) === JSON.stringify(other);
}
