import type { LikeUser, MessageLikes } from '#/contract/chat';
import { me as ownId } from '#/crypto/state';

/** An entry without an emoji is one of these. */
export const HEART = '❤️';
export const NO_LIKES: MessageLikes = { count: 0, mine: false, users: [], emojis: [], mine_emoji: null };

/** Who likes, as far as the phone knows them before the server has answered. */
export type Liker = Pick<LikeUser, 'username'> & Partial<LikeUser>;

/** Gives the heart or takes it back; it takes the place of another reaction of one's own. */
export function toggledLikes(likes: MessageLikes | null | undefined, me: Liker): MessageLikes {
  return reactedLikes(likes, me, likes?.mine ? null : HEART);
}

/** At most one reaction a person; null takes it back. */
export function reactedLikes(
  likes: MessageLikes | null | undefined,
  me: Liker,
  emoji: string | null,
): MessageLikes {
  const others = (likes ?? NO_LIKES).users.filter((user) => !isOwn(user));
  const users = emoji ? [...others, ownEntry(me, emoji)] : others;
  const counts = new Map<string, number>();
  for (const user of users) counts.set(emojiOf(user), (counts.get(emojiOf(user)) ?? 0) + 1);
  const emojis = [...counts].sort(([, one], [, other]) => other - one).map(([each]) => each);
  return { count: users.length, mine: emoji !== null, users, emojis, mine_emoji: emoji };
}

/** The entry of whoever uses the app, added on this phone or told by the server. */
export function isOwn({ me, user_id }: LikeUser): boolean {
  return me === true || user_id === ownId();
}

export function emojiOf({ emoji }: LikeUser): string {
  return emoji || HEART;
}

function ownEntry({ username, name, avatar_kind = null, avatar_ref = null }: Liker, emoji: string): LikeUser {
  const about = {
    user_id: 'me',
    me: true,
    username,
    name: name || username || 'You',
    avatar_kind,
    avatar_ref,
  };
  return emoji === HEART ? about : { ...about, emoji };
}
