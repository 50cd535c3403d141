import type { Nothing } from './index';
import type { UserSummary } from './user';

export type TwoFactorMethod = 'email' | 'sms' | 'totp';

/** The signed-in account as the server tells it. Fields that this client doesn't know are kept as they came. */
export interface SessionUser {
  user_id: string;
  username: string;
  name: string;
  /** As they were at sign-in. */
  avatar_kind?: UserSummary['avatar_kind'];
  avatar_ref?: string | null;
  email: string | null;
  /** A text message can bring back a forgotten password. */
  has_phone?: boolean;
  is_admin: boolean;
  /** A running time-out; `until` in Unix seconds. */
  restriction: { until: number; reason: string } | null;
  email_2fa_enabled: boolean;
  sms_2fa_enabled: boolean;
  totp_enabled: boolean;
  [field: string]: unknown;
}

export interface SessionReply {
  token: string;
  user: SessionUser;
}

/** Asked of somebody who has a second factor switched on; `email` and `phone` are masked hints. */
export interface TwoFactorChallenge {
  twofa_required: true;
  pending: string;
  methods: TwoFactorMethod[];
  email: string | null;
  phone: string | null;
}

interface CodeSent {
  email: string | null;
  phone: string | null;
}

export interface SignedInDevice {
  id: string;
  current: boolean;
  created_at: number;
}

export interface AuthCalls {
  '/auth/register/start': { body: { target: string }; reply: Nothing };
  '/auth/register/verify': { body: { target: string; code: string }; reply: { ticket: string } };
  '/auth/register/complete': {
    body: {
      ticket: string;
      username: string;
      password: string;
      name: string;
      birth_year: number;
      birth_month: number;
      birth_day: number;
      invite_code?: string;
    };
    reply: SessionReply;
  };
  '/auth/login': {
    body: { identifier: string; password: string };
    reply: SessionReply | TwoFactorChallenge;
  };
  '/auth/login/2fa/choose': { body: { pending: string; method: TwoFactorMethod }; reply: CodeSent };
  '/auth/login/2fa/resend': { body: { pending: string; method: TwoFactorMethod }; reply: CodeSent };
  '/auth/login/2fa': {
    body: { pending: string; method: TwoFactorMethod; code: string };
    reply: SessionReply;
  };
  '/auth/logout': { body: object; reply: Nothing };
  '/auth/session': { body: object; reply: { user: SessionUser } };
  '/auth/forgot/start': { body: { identifier: string }; reply: Nothing };
  '/auth/forgot/verify': { body: { identifier: string; code: string }; reply: { ticket: string } };
  '/auth/forgot/complete': { body: { ticket: string; new_password: string }; reply: Nothing };
  '/auth/change_password': { body: { current_password: string; new_password: string }; reply: Nothing };
  '/auth/2fa/disable': { body: { code: string }; reply: Nothing };
  '/auth/2fa/email/setup': { body: { email: string }; reply: { email: string } };
  '/auth/2fa/email/enable': { body: { code: string; email: string }; reply: Nothing };
  '/auth/2fa/email/disable/start': { body: object; reply: { email: string } };
  '/auth/2fa/email/disable': { body: { code: string }; reply: Nothing };
  '/auth/2fa/sms/setup': { body: { phone: string }; reply: { phone: string } };
  '/auth/2fa/sms/enable': { body: { phone: string; code: string }; reply: Nothing };
  '/auth/2fa/sms/disable-start': { body: object; reply: { phone: string } };
  '/auth/2fa/sms/disable': { body: { code: string }; reply: Nothing };
  '/auth/email/change/verify/start': { body: object; reply: { email: string } };
  '/auth/email/change/verify/complete': { body: { code: string }; reply: { ticket: string } };
  '/auth/email/change/start': { body: { email: string; ticket: string | null }; reply: { email: string } };
  '/auth/email/change/complete': {
    body: { email: string; code: string; ticket: string | null };
    reply: { user: Partial<SessionUser> };
  };
  '/auth/username/change/status': {
    body: object;
    reply: { remaining: number; next_available_at: number | null };
  };
  '/auth/username/change': { body: { username: string }; reply: { username: string } };
  '/auth/sessions': { body: object; reply: { sessions: SignedInDevice[] } };
  '/auth/sessions/revoke': { body: { session_id: string }; reply: Nothing };
}
