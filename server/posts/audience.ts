import type { AnalyticsAudience, AudienceShare } from '#/contract/analytics';
import type { Core } from '../core';

interface View {
  viewer_id: string;
  watch_s: number;
  created_at: number;
}

interface Viewer {
  id: string;
  birth_date: string;
  gender: string;
  follows: number;
  returned: number;
}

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
const SAMPLE = 500;

/** Who viewed a post, of its author's followers and of all others. */
export function audienceOf(core: Core, author: string, post: string, views: View[]): AnalyticsAudience {
  const first = new Map<string, number>();
  const watched = new Map<string, number>();
  for (const { viewer_id: id, watch_s, created_at } of views) {
    first.set(id, Math.min(first.get(id) ?? created_at, created_at));
    watched.set(id, (watched.get(id) ?? 0) + watch_s);
  }
  const viewers = core.db.all<Viewer>(
    `SELECT accounts.id, birth_date, gender,
       EXISTS (SELECT 1 FROM follows WHERE follower_id = accounts.id AND followed_id = :author) AS follows,
       EXISTS (SELECT 1 FROM post_watches
         WHERE author_id = :author AND viewer_id = accounts.id AND created_at < first.value AND post_id <> :post
           AND is_view = 1) AS returned
     FROM json_each(:first) AS first JOIN accounts ON accounts.id = first.key`,
    { author, post, first: JSON.stringify(Object.fromEntries(first)) },
  );
  const followers = viewers.filter((viewer) => viewer.follows === 1);
  const others = viewers.filter((viewer) => viewer.follows === 0);
  const seconds = (some: Viewer[]) => some.reduce((sum, { id }) => sum + (watched.get(id) ?? 0), 0);
  const returning = viewers.filter((viewer) => viewer.returned === 1).length;
  return {
    unique_viewers: viewers.length,
    followers: followers.length,
    non_followers: others.length,
    watch_s_followers: seconds(followers),
    watch_s_non_followers: seconds(others),
    new: viewers.length - returning,
    returning,
    age: shares(
      viewers.map((viewer) => bandOf(viewer.birth_date)),
      AGES.map(([, label]) => label),
    ),
    gender: shares(
      viewers.flatMap((viewer) => GENDERS.get(viewer.gender) ?? []),
      [...GENDERS.values()],
    ),
    active_utc: activeHours(core, viewers.slice(0, SAMPLE)),
  };
}

/** The share of each label, without the ones that nobody has. */
function shares(found: string[], labels: string[]): AudienceShare[] {
  return labels.flatMap((label) => {
    const count = found.filter((each) => each === label).length;
    return count > 0 ? { key: label, label, pct: count / found.length } : [];
  });
}

function bandOf(birthDate: string): string {
  const born = new Date(birthDate);
  const today = new Date();
  const hadBirthday =
    today.getMonth() * 31 + today.getDate() >= born.getUTCMonth() * 31 + born.getUTCDate() ? 0 : 1;
  const age = today.getFullYear() - born.getUTCFullYear() - hadBirthday;
  return AGES.find(([oldest]) => age <= oldest)?.[1] ?? '';
}

/** How many of the viewers were here, by weekday from Monday and hour. */
function activeHours({ db }: Core, viewers: Viewer[]): number[][] {
  const week = Array.from({ length: 7 }, () => new Array<number>(24).fill(0));
  const rows = db.all<{ hour: number; count: number }>(
    `SELECT hour, count(*) AS count FROM active_hours
     WHERE account_id IN (SELECT value FROM json_each(?)) AND hour > unixepoch() / 3600 - ? GROUP BY hour`,
    JSON.stringify(viewers.map(({ id }) => id)),
    DAYS * 24,
  );
  // The first of January 1970 was a Thursday.
  for (const { hour, count } of rows) week[(Math.floor(hour / 24) + 3) % 7]![hour % 24]! += count;
  return week;
}
