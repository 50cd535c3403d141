import type { UserSummary } from '#/contract/user';

/** Somebody else in a group call. */
export type CallMember = Pick<UserSummary, 'user_id' | 'name'> & Partial<UserSummary>;

export interface MemberTile extends CallMember {
  stream?: MediaStream;
  /** They use their front camera: its picture is mirrored. */
  front?: boolean;
  cameraOff?: boolean;
  /** An admin muted them. */
  forcedMute?: boolean;
}

const UNKNOWN = 'Someone';

/** For members of whom only the id is known yet. */
export const unknownMember = (user_id: string): CallMember => ({ user_id, name: UNKNOWN });

/** Adds the member, or what is new of them; a stand-in never takes the place of somebody who is known. */
export function updateTile(
  tiles: readonly MemberTile[],
  member: CallMember,
  news: Partial<MemberTile> = {},
): readonly MemberTile[] {
  if (!tiles.some(({ user_id }) => user_id === member.user_id)) return [...tiles, { ...member, ...news }];
  const known = member.name && member.name !== UNKNOWN ? member : {};
  return tiles.map((tile) => (tile.user_id === member.user_id ? { ...tile, ...known, ...news } : tile));
}
