import type { Profile, UnavailableProfile } from '#/contract/people';
import type { Core } from '../core';
import { servedTo } from '../posts/stats';
import type { Account } from '../sessions';

/** What the viewer's side of a chat says of its peer. */
interface ChatSide {
  nickname: string | null;
  muted_msgs: number;
  muted_calls: number;
}

/** A person's page as the viewer may see it; an account behind a block or a suspension isn't told from a missing one. */
export function profileOf(
  core: Core,
  me: Account,
  account: Account | undefined,
): Profile | UnavailableProfile {
  const { db, people } = core;
  if (!account || account.suspended_reason !== null || people.blocks(account.id, me.id)) {
    return { unavailable: true };
  }
  const isMe = account.id === me.id;
  servedTo(core, 'person', account.id, me.id);
  const side = db.get<ChatSide>(
    'SELECT nickname, muted_msgs, muted_calls FROM thread_sides WHERE user_id = ? AND peer_id = ?',
    me.id,
    account.id,
  );
  return {
    unavailable: false,
    ...people.summary(account.id),
    bio: account.bio,
    gender: (account.gender || null) as Profile['gender'],
    intro_ref: account.intro_ref,
    intro_dur: account.intro_dur ?? 0,
    posts: core.content.of('voice')?.countOf(account.id, !isMe) ?? 0,
    followers: people.followerCount(account.id),
    following: people.followingCount(account.id),
    is_me: isMe,
    is_private: account.is_private === 1,
    is_following: people.follows(me.id, account.id),
    requested: people.asksToFollow(me.id, account.id),
    follows_me: people.follows(account.id, me.id),
    can_message: people.mayMessage(me.id, account),
    is_blocked: people.blocks(me.id, account.id),
    nickname: side?.nickname || null,
    muted_msgs: side?.muted_msgs === 1,
    muted_calls: side?.muted_calls === 1,
    ...(isMe && { suggestible: account.suggestible === 1, sensitivity_threshold: account.sensitivity }),
  };
}
