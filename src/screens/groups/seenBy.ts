import type { GroupMember } from '#/contract/chat';
import { membersOf, type AlbumRow } from '#/lib/chat/albums';

/** By row key, the members who have read up to that own message and no further. Rows come oldest first. */
export function seenBy(
  rows: readonly AlbumRow[],
  members: readonly GroupMember[],
  /** The reader's user id. */
  me: string,
): Map<string, GroupMember[]> {
  const own = rows
    .filter((row) => row.from === 'me' && row.kind !== 'system' && !row.unsent && !row.state)
    // An album counts as seen with its newest picture.
    .map((row) => ({ key: row._key, at: Math.max(...membersOf(row).map(({ created_at }) => created_at)) }));
  const seen = new Map<string, GroupMember[]>();
  for (const member of members) {
    if (member.user_id === me || !(member.read_at > 0)) continue;
    const newest = own.findLast(({ at }) => at <= member.read_at);
    if (newest) seen.set(newest.key, [...(seen.get(newest.key) ?? []), member]);
  }
  return seen;
}
