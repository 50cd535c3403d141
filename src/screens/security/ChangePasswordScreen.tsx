import { useState } from 'react';
import {
  AuthScreen,
  CodeField,
  ErrorText,
  Field,
  FieldAction,
  Heading,
  LinkButton,
  Note,
  PrimaryButton,
  Spacer,
  Sub,
} from '#/components/form';
import { Panel } from '#/components/page/Panel';
import { useOpening } from '#/components/page/useOpening';
import { showToast } from '#/lib/toastBus';
import { useAction, type Action } from '#/lib/useAction';
import { usePlace } from '#/lib/usePlace';
import { CODE_LENGTH, digitsOf } from '#/screens/auth/codeField';
import { authClient } from '#/session/expiry';
import type { Session } from '#/sessionStore';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
}

const SHORTEST = 8;
const TOLD_MS = 4_000;
const UNSURE = { later: () => showToast('Your password may not have been changed', TOLD_MS) };

/** With an address on file a code sent there is the proof, else the current password. Each opening starts anew. */
export function ChangePasswordScreen({ open, onClose, session }: Props) {
  const [shown, setShown] = useState(false);
  const { email, has_phone: hasPhone = false } = session.user;
  const opening = useOpening(open);
  const fields = { shown, onShow: setShown };
  return (
    <Panel open={open} title="Change password" onBack={onClose}>
      {email ? (
        <ByCode key={opening} {...fields} email={email} />
      ) : (
        <ByPassword key={opening} {...fields} token={session.token} hasPhone={hasPhone} />
      )}
    </Panel>
  );
}

interface Shown {
  shown: boolean;
  onShow: (shown: boolean) => void;
}

function ByCode({ email: current, ...shown }: Shown & { email: string }) {
  const action = useAction();
  const [step, setStep] = useState<'start' | 'code' | 'reset' | 'done'>('start');
  /** Where the code went: by now another phone may have changed the address. */
  const [sentTo, setSentTo] = useState('');
  const email = sentTo || current;
  const [code, setCode] = useState('');
  const [ticket, setTicket] = useState('');
  const passwords = usePasswords();
  const startHere = usePlace(step);

  async function send() {
    const isStillHere = startHere();
    await authClient().forgotStart(email);
    if (!isStillHere()) return;
    setSentTo(email);
    setStep('code');
  }
  async function check() {
    const reply = await authClient().forgotVerify(email, code);
    setTicket(reply.ticket);
    setStep('reset');
  }
  async function save() {
    if (!passwords.match) throw new Error("The two passwords don't match");
    await authClient().forgotComplete(ticket, passwords.first);
    setStep('done');
  }

  return (
    <AuthScreen inPage>
      {step === 'start' && (
        <>
          <Heading>{"Confirm it's you"}</Heading>
          <Sub>{`We'll send a 6-digit code to ${email}, the email linked to your account, before you can set a new password.`}</Sub>
          <PrimaryButton title="Send code" loading={action.busy} onPress={() => void action.run(send)} />
        </>
      )}
      {step === 'code' && (
        <>
          <Heading>Enter the code</Heading>
          <Sub>{`We sent a code to ${email}.`}</Sub>
          <CodeField
            value={code}
            onChangeText={(text) => setCode(digitsOf(text).slice(0, CODE_LENGTH))}
            onSubmitEditing={() => code.length === CODE_LENGTH && void action.run(check)}
          />
          <LinkButton title="Resend code" onPress={() => void action.runBeside(send)} />
          <Spacer />
          <PrimaryButton
            title="Next"
            loading={action.busy}
            disabled={code.length !== CODE_LENGTH}
            onPress={() => void action.run(check)}
          />
        </>
      )}
      {step === 'reset' && (
        <>
          <Heading>Choose a new password</Heading>
          <Sub>At least 8 characters. Type it twice.</Sub>
          <NewPassword
            {...shown}
            passwords={passwords}
            onSubmit={() => passwords.enough && void action.run(save, UNSURE)}
          />
          <Save action={action} enabled={passwords.enough} save={save} />
        </>
      )}
      {step === 'done' && <Done />}
      <ErrorText>{action.error}</ErrorText>
    </AuthScreen>
  );
}

function ByPassword({ token, hasPhone, ...shown }: Shown & { token: string; hasPhone: boolean }) {
  const action = useAction();
  const [current, setCurrent] = useState('');
  const [done, setDone] = useState(false);
  const passwords = usePasswords();
  const enabled = passwords.enough && current !== '';
  async function save() {
    if (!passwords.match) throw new Error("The two new passwords don't match");
    await authClient().changePassword(token, current, passwords.first);
    setDone(true);
  }
  return (
    <AuthScreen inPage>
      {done ? (
        <Done />
      ) : (
        <>
          <Heading>Change your password</Heading>
          <Sub>Enter your current password, then your new one twice.</Sub>
          <Field
            placeholder="Current password"
            secureTextEntry={!shown.shown}
            autoCapitalize="none"
            autoComplete="current-password"
            value={current}
            onChangeText={setCurrent}
          />
          <NewPassword
            {...shown}
            passwords={passwords}
            onSubmit={() => enabled && void action.run(save, UNSURE)}
          />
          {!hasPhone && (
            <Note>
              {
                "Your account has no email, so if you forget this password it can't be recovered. Add an email in Settings to protect it."
              }
            </Note>
          )}
          <Save action={action} enabled={enabled} save={save} />
        </>
      )}
      <ErrorText>{action.error}</ErrorText>
    </AuthScreen>
  );
}

type Passwords = ReturnType<typeof usePasswords>;

function usePasswords() {
  const [first, setFirst] = useState('');
  const [again, setAgain] = useState('');
  return {
    first,
    setFirst,
    again,
    setAgain,
    match: first === again,
    enough: first.length >= SHORTEST && again !== '',
  };
}

interface NewPasswordProps extends Shown {
  passwords: Passwords;
  onSubmit: () => void;
}

function NewPassword({ passwords, shown, onShow, onSubmit }: NewPasswordProps) {
  const hidden = { secureTextEntry: !shown, autoCapitalize: 'none', autoComplete: 'new-password' } as const;
  return (
    <>
      <Field
        {...hidden}
        placeholder="New password"
        value={passwords.first}
        onChangeText={passwords.setFirst}
      />
      <Field
        {...hidden}
        placeholder="New password again"
        value={passwords.again}
        onChangeText={passwords.setAgain}
        onSubmitEditing={onSubmit}
        right={<FieldAction title={shown ? 'Hide' : 'Show'} onPress={() => onShow(!shown)} />}
      />
    </>
  );
}

function Save({ action, enabled, save }: { action: Action; enabled: boolean; save: () => Promise<void> }) {
  return (
    <PrimaryButton
      title="Save new password"
      loading={action.busy}
      disabled={!enabled}
      onPress={() => void action.run(save, UNSURE)}
    />
  );
}

function Done() {
  return (
    <>
      <Heading>Password changed</Heading>
      <Note>{"You'll use your new password next time you log in on another device."}</Note>
    </>
  );
}
