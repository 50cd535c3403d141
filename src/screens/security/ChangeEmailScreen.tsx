import { useState } from 'react';
import {
  AuthScreen,
  CodeField,
  ErrorText,
  Field,
  Heading,
  Note,
  PrimaryButton,
  Sub,
} from '#/components/form';
import { Panel } from '#/components/page/Panel';
import { useOpening } from '#/components/page/useOpening';
import type { SessionUser } from '#/contract/auth';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { CODE_LENGTH, digitsOf } from '#/screens/auth/codeField';
import { authClient } from '#/session/expiry';
import type { Session } from '#/sessionStore';
import { unlessDone } from './unlessDone';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  onSaved: (changes: Partial<SessionUser>) => void;
}

const TOLD_MS = 4_000;
const UNSURE = { later: () => showToast('Your email may not have been changed', TOLD_MS) };

/** An account that has an address proves first that it still controls it. Each opening starts anew. */
export function ChangeEmailScreen({ open, onClose, session, onSaved }: Props) {
  const opening = useOpening(open);
  return (
    <Panel open={open} title="Change email" onBack={onClose}>
      <Steps key={opening} session={session} onSaved={onSaved} />
    </Panel>
  );
}

function Steps({ session, onSaved }: Pick<Props, 'session' | 'onSaved'>) {
  const { token } = session;
  const { busy, error, run } = useAction();
  const current = session.user.email;
  /** Until something is typed or pressed the account decides: another phone may have given it an address. */
  const [begun, setStep] = useState<'verify' | 'verifyCode' | 'start' | 'code' | 'done' | null>(null);
  const step = begun ?? (current ? 'verify' : 'start');
  const [sentTo, setSentTo] = useState('');
  const [code, setCode] = useState('');
  const [address, setAddress] = useState('');
  const [ticket, setTicket] = useState<string | null>(null);
  const email = address.trim();

  function next(to: NonNullable<typeof begun>, sent = '') {
    setSentTo(sent);
    setCode('');
    setStep(to);
  }
  async function proveCurrent() {
    const reply = await authClient().emailChangeVerifyStart(token);
    next('verifyCode', `We sent a code to ${reply.email} to confirm it's you.`);
  }
  async function confirmCurrent() {
    const reply = await authClient().emailChangeVerifyComplete(token, code);
    setTicket(reply.ticket);
    next('start');
  }
  function press(work: () => Promise<void>) {
    setStep(step);
    void run(work);
  }
  async function sendToNew() {
    const reply = await authClient().emailChangeStart(token, email, ticket);
    next('code', `We sent a code to ${reply.email}.`);
  }
  async function confirmNew() {
    const change = async () => (await authClient().emailChangeComplete(token, email, code, ticket)).user;
    const isChanged = (user: SessionUser) => user.email?.toLowerCase() === email.toLowerCase();
    onSaved(await unlessDone(token, change, isChanged));
    next('done');
  }

  const codeStep = (confirm: () => Promise<void>, told?: typeof UNSURE) => (
    <>
      <Heading>Enter the code</Heading>
      <Sub>{sentTo}</Sub>
      <CodeField
        value={code}
        onChangeText={(text) => setCode(digitsOf(text).slice(0, CODE_LENGTH))}
        onSubmitEditing={() => code.length === CODE_LENGTH && void run(confirm, told)}
      />
      <PrimaryButton
        title="Confirm"
        loading={busy}
        disabled={code.length !== CODE_LENGTH}
        onPress={() => void run(confirm, told)}
      />
    </>
  );
  return (
    <AuthScreen inPage>
      {step === 'verify' && (
        <>
          <Heading>{"Confirm it's you"}</Heading>
          <Sub>{`We'll send a code to ${current} first, to confirm you still control the email on your account before we let you move to a new one.`}</Sub>
          <PrimaryButton title="Send code" loading={busy} onPress={() => press(proveCurrent)} />
        </>
      )}
      {step === 'verifyCode' && codeStep(confirmCurrent)}
      {step === 'start' && (
        <>
          <Heading>{"What's your new email?"}</Heading>
          <Sub>{"We'll send a 6-digit code there before it becomes the email on your account."}</Sub>
          <Field
            placeholder="you@example.com"
            keyboardType="email-address"
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="email"
            value={address}
            onChangeText={(text) => {
              setStep(step);
              setAddress(text);
            }}
            onSubmitEditing={() => email && void run(sendToNew)}
          />
          <PrimaryButton
            title="Send code"
            loading={busy}
            disabled={!email}
            onPress={() => void run(sendToNew)}
          />
        </>
      )}
      {step === 'code' && codeStep(confirmNew, UNSURE)}
      {step === 'done' && (
        <>
          <Heading>Email updated</Heading>
          <Note>{`You can now log in and use "Forgot password?" with ${email}. Your two-factor email codes, if you have those on, keep going to whichever address you set that up with.`}</Note>
        </>
      )}
      <ErrorText>{error}</ErrorText>
    </AuthScreen>
  );
}
