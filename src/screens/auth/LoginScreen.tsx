import { useRef, useState } from 'react';
import { StyleSheet, View, type TextInput } from 'react-native';
import { AuthClient } from '#/authClient';
import {
  AuthNav,
  AuthScreen,
  CodeField,
  ErrorText,
  Field,
  Foot,
  FootText,
  Heading,
  LinkButton,
  PasswordField,
  PrimaryButton,
  Spacer,
  Sub,
} from '#/components/form';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import type { SessionReply, TwoFactorMethod } from '#/contract/auth';
import { useAction } from '#/lib/useAction';
import { usePlace } from '#/lib/usePlace';
import { saveSession } from '#/sessionStore';
import type { AuthPageProps } from './AuthNavigator';
import { CODE_LENGTH, useAutoSubmit } from './codeField';

/** A log-in that waits for its second factor. */
interface Pending {
  handle: string;
  methods: TwoFactorMethod[];
}

const METHODS: { id: TwoFactorMethod; title: string }[] = [
  { id: 'email', title: 'Use my email code' },
  { id: 'sms', title: 'Use the text-message code' },
  { id: 'totp', title: 'Use my authenticator app' },
];

export function LoginScreen({ go, onAuthed, serverUrl }: AuthPageProps) {
  const client = new AuthClient(serverUrl);
  const action = useAction();
  const { busy, error, setError, run } = action;
  const [identifier, setIdentifier] = useState('');
  const [password, setPassword] = useState('');
  const [isPasswordShown, showPassword] = useState(false);
  const passwordField = useRef<TextInput>(null);
  const [pending, setPending] = useState<Pending | null>(null);
  const [method, setMethod] = useState<TwoFactorMethod | null>(null);
  const [hints, setHints] = useState({ email: '', phone: '' });
  const [code, setCode] = useState('');
  const startHere = usePlace(`${pending?.handle} ${method}`);

  /** A user who has gone back meanwhile stays signed out, and the new session ends on the server, too. */
  async function finish(reply: SessionReply, isWanted: () => boolean) {
    if (!isWanted()) return void client.logout(reply.token).catch(() => undefined);
    await saveSession({ token: reply.token, user: reply.user });
    await onAuthed(reply);
  }

  const logIn = () =>
    run(async (isHere) => {
      const reply = await client.login(identifier.trim(), password);
      if (!('twofa_required' in reply && reply.twofa_required)) return finish(reply as SessionReply, isHere);
      const methods = reply.methods ?? [];
      setPending({ handle: reply.pending, methods });
      setMethod(methods.length === 1 ? (methods[0] ?? null) : null);
      setHints({ email: reply.email ?? '', phone: reply.phone ?? '' });
      setCode('');
    });

  function updateHints({ email, phone }: { email?: string | null; phone?: string | null }) {
    setHints((before) => ({ email: email ?? before.email, phone: phone ?? before.phone }));
  }

  function choose(chosen: TwoFactorMethod) {
    if (!pending) return;
    setError('');
    setCode('');
    setMethod(chosen);
    if (chosen === 'totp') return;
    void run(async () => {
      try {
        updateHints(await client.login2faChoose(pending.handle, chosen));
      } catch (failure) {
        setMethod(null);
        throw failure;
      }
    });
  }

  const resend = () =>
    action.runBeside(async () => {
      if (pending && method) updateHints(await client.login2faResend(pending.handle, method));
    });

  const verify = () =>
    run(async () => {
      if (!pending || !method) return;
      const isStillHere = startHere();
      try {
        const reply = await client.login2fa(pending.handle, method, code.trim());
        // The code has used up this log-in: no other method can finish it any more.
        if (!isStillHere()) setPending((held) => (held === pending ? null : held));
        await finish(reply, isStillHere);
      } catch (failure) {
        if (isStillHere()) throw failure;
      }
    });
  useAutoSubmit(code, pending, pending !== null && !busy, () => void verify());

  function back() {
    setError('');
    if (!pending) return go('welcome');
    if (method && pending.methods.length > 1) return setMethod(null);
    setPending(null);
    setMethod(null);
  }

  const canLogIn = identifier.trim() !== '' && password !== '';
  const isComplete = code.length === CODE_LENGTH;
  return (
    <AuthScreen>
      <AuthNav onBack={back} />
      {!pending && (
        <>
          <Heading>Log in</Heading>
          <Sub>Enter your username and password.</Sub>
          <Field
            placeholder="Username or email"
            value={identifier}
            onChangeText={(text) => {
              setError('');
              setIdentifier(text);
            }}
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="username"
            textContentType="username"
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => passwordField.current?.focus()}
          />
          <PasswordField
            ref={passwordField}
            shown={isPasswordShown}
            onShow={showPassword}
            placeholder="Password"
            value={password}
            onChangeText={setPassword}
            autoComplete="current-password"
            textContentType="password"
            onSubmitEditing={() => canLogIn && void logIn()}
          />
          <ErrorText>{error}</ErrorText>
          <PrimaryButton title="Log in" onPress={() => void logIn()} loading={busy} disabled={!canLogIn} />
          <View style={styles.link}>
            <LinkButton title="Forgot password?" onPress={() => go('forgot')} />
          </View>
          <Spacer />
          <Foot>
            <FootText>New here? </FootText>
            <LinkButton title="Create account" onPress={() => go('register')} />
          </Foot>
        </>
      )}
      {pending && !method && (
        <>
          <Heading>Two-factor</Heading>
          <Sub>{"How do you want to verify it's you?"}</Sub>
          <ErrorText>{error}</ErrorText>
          {METHODS.filter(({ id }) => pending.methods.includes(id)).map(({ id, title }) => (
            <PrimaryButton
              key={id}
              title={title}
              onPress={() => choose(id)}
              loading={busy}
              style={id === 'totp' ? undefined : styles.method}
            />
          ))}
          <Spacer />
        </>
      )}
      {pending && method && (
        <>
          <Heading>Two-factor</Heading>
          <Sub>{whereTheCodeIs(method, hints)}</Sub>
          <CodeField
            value={code}
            onChangeText={setCode}
            maxLength={CODE_LENGTH}
            onSubmitEditing={() => isComplete && void verify()}
          />
          <ErrorText>{error}</ErrorText>
          <PrimaryButton title="Verify" onPress={() => void verify()} loading={busy} disabled={!isComplete} />
          {method !== 'totp' && (
            <View style={styles.link}>
              <LinkButton title="Resend code" onPress={() => void resend()} />
            </View>
          )}
          <Spacer />
        </>
      )}
      <DoubleTapShield key={pending ? (method ?? 'choice') : 'form'} />
    </AuthScreen>
  );
}

function whereTheCodeIs(method: TwoFactorMethod, { email, phone }: { email: string; phone: string }): string {
  if (method === 'email') return `Enter the 6-digit code we emailed to ${email}.`;
  if (method === 'sms') return `Enter the 6-digit code we texted to ${phone}.`;
  return 'Enter the 6-digit code from your authenticator app.';
}

const styles = StyleSheet.create({
  link: { alignItems: 'center', marginTop: 16 },
  method: { marginBottom: 12 },
});
