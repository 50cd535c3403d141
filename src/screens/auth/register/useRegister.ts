import { useRef, useState } from 'react';
import { AuthClient } from '#/authClient';
import type { SessionReply } from '#/contract/auth';
import { pause } from '#/lib/pause';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { useAction } from '#/lib/useAction';
import { usePlace } from '#/lib/usePlace';
import { uploadMedia } from '#/media';
import { saveSession } from '#/sessionStore';
import { social } from '#/social';
import type { AuthPageProps } from '../AuthNavigator';
import { digitsOf, useAutoSubmit } from '../codeField';
import { birthdayError } from './age';

export const STEPS = [
  'name',
  'username',
  'birthday',
  'contact',
  'code',
  'invite',
  'password',
  'avatar',
  'done',
] as const;
export type StepId = (typeof STEPS)[number];

/** The page has to be drawn without an error before the same error can show again. */
const UNTIL_CLEARED_MS = 50;

const EMPTY = {
  name: '',
  username: '',
  day: '',
  month: '',
  year: '',
  contact: '',
  code: '',
  password: '',
  invite: '',
};
export type Form = typeof EMPTY;

export type AvatarChoice = { kind: 'builtin'; ref: string } | { kind: 'photo'; asset: PickedAsset };

export type Register = ReturnType<typeof useRegister>;

/** Everything that the nine steps share. Moving between them loses nothing; leaving the page drops it all. */
export function useRegister({ go, onAuthed, serverUrl }: AuthPageProps) {
  const [client] = useState(() => new AuthClient(serverUrl));
  const { busy, error, setError, run } = useAction();
  const [form, setForm] = useState(EMPTY);
  const [index, setIndex] = useState(0);
  const [phoneMode, setPhoneMode] = useState(true);
  const [codeMessage, setCodeMessage] = useState('');
  const [ticket, setTicket] = useState('');
  /** The code that the ticket was given for, until the ticket is used. */
  const [spentCode, setSpentCode] = useState('');
  const [account, setAccount] = useState<SessionReply | null>(null);
  const [avatar, setAvatar] = useState<AvatarChoice | null>(null);
  const [isPasswordShown, showPassword] = useState(false);

  // Without a confirmed contact the steps behind it can't be shown.
  const reached = STEPS[index] ?? 'done';
  const step: StepId = !ticket && (reached === 'invite' || reached === 'password') ? 'code' : reached;

  const set = (changes: Partial<Form>) => setForm((before) => ({ ...before, ...changes }));
  /** For fields whose change removes the last error. */
  const edit = (changes: Partial<Form>) => {
    setError('');
    set(changes);
  };
  const goTo = (next: StepId) => {
    setError('');
    setIndex(STEPS.indexOf(next));
  };
  const next = () => goTo(STEPS[STEPS.indexOf(step) + 1] ?? 'done');
  const back = () => {
    const before = STEPS[STEPS.indexOf(step) - 1];
    if (before) goTo(before);
    else go('welcome');
  };

  /** Numbers are national ones of ten digits. */
  const target = phoneMode ? digitsOf(form.contact).slice(-10) : form.contact.trim();
  const startHere = usePlace(`${step} ${target}`);

  const sendCode = (isResend: boolean) =>
    run(async () => {
      const isStillHere = startHere();
      await client.registerStart(target);
      if (!isStillHere()) return;
      setCodeMessage(phoneMode ? `We texted a code to +91 ${target}.` : `We sent a code to ${target}.`);
      set({ code: '' });
      forgetSent();
      if (isResend) return;
      setTicket('');
      goTo('code');
    });

  const verify = () =>
    run(async () => {
      // Whoever only went back to look needs no new code: the server takes each once.
      if (ticket && form.code === spentCode) return next();
      const isStillHere = startHere();
      const reply = await client.registerVerify(target, form.code.trim());
      if (!isStillHere()) return;
      setTicket(reply.ticket);
      setSpentCode(form.code);
      goTo('invite');
    });
  const forgetSent = useAutoSubmit(form.code, null, step === 'code' && !busy, () => void verify());

  const createAccount = () =>
    run(async () => {
      const invite = form.invite.trim().toUpperCase();
      setSpentCode('');
      const reply = await client.registerComplete({
        ticket,
        username: form.username.trim().toLowerCase(),
        password: form.password,
        name: form.name.trim(),
        birth_year: Number(form.year),
        birth_month: Number(form.month),
        birth_day: Number(form.day),
        ...(invite && { invite_code: invite }),
      });
      setAccount(reply);
      goTo('avatar');
    });

  async function saveAvatar() {
    if (!avatar || !account) return;
    const { token } = account;
    const isStillHere = startHere();
    const ref = avatar.kind === 'photo' ? (await uploadMedia(token, avatar.asset)).media_id : avatar.ref;
    if (isStillHere()) await social.updateProfile(token, { avatar_kind: avatar.kind, avatar_ref: ref });
  }
  /** Ends the wait for a photo that is on its way up, which takes minutes on a slow connection. */
  const skipSaving = useRef(() => {});
  const finishAvatar = (skip: boolean) => {
    if (skip) skipSaving.current();
    return run(
      async () => {
        if (!skip) await Promise.race([saveAvatar(), new Promise<void>((go) => (skipSaving.current = go))]);
        goTo('done');
      },
      { failed: "Couldn't save that — try again" },
    );
  };

  const enter = () =>
    run(async (isHere) => {
      if (!account || !isHere()) return;
      await saveSession({ token: account.token, user: account.user });
      await onAuthed(account);
    });

  return {
    client,
    form,
    set,
    edit,
    step,
    next,
    back,
    busy,
    error,
    setError,
    checkBirthday() {
      const problem = birthdayError(form);
      if (!problem) return next();
      void run(async () => {
        await pause(UNTIL_CLEARED_MS);
        throw new Error(problem);
      });
    },
    phoneMode,
    switchContact() {
      edit({ contact: '' });
      setPhoneMode((phone) => !phone);
    },
    codeMessage,
    sendCode,
    verify,
    isPasswordShown,
    showPassword,
    createAccount,
    avatar,
    setAvatar,
    finishAvatar,
    enter,
  };
}
