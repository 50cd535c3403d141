import type { PostComment } from '#/contract/comments';

/** A comment as a screen holds it. */
export interface CommentItem extends PostComment {
  /** Of rows that were written here: stays when the server's record takes their place. */
  _key?: string;
  /** The server hasn't confirmed it yet. */
  _pending?: boolean;
  /** Was written just now: it flies in. */
  _fly?: boolean;
  /** Its voice note is on the way. */
  _voicePending?: boolean;
}

export const keyOf = ({ _key, id }: CommentItem) => _key ?? id;

export interface CommentThread {
  top: CommentItem;
  replies: CommentItem[];
}

/** Answers to answers stand under the comment that began it all, too. Those that lead to none are left out. */
export function threadsOf(items: readonly CommentItem[]): CommentThread[] {
  const byId = new Map(items.map((item) => [item.id, item]));
  const threads = new Map<string, CommentThread>();
  for (const top of items) if (!top.parent_id) threads.set(top.id, { top, replies: [] });
  for (const item of items) {
    if (item.parent_id) threads.get(rootOf(item, byId))?.replies.push(item);
  }
  return [...threads.values()];
}

function rootOf(item: CommentItem, byId: ReadonlyMap<string, CommentItem>): string {
  const seen = new Set<string>();
  let at = item;
  while (at.parent_id && !seen.has(at.id)) {
    seen.add(at.id);
    const parent = byId.get(at.parent_id);
    if (!parent) return '';
    at = parent;
  }
  return at.parent_id ? '' : at.id;
}

/** Without the comment and all that answers it. */
export function without(items: readonly CommentItem[], id: string): CommentItem[] {
  const gone = new Set([id]);
  let before = 0;
  while (before !== gone.size) {
    before = gone.size;
    for (const item of items) if (item.parent_id && gone.has(item.parent_id)) gone.add(item.id);
  }
  return items.filter((item) => !gone.has(item.id));
}

export const REPLY_PAGE = 10;

export type CommentLine =
  | { kind: 'comment'; key: string; item: CommentItem; replies: number; open: boolean }
  | { kind: 'reply'; key: string; item: CommentItem }
  | { kind: 'more'; key: string; thread: string };

/** What a list draws. `pages`: how many pages of answers a thread shows; none when it is absent. */
export function linesOf(
  threads: readonly CommentThread[],
  pages: ReadonlyMap<string, number>,
): CommentLine[] {
  return threads.flatMap(({ top, replies }): CommentLine[] => {
    const key = keyOf(top);
    const shown = REPLY_PAGE * (pages.get(key) ?? 0);
    return [
      { kind: 'comment', key, item: top, replies: replies.length, open: shown > 0 },
      ...replies.slice(0, shown).map((item) => ({ kind: 'reply' as const, key: keyOf(item), item })),
      ...(shown > 0 && replies.length > shown
        ? [{ kind: 'more' as const, key: `${key} more`, thread: key }]
        : []),
    ];
  });
}

/** "now", "59m", "23h", "6d", "2w". `at` in Unix seconds, `now` in ms. */
export function commentAge(at: number, now = Date.now()): string {
  const age = Math.max(0, Math.round(now / 1000 - at));
  if (age < 60) return 'now';
  if (age < 3600) return `${Math.floor(age / 60)}m`;
  if (age < 86_400) return `${Math.floor(age / 3600)}h`;
  return age < 604_800 ? `${Math.floor(age / 86_400)}d` : `${Math.floor(age / 604_800)}w`;
}
