import type { ReportedContent, ReportedKind } from '#/contract/admin';
import type { Db } from './db';

/** One item that somebody published, as reports and administrators see it. */
export interface ContentItem extends ReportedContent {
  author_id: string;
  /** Files that belong to it besides: a report keeps them, too. */
  more_media?: string[];
}

/** Where a family says nothing else, the item stands and is empty. */
export const contentItem = (
  kind: ReportedKind,
  { id, author_id }: Pick<ContentItem, 'id' | 'author_id'>,
  said: Partial<ContentItem>,
): ContentItem => ({
  kind,
  exists: true,
  id,
  author_id,
  caption: '',
  text: '',
  transcript: '',
  media_id: null,
  ...said,
});

/** What each family tells of its content, so that it can be reported, taken down and deleted with its account. */
export interface ContentKind {
  kind: ReportedKind;
  /** null when there was never such an item. One that was taken down may still be told, with `exists` false. */
  find(id: string): ContentItem | null;
  canSee(viewer: string, id: string): boolean;
  /** Removes it for everybody and tells whoever has it on show; the notice to its author is the caller's. */
  remove(id: string): void;
  /** Newest first: the items that stand now. */
  ofAuthor(author: string, most: number): ContentItem[];
  countOf(author: string, forOthers?: boolean): number;
  /** Goes with the account: its items, and what else only this family knows of the account. */
  removeAllOf(author: string): void;
  /** The author went private or was suspended, or is back: who has the items on show is told, nothing is removed. */
  hideAllOf?(author: string, isHidden: boolean): void;
}

export type Content = ReturnType<typeof createContent>;

export function createContent() {
  const kinds = new Map<ReportedKind, ContentKind>();
  return {
    add(kind: ContentKind): void {
      kinds.set(kind.kind, kind);
    },
    of: (kind: ReportedKind) => kinds.get(kind),
    all: () => [...kinds.values()],
  };
}

interface Table<Row> {
  kind: ReportedKind;
  table: string;
  /** Which of the table's rows are meant; all of them when absent. */
  where?: string;
  /** Which of them others see already; all of them when absent. */
  shown?: string;
  /** What is in it. */
  tell(row: Row): Partial<ContentItem>;
  /** What takes longer to read: lists go without it. */
  tellMore?(row: Row): Partial<ContentItem>;
  canSee(viewer: string, row: Row): boolean;
  remove(row: Row): void;
  /** Tells whoever has it on show and may not see it any more, or may again. */
  hide?(row: Row, isHidden: boolean): void;
}

/** Content that has a row each in a table with `id`, `author_id` and `created_at`. */
export function contentIn<Row extends Pick<ContentItem, 'id' | 'author_id'>>(
  db: Db,
  { kind, table, where = 'true', shown = 'true', tell, tellMore, canSee, remove, hide }: Table<Row>,
): ContentKind {
  const toItem = (row: Row) => contentItem(kind, row, tell(row));
  const rowOf = (id: string) => db.get<Row>(`SELECT * FROM ${table} WHERE id = ? AND ${where}`, id);
  const rowsOf = (author: string, most: number) =>
    db.all<Row>(
      `SELECT * FROM ${table} WHERE author_id = ? AND ${where} ORDER BY created_at DESC LIMIT ?`,
      author,
      most,
    );
  return {
    kind,
    find(id) {
      const row = rowOf(id);
      return row ? { ...toItem(row), ...tellMore?.(row) } : null;
    },
    canSee(viewer, id) {
      const row = rowOf(id);
      return row !== undefined && canSee(viewer, row);
    },
    remove(id) {
      const row = rowOf(id);
      if (row) remove(row);
    },
    ofAuthor: (author, most) => rowsOf(author, most).map(toItem),
    countOf(author, forOthers = false) {
      const sql = `SELECT count(*) AS n FROM ${table}
        WHERE author_id = ? AND ${where} AND ${forOthers ? shown : 'true'}`;
      return db.get<{ n: number }>(sql, author)?.n ?? 0;
    },
    removeAllOf: (author) => rowsOf(author, -1).forEach(remove),
    hideAllOf: (author, isHidden) => rowsOf(author, -1).forEach((row) => hide?.(row, isHidden)),
  };
}
