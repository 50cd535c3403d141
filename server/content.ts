import type { ReportedContent, ReportedKind } from '#/contract/admin';

/** One item that somebody published, as reports and administrators see it. */
export interface ContentItem extends ReportedContent {
  author_id: string;
}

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
  countOf(author: string): number;
  /** Goes with the account: its items, and what else only this family knows of the account. */
  removeAllOf(author: string): void;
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
