import type { Body } from '#/contract';
import type { MessageSettings } from '#/contract/account';
import type { ProfileChanges } from '#/contract/people';
import { post } from './request';

/** Profiles and following, the account's own settings, notifications and rings. */
export const people = {
  /** null: the caller's own. */
  profile: (token: string, username: string | null = null) => post('/profile', { token, username }),
  updateProfile: (token: string, changes: ProfileChanges) => post('/profile/update', { ...changes, token }),
  follow: (token: string, username: string, on: boolean) => post('/follow', { token, username, on }),
  followRequests: (token: string) => post('/follow/requests', { token }),
  followRespond: (token: string, username: string, accept: boolean) =>
    post('/follow/respond', { token, username, accept }),
  followList: (token: string, username: string, kind: 'followers' | 'following', q = '', cursor = 0) =>
    post('/follow/list', { token, username, kind, q, cursor }),
  removeFollower: (token: string, username: string) => post('/account/remove_follower', { token, username }),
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
  blockUser: (token: string, username: string, on: boolean) =>
    post('/account/block', { token, username, on }),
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
