import type { Body } from '#/contract';
import type { MessageSettings } from '#/contract/account';
import type { ProfileChanges } from '#/contract/people';
import type { Named } from '#/contract/user';
import { named, namedOrMe } from './named';
import { post } from './request';

/** Profiles and following, the account's own settings, notifications and rings. */
export const people = {
  /** null: the caller's own. */
  profile: (token: string, whom: Named | null = null) => post('/profile', { token, ...namedOrMe(whom) }),
  updateProfile: (token: string, changes: ProfileChanges) => post('/profile/update', { ...changes, token }),
  follow: (token: string, whom: Named, on: boolean) => post('/follow', { token, ...named(whom), on }),
  followRequests: (token: string) => post('/follow/requests', { token }),
  followRespond: (token: string, whom: Named, accept: boolean) =>
    post('/follow/respond', { token, ...named(whom), accept }),
  followList: (token: string, whom: Named, kind: 'followers' | 'following', q = '', cursor = 0) =>
    post('/follow/list', { token, ...named(whom), kind, q, cursor }),
  removeFollower: (token: string, whom: Named) => post('/account/remove_follower', { token, ...named(whom) }),
  /** The server works out by itself whom the phone already shows. */
  suggestedAccounts: (token: string, _shown?: unknown, limit = 20) =>
    post('/people/suggested', { token, limit }),
  connectContacts: (token: string, contacts: string[]) =>
    post('/people/connect_contacts', { token, contacts }),
  searchUsers: (token: string, q: string) => post('/search/users', { token, q }),

  setPrivacy: (token: string, isPrivate: boolean) => post('/account/privacy', { token, private: isPrivate }),
  /** Changes what is given and answers all settings. */
  messageSettings: (token: string, changes?: Partial<MessageSettings>) =>
    post('/account/message_settings', { ...changes, token }),
  setSuggestible: (token: string, on: boolean) => post('/account/suggestions', { token, on }),
  setSensitivity: (token: string, value: number) => post('/account/sensitivity', { token, value }),
  blockUser: (token: string, whom: Named, on: boolean) =>
    post('/account/block', { token, ...named(whom), on }),
  blockedList: (token: string) => post('/account/blocked', { token }),
  deleteOptions: (token: string) => post('/account/delete/options', { token }),
  deleteSendCode: (token: string, method: 'email' | 'sms') => post('/account/delete/send', { token, method }),
  deleteAccount: (token: string, confirmation: Body<'/account/delete'>) =>
    post('/account/delete', { ...confirmation, token }),

  notifications: (token: string) => post('/notifications/list', { token }),
  notificationsUnreadCount: (token: string) => post('/notifications/unread_count', { token }),
  notificationsRead: (token: string) => post('/notifications/read', { token }),
  notificationDelete: (token: string, id: string) => post('/notifications/delete', { token, id }),

  rings: (token: string) => post('/rings', { token }),
  /** Without one the ring comes off. */
  equipRing: (token: string, ring?: string | null) => post('/rings/equip', { token, ring: ring || null }),
};
