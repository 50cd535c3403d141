import type { Nothing } from './index';
import type { Named, NamedOrMe, UserSummary } from './user';

export type Gender = 'male' | 'female' | 'non_binary' | 'prefer_not_to_say';

/** A person's page, told from the viewer's side. */
export interface Profile extends UserSummary {
  unavailable: false;
  bio: string;
  gender: Gender | null;
  /** The voice intro and its seconds. */
  intro_ref: string | null;
  intro_dur: number;
  posts: number;
  followers: number;
  following: number;
  is_me: boolean;
  is_private: boolean;
  is_following: boolean;
  /** The viewer's follow request is pending. */
  requested: boolean;
  follows_me: boolean;
  can_message: boolean;
  /** The viewer blocked this account. */
  is_blocked: boolean;
  /** The viewer's own name for this person, and their chat's switches. */
  nickname: string | null;
  muted_msgs: boolean;
  muted_calls: boolean;
  /** Own record only. */
  suggestible?: boolean;
  sensitivity_threshold?: number;
}

/** An account that is missing, suspended or hidden from the viewer. */
export interface UnavailableProfile {
  unavailable: true;
}

/** A change of the profile picture; a photo is named by its media id. */
export type AvatarChange = { remove_avatar: true } | { avatar_kind: 'photo' | 'builtin'; avatar_ref: string };

/** Only what changes. */
export interface ProfileChanges {
  name?: string;
  bio?: string;
  gender?: Gender | null;
  intro_ref?: string;
  intro_dur?: number;
  remove_intro?: true;
  avatar_kind?: 'photo' | 'builtin';
  avatar_ref?: string;
  remove_avatar?: true;
}

export interface FollowListUser extends UserSummary {
  is_me: boolean;
  is_following: boolean;
  requested: boolean;
  is_private: boolean;
}

export interface SuggestedAccount extends UserSummary {
  /** Whoever follows this account has to be accepted first. */
  is_private: boolean;
  reason?: string;
  /** Whom the reason names. */
  reason_user_id?: string;
}

export interface PeopleCalls {
  /** null: the caller's own. */
  '/profile': { body: NamedOrMe; reply: Profile | UnavailableProfile };
  '/profile/update': { body: ProfileChanges; reply: Profile };
  '/follow': {
    body: Named & { on: boolean };
    /** `followers`: the other account's new count. */
    reply: { following: boolean; requested: boolean; followers: number };
  };
  '/follow/requests': { body: object; reply: { requests: UserSummary[] } };
  '/follow/respond': { body: Named & { accept: boolean }; reply: Nothing };
  '/follow/list': {
    /** `cursor`: 0, then what the last page answered. */
    body: Named & { kind: 'followers' | 'following'; q: string; cursor: number };
    /** `private`: withheld from the caller. */
    reply: { users: FollowListUser[]; private: boolean; next_cursor: number | null };
  };
  '/people/suggested': {
    body: { limit: number };
    reply: { accounts: SuggestedAccount[]; can_connect: boolean; contacts_connected: boolean };
  };
  /** Phone numbers of the address book. */
  '/people/connect_contacts': { body: { contacts: string[] }; reply: Nothing };
  '/search/users': { body: { q: string }; reply: { users: UserSummary[] } };
}
