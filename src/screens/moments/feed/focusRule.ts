import type { MomentPost } from '#/contract/moments';
import { mediaUrl } from '#/media';

/** What stands at least half in sight. */
export interface Seen {
  /** The first video. */
  focus: string | null;
  /** The first card; -1 for none. */
  first: number;
  /** All cards. */
  ids: readonly string[];
}

export const NOTHING_SEEN: Seen = { focus: null, first: -1, ids: [] };

const LOOK_AHEAD = 8;

export function seenAmong(viewable: readonly { item: MomentPost; index: number | null }[]): Seen {
  const cards = [...viewable].sort((a, b) => (a.index ?? 0) - (b.index ?? 0));
  return {
    focus: cards.find(({ item }) => item.media_kind === 'video')?.item.id ?? null,
    first: cards[0]?.index ?? -1,
    ids: cards.map(({ item }) => item.id),
  };
}

/** What the tracker hears when other cards are in sight than before. */
export function sightChanges(before: readonly MomentPost[], now: readonly MomentPost[]) {
  const changes = (cards: typeof now, others: typeof now, isViewable: boolean) =>
    cards.filter(({ id }) => others.every((other) => other.id !== id)).map((item) => ({ item, isViewable }));
  return [...changes(before, now, false), ...changes(now, before, true)];
}

/** The card whose video is in front, and the one whose video should be ready. */
export function focusOn(
  posts: readonly MomentPost[],
  { focus: id, first }: Seen,
): { focus: MomentPost | null; next: MomentPost | null } {
  const at = id === null ? -1 : posts.findIndex((post) => post.id === id);
  const base = Math.max(0, at < 0 ? first : at);
  const ahead = posts.slice(at < 0 ? base : base + 1, base + LOOK_AHEAD);
  return {
    focus: posts[at] ?? null,
    next: ahead.find(({ media_kind, media_id }) => media_kind === 'video' && media_id) ?? null,
  };
}

export const clipAddress = (post: MomentPost | null) => mediaUrl(post?.play_id || post?.media_id);
