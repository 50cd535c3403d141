import type { PostView } from '#/api/postView';
import type { Profile, UnavailableProfile } from '#/contract/people';
import type { Highlight } from '#/contract/stories';
import { accountTag } from '#/lib/accountTag';
import type { Peer } from '#/lib/chat/convo';
import { isWithin } from '#/lib/isWithin';
import { social } from '#/social';
import { fetchTab } from './tabLists';

export interface ProfileCacheEntry {
  /** Absent while only the highlights have come. */
  profile?: Profile | UnavailableProfile;
  /** The first page of the person's voices. */
  posts?: PostView[];
  /** The voices are withheld from the viewer. */
  priv?: boolean;
  highlights?: Highlight[];
  /** Of the last write. */
  at: number;
}

const MOST = 40;
const FRESH_MS = 60_000;

/** What is known of people whose profiles may be opened next; the entry written longest ago stands first. */
const entries = new Map<string, ProfileCacheEntry>();
const fetching = new Set<string>();

export function getProfileCache(token: string | null, userId: string | undefined): ProfileCacheEntry | null {
  return (userId && entries.get(keyOf(token, userId))) || null;
}

export function putProfileCache(
  token: string | null,
  userId: string,
  patch: Partial<Omit<ProfileCacheEntry, 'at'>>,
): void {
  const key = keyOf(token, userId);
  const entry = { ...entries.get(key), ...patch, at: Date.now() };
  entries.delete(key);
  entries.set(key, entry);
  for (const oldest of entries.keys()) {
    if (entries.size <= MOST) break;
    entries.delete(oldest);
  }
}

/** Gets a profile ready that may be opened soon. */
export function prefetchProfile(token: string | null, person: Peer): void {
  if (!token) return;
  const key = keyOf(token, person.user_id);
  const held = entries.get(key);
  if (fetching.has(key) || (held?.profile && isWithin(FRESH_MS, held.at))) return;
  fetching.add(key);
  void fetchInto(token, person).finally(() => fetching.delete(key));
}

async function fetchInto(token: string, person: Peer): Promise<void> {
  const coming = fetchTab(token, person, 'posts').catch(() => null);
  const profile = await social.profile(token, person).catch(() => null);
  const page = await coming;
  if (!profile) return;
  if (profile.unavailable || !page) putProfileCache(token, person.user_id, { profile });
  else putProfileCache(token, person.user_id, { profile, posts: page.rows, priv: page.withheld });
}

function keyOf(token: string | null, userId: string): string {
  return `${accountTag(token)}|${userId}`;
}
