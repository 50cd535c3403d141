import { failureText, fetchLimited, parseObject } from '#/api/send';
import type { Body, Path, Reply } from '#/contract';
import type { Gets } from '#/contract/gets';
import type { TwoFactorMethod } from '#/contract/auth';
import { errorText } from '#/lib/errorText';

/** The sign-in family of the API. One request a call; the server's `error` text reaches the caller as it is. */
export class AuthClient {
  private readonly base: string;

  constructor(base = '') {
    this.base = base.replace(/\/$/, '');
  }

  registerStart = (target: string) => this.post('/auth/register/start', { target });
  registerVerify = (target: string, code: string) => this.post('/auth/register/verify', { target, code });
  registerComplete = (fields: Body<'/auth/register/complete'>) =>
    this.post('/auth/register/complete', fields);

  login = (identifier: string, password: string) => this.post('/auth/login', { identifier, password });
  login2fa = (pending: string, method: TwoFactorMethod, code: string) =>
    this.post('/auth/login/2fa', { pending, method, code });
  login2faChoose = (pending: string, method: TwoFactorMethod) =>
    this.post('/auth/login/2fa/choose', { pending, method });
  login2faResend = (pending: string, method: TwoFactorMethod) =>
    this.post('/auth/login/2fa/resend', { pending, method });
  logout = (token: string) => this.post('/auth/logout', { token });
  /** Before the log-out, as nobody could do so later. */
  takeBack = (token: string, client_id: string) => this.post('/posts/take_back', { token, client_id });

  forgotStart = (identifier: string) => this.post('/auth/forgot/start', { identifier });
  forgotVerify = (identifier: string, code: string) => this.post('/auth/forgot/verify', { identifier, code });
  forgotComplete = (ticket: string, newPassword: string) =>
    this.post('/auth/forgot/complete', { ticket, new_password: newPassword });
  changePassword = (token: string, current: string, next: string) =>
    this.post('/auth/change_password', { token, current_password: current, new_password: next });

  twofaDisable = (token: string, code: string) => this.post('/auth/2fa/disable', { token, code });
  twofaEmailSetup = (token: string, email: string) => this.post('/auth/2fa/email/setup', { token, email });
  twofaEmailEnable = (token: string, code: string, email: string) =>
    this.post('/auth/2fa/email/enable', { token, code, email });
  twofaEmailDisableStart = (token: string) => this.post('/auth/2fa/email/disable/start', { token });
  twofaEmailDisable = (token: string, code: string) => this.post('/auth/2fa/email/disable', { token, code });
  twofaSmsSetup = (token: string, phone: string) => this.post('/auth/2fa/sms/setup', { token, phone });
  twofaSmsEnable = (token: string, phone: string, code: string) =>
    this.post('/auth/2fa/sms/enable', { token, phone, code });
  twofaSmsDisableStart = (token: string) => this.post('/auth/2fa/sms/disable-start', { token });
  twofaSmsDisable = (token: string, code: string) => this.post('/auth/2fa/sms/disable', { token, code });

  emailChangeVerifyStart = (token: string) => this.post('/auth/email/change/verify/start', { token });
  emailChangeVerifyComplete = (token: string, code: string) =>
    this.post('/auth/email/change/verify/complete', { token, code });
  emailChangeStart = (token: string, email: string, ticket: string | null) =>
    this.post('/auth/email/change/start', { token, email, ticket });
  emailChangeComplete = (token: string, email: string, code: string, ticket: string | null) =>
    this.post('/auth/email/change/complete', { token, email, code, ticket });

  usernameChangeStatus = (token: string) => this.post('/auth/username/change/status', { token });
  usernameChange = (token: string, username: string) =>
    this.post('/auth/username/change', { token, username });

  session = (token: string) => this.post('/auth/session', { token });
  sessions = (token: string) => this.post('/auth/sessions', { token });
  revokeSession = (token: string, sessionId: string) =>
    this.post('/auth/sessions/revoke', { token, session_id: sessionId });

  /** null when the server could not be asked. */
  async usernameAvailable(username: string): Promise<boolean | null> {
    try {
      const address = `${this.base}/auth/username_available?u=${encodeURIComponent(username)}`;
      const { text } = await fetchLimited(address, {});
      return Boolean((JSON.parse(text) as Partial<Gets['/auth/username_available']['reply']>).available);
    } catch {
      return null;
    }
  }

  private async post<P extends Path>(path: P, body: Body<P> & { token?: string }): Promise<Reply<P>> {
    const request = {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    };
    const { status, text } = await fetchLimited(this.base + path, request);
    if (status >= 200 && status < 300) return parseObject(text) as Reply<P>;
    throw new Error(failureText(status, text));
  }
}

/** Whether a call was refused because its session is over. */
export function looksExpired(error: unknown): boolean {
  const text = errorText(error);
  // A moderator's words or a time follow these marks, and may hold "expired" or "401" by chance.
  const isRestriction = /^(SUSPENDED|RESTRICTED)\|/.test(text);
  return !isRestriction && /expired|log in again|401/i.test(text);
}
