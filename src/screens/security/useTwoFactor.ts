import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { SessionUser } from '#/contract/auth';
import { errorText } from '#/lib/errorText';
import { authClient } from '#/session/expiry';
import type { Session } from '#/sessionStore';
import { unlessDone } from './unlessDone';

export type FactorStep =
  | 'list'
  | 'sms-phone'
  | 'sms-setup'
  | 'sms-manage'
  | 'totp-manage'
  | 'email-add'
  | 'email-setup'
  | 'email-manage';
const FLAGS = ['email_2fa_enabled', 'sms_2fa_enabled', 'totp_enabled'] as const;
type Flag = (typeof FLAGS)[number];

export type TwoFactor = ReturnType<typeof useTwoFactor>;

/** The page keeps its texts until it has slid out. */
const CLEAR_MS = 500;
const NO_FIELDS = { code: '', phone: '', email: '', sentTo: '', codeSent: false };

/** The steps that switch one method on or off. Every code goes out by its button alone. */
export function useTwoFactor(visible: boolean, session: Session, onChanged: (session: Session) => void) {
  const [step, setStep] = useState<FactorStep>('list');
  const [fields, setFields] = useState(NO_FIELDS);
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const [note, setNote] = useState('');
  const clearing = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** Goes up when the page closes: replies to earlier requests must not lead anywhere at the next visit. */
  const visit = useRef(0);
  const running = useRef(0);
  const requests = useRef(0);
  /** The step on show, for replies that come late. */
  const at = useRef<FactorStep>('list');

  function go(next: FactorStep) {
    at.current = next;
    setStep(next);
  }
  const fill = (changes: Partial<typeof NO_FIELDS>) => setFields((held) => ({ ...held, ...changes }));
  function toList() {
    go('list');
    setError('');
    clearTimeout(clearing.current);
    clearing.current = setTimeout(() => setFields(NO_FIELDS), CLEAR_MS);
  }
  const leave = useEffectEvent(() => {
    visit.current += 1;
    setNote('');
    toList();
  });
  /** Another phone may have switched a method on or off. */
  const lookAgain = useEffectEvent(async () => {
    const before = requests.current;
    const reply = await authClient()
      .session(session.token)
      .catch(() => null);
    const isNews = reply && FLAGS.some((flag) => Boolean(reply.user[flag]) !== Boolean(session.user[flag]));
    if (isNews && before === requests.current) onChanged({ ...session, user: reply.user });
  });
  useEffect(() => {
    if (!visible) return undefined;
    void lookAgain();
    return () => leave();
  }, [visible]);
  useEffect(() => () => clearTimeout(clearing.current), []);

  /** For a button: a second tap while something runs does nothing. */
  async function run<T>(work: () => Promise<T>, then: (reply: T) => void) {
    if (running.current === 0) await runBeside(work, then);
  }
  /** `then` is left out when the page was closed meanwhile. */
  async function runBeside<T>(work: () => Promise<T>, then: (reply: T) => void, failed?: () => void) {
    running.current += 1;
    requests.current += 1;
    const mine = visit.current;
    setError('');
    setBusy(true);
    try {
      const reply = await work();
      if (mine === visit.current) then(reply);
    } catch (failure) {
      setError(errorText(failure, 'Something went wrong'));
      if (mine === visit.current) failed?.();
    } finally {
      running.current -= 1;
      setBusy(running.current > 0);
    }
  }

  const { token } = session;
  /** Switches a method on or off. It counts even when the page has closed, or when only the reply was lost. */
  function turn(flag: Flag, on: boolean, call: () => Promise<unknown>, done: string) {
    const change = async () => {
      await unlessDone(token, call, (user: SessionUser) => Boolean(user[flag]) === on);
      onChanged({ ...session, user: { ...session.user, [flag]: on } });
    };
    return run(change, () => {
      setNote(done);
      toList();
    });
  }

  const code = fields.code.trim();
  const [phone, email] = [fields.phone.trim(), fields.email.trim()];
  /** Moves on to the code. The fields show again what it was asked for with, whatever was typed meanwhile. */
  function toCode(next: FactorStep, asked: Partial<typeof NO_FIELDS>) {
    clearTimeout(clearing.current);
    fill({ ...asked, code: '' });
    go(next);
  }
  const requestEmailOff = () =>
    runBeside(
      () => authClient().twofaEmailDisableStart(token),
      (reply) => {
        if (at.current === 'email-manage') fill({ sentTo: reply.email ?? '', codeSent: true, code: '' });
      },
      () => {
        if (at.current === 'email-manage') go('list');
      },
    );
  function openMethod(next: FactorStep, changes: Partial<typeof NO_FIELDS> = {}) {
    clearTimeout(clearing.current);
    setError('');
    fill({ code: '', codeSent: false, sentTo: '', ...changes });
    go(next);
  }

  return {
    step,
    fields,
    fill,
    busy,
    error,
    note,
    /** One step back; false on the list. */
    back(): boolean {
      if (step === 'list') return false;
      toList();
      return true;
    },
    openEmail() {
      const { email_2fa_enabled: isOn, email: own } = session.user;
      openMethod(isOn ? 'email-manage' : 'email-add', { email: own ?? '' });
      if (isOn) void requestEmailOff();
    },
    openSms: () => openMethod(session.user.sms_2fa_enabled ? 'sms-manage' : 'sms-phone'),
    openTotp: () => openMethod('totp-manage'),

    sendToPhone: () =>
      run(
        () => authClient().twofaSmsSetup(token, phone),
        (reply) => toCode('sms-setup', { phone, sentTo: reply.phone ?? '' }),
      ),
    phoneOn: () =>
      turn(
        'sms_2fa_enabled',
        true,
        () => authClient().twofaSmsEnable(token, phone, code),
        'Text-message code verification is on.',
      ),
    requestPhoneOff: () =>
      run(
        () => authClient().twofaSmsDisableStart(token),
        (reply) => {
          if (at.current === 'sms-manage') fill({ sentTo: reply.phone ?? '', codeSent: true });
        },
      ),
    phoneOff: () =>
      turn(
        'sms_2fa_enabled',
        false,
        () => authClient().twofaSmsDisable(token, code),
        'Text-message code verification is off.',
      ),
    totpOff: () =>
      turn(
        'totp_enabled',
        false,
        () => authClient().twofaDisable(token, code),
        'Authenticator app two-factor is off.',
      ),

    sendToEmail: () =>
      run(
        () => authClient().twofaEmailSetup(token, email),
        (reply) => toCode('email-setup', { email, sentTo: reply.email ?? '' }),
      ),
    emailOn: () =>
      turn(
        'email_2fa_enabled',
        true,
        () => authClient().twofaEmailEnable(token, code, email),
        'Email two-factor is on.',
      ),
    requestEmailOff,
    emailOff: () =>
      turn(
        'email_2fa_enabled',
        false,
        () => authClient().twofaEmailDisable(token, code),
        'Email two-factor is off.',
      ),
  };
}
