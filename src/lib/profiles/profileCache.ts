import type { PostView } from '#/api/postView';
import type { Profile, UnavailableProfile } from '#/contract/people';
import type { Highlight } from '#/contract/stories';
import { accountTag } from '#/lib/accountTag';
import { isWithin } from '#/lib/isWithin';
import { social, toPostView } from '#/social';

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

export function getProfileCache(token: string | null, username: string | null): ProfileCacheEntry | null {
  return entries.get(keyOf(token, username)) ?? null;
}

export function putProfileCache(
  token: string | null,
  username: string | null,
  patch: Partial<Omit<ProfileCacheEntry, 'at'>>,
): void {
  const key = keyOf(token, username);
  const entry = { ...entries.get(key), ...patch, at: Date.now() };
  entries.delete(key);
  entries.set(key, entry);
  for (const oldest of entries.keys()) {
    if (entries.size <= MOST) break;
    entries.delete(oldest);
  }
}

/** Gets a profile ready that may be opened soon. */
export function prefetchProfile(token: string | null, username: string | null): void {
  if (!token || !username) return;
  const key = keyOf(token, username);
  const held = entries.get(key);
  if (fetching.has(key) || (held?.profile && isWithin(FRESH_MS, held.at))) return;
  fetching.add(key);
  void fetchInto(token, username).finally(() => fetching.delete(key));
}

async function fetchInto(token: string, username: string): Promise<void> {
  const coming = social.userPosts(token, username).catch(() => null);
  const profile = await social.profile(token, username).catch(() => null);
  const reply = await coming;
  if (!profile) return;
  if (profile.unavailable || !reply) putProfileCache(token, username, { profile });
  else {
    const posts = (reply.posts ?? []).map(toPostView);
    putProfileCache(token, username, { profile, posts, priv: Boolean(reply.private) });
  }
}

function keyOf(token: string | null, username: string | null): string {
  return `${accountTag(token)}|${(username ?? '').toLowerCase()}`;
}
