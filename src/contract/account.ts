import type { Nothing } from './index';
import type { Named, UserSummary } from './user';

export interface MessageSettings {
  msg_requests: 'everyone' | 'none';
  /** Who may add the person to groups. */
  group_add: 'everyone' | 'following';
  read_receipts: boolean;
  activity_status: boolean;
}

/** A proof that the server takes for deleting the account. */
export type DeletionMethod = 'totp' | 'email' | 'sms' | 'password';

export interface AccountCalls {
  '/account/privacy': { body: { private: boolean }; reply: Nothing };
  /** An empty body only reads. */
  '/account/message_settings': { body: Partial<MessageSettings>; reply: MessageSettings };
  /** Whether the account may be suggested to others. */
  '/account/suggestions': { body: { on: boolean }; reply: Nothing };
  '/account/sensitivity': { body: { value: number }; reply: Nothing };
  '/account/block': { body: Named & { on: boolean }; reply: Nothing };
  '/account/blocked': { body: object; reply: { users: UserSummary[] } };
  /** Answers the caller's new count. */
  '/account/remove_follower': { body: Named; reply: { followers: number } };
  /** No methods: the password is asked for. */
  '/account/delete/options': { body: object; reply: { methods: DeletionMethod[] } };
  '/account/delete/send': { body: { method: 'email' | 'sms' }; reply: Nothing };
  '/account/delete': {
    body: { password: string } | { method: Exclude<DeletionMethod, 'password'>; code: string };
    reply: Nothing;
  };
}
