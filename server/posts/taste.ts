import type { Core } from '../core';

/** How much each thing says about what somebody likes to hear. */
export const LESSONS = {
  like: 3,
  save: 3,
  repost: 3,
  interested: 6,
  not_interested: -6,
  heard: 2,
  skipped: -1,
};

/** Lists in which a voice plays only when somebody asks for it: passing it by there says nothing. */
export const QUIET_LISTS = ['home', 'profile'];

const STRONGEST = 20;
/** What was learned long ago counts less with each new lesson. */
const KEPT = 0.97;
/** How a row of tastes takes a further lesson. */
export const LEARN = `weight = max(-${STRONGEST}, min(${STRONGEST}, weight * ${KEPT} + excluded.weight))`;

/**
 * Learns about the post's topics and author. A custom feed learns for itself; null is for all that isn't one.
 */
export function learnFrom(core: Core, me: string, post: string, lesson: number, feed: string | null = null) {
  if (lesson === 0) return;
  core.db.run(
    `INSERT INTO tastes (account_id, feed_id, topic, weight)
     SELECT :me, :feed, topic, :lesson FROM (
       SELECT genre AS topic FROM voice_genres WHERE post_id = :post
       UNION SELECT '@' || author_id FROM voice_posts WHERE id = :post AND author_id <> :me)
     WHERE true
     ON CONFLICT DO UPDATE SET ${LEARN}`,
    { me, feed: feed ?? '', post, lesson },
  );
}

/** A post that may come next. */
export interface Candidate {
  id: string;
  created_at: number;
  taste: number;
  is_seen: number;
}

const DAY = 86_400;

/** What fits best comes first, and what was seen after all others. */
export function ranked(found: Candidate[], time: number): Candidate[] {
  const scored = found.map((each) => ({ ...each, score: each.taste / 4 - age(time - each.created_at) }));
  return scored.sort((one, other) => one.is_seen - other.is_seen || other.score - one.score);
}

/** Each doubling of the days costs as much as four steps of taste bring. */
function age(seconds: number): number {
  return Math.log2(1 + Math.max(0, seconds) / DAY);
}
