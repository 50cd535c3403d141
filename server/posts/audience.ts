import type { AnalyticsAudience, AudienceShare } from '#/contract/analytics';
import type { Db } from '../db';
import type { PostKind } from './stats';
import type { Sums } from './sums';

/** Oldest year of each band, with what it is called. */
const AGES: [number, string][] = [
  [17, '13–17'],
  [24, '18–24'],
  [34, '25–34'],
  [44, '35–44'],
  [54, '45–54'],
  [Infinity, '55+'],
];
const GENDERS = new Map([
  ['female', 'Women'],
  ['male', 'Men'],
  ['non_binary', 'Non-binary'],
]);
const DAYS = 28;
/** Enough people to see when viewers are here, however many there were. */
const SAMPLE = 200;

/** Who viewed a post, of its author's followers and of all others, as each was when they came. */
export function audienceOf(db: Db, kind: PostKind, post: string, sums: Sums): AnalyticsAudience {
  const followers = sums.of('follows', 1);
  const others = sums.of('follows', 0);
  const ages = [...sums.group('age')].map(([age, { count }]): [string, number] => [
    bandOf(Number(age)),
    count,
  ]);
  const genders = [...sums.group('gender')].flatMap(([gender, { count }]): [string, number][] => {
    const label = GENDERS.get(gender);
    return label ? [[label, count]] : [];
  });
  return {
    unique_viewers: followers.count + others.count,
    followers: followers.count,
    non_followers: others.count,
    watch_s_followers: followers.watch_s,
    watch_s_non_followers: others.watch_s,
    new: sums.of('returns', 0).count,
    returning: sums.of('returns', 1).count,
    age: shares(
      ages,
      AGES.map(([, label]) => label),
    ),
    gender: shares(genders, [...GENDERS.values()]),
    active_utc: activeHours(db, kind, post),
  };
}

/** The share of each label, without the ones that nobody has. */
function shares(found: [string, number][], labels: string[]): AudienceShare[] {
  const countOf = (chosen: [string, number][]) => chosen.reduce((sum, [, count]) => sum + count, 0);
  const all = countOf(found);
  return labels.flatMap((label) => {
    const count = countOf(found.filter(([each]) => each === label));
    return count > 0 ? { key: label, label, pct: count / all } : [];
  });
}

function bandOf(age: number): string {
  return AGES.find(([oldest]) => age <= oldest)?.[1] ?? '';
}

/** How many of the newest viewers were here, by weekday from Monday and hour. */
function activeHours(db: Db, kind: PostKind, post: string): number[][] {
  const week = Array.from({ length: 7 }, () => new Array<number>(24).fill(0));
  const rows = db.all<{ hour: number; count: number }>(
    `SELECT hour, count(*) AS count FROM active_hours
     WHERE hour > unixepoch() / 3600 - ? AND account_id IN (
       SELECT viewer_id FROM post_watches WHERE kind = ? AND post_id = ? ORDER BY created_at DESC LIMIT ${SAMPLE})
     GROUP BY hour`,
    DAYS * 24,
    kind,
    post,
  );
  // The first of January 1970 was a Thursday.
  for (const { hour, count } of rows) week[(Math.floor(hour / 24) + 3) % 7]![hour % 24]! += count;
  return week;
}
