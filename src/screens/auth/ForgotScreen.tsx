import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AuthClient } from '#/authClient';
import type { AuthPageProps } from './AuthNavigator';
import { CODE_LENGTH, CodeField, digitsOf, useAutoSubmit } from './codeField';
import {
  AuthNav,
  AuthScreen,
  ErrorText,
  Field,
  Foot,
  Heading,
  LinkButton,
  PasswordField,
  PrimaryButton,
  Spacer,
  Sub,
} from './kit';
import { useAction } from './useAction';

const MIN_IDENTIFIER = 3;
const MIN_PASSWORD = 8;

export function ForgotScreen({ go, serverUrl }: Pick<AuthPageProps, 'go' | 'serverUrl'>) {
  const client = new AuthClient(serverUrl);
  const { busy, error, setError, run, runBeside, isHere } = useAction();
  const [step, setStep] = useState<'ask' | 'code' | 'reset'>('ask');
  const [identifier, setIdentifier] = useState('');
  const [message, setMessage] = useState('');
  const [code, setCode] = useState('');
  const [ticket, setTicket] = useState('');
  const [password, setPassword] = useState('');
  const account = identifier.trim();

  async function sendCode() {
    await client.forgotStart(account);
    setMessage(`If that account exists, a code is on its way to ${account}.`);
    setStep('code');
  }

  async function checkCode() {
    setTicket((await client.forgotVerify(account, code.trim())).ticket);
    setStep('reset');
  }
  useAutoSubmit(code, step, step === 'code', () => void runBeside(checkCode));

  async function savePassword() {
    await client.forgotComplete(ticket, password);
    if (isHere()) go('login');
  }

  return (
    <AuthScreen scroll={false}>
      <AuthNav onBack={() => (step === 'ask' ? go('login') : setStep('ask'))} />
      {step === 'ask' && (
        <>
          <Heading>Trouble logging in?</Heading>
          <Sub>{"Enter your phone number or email and we'll send a code to get back into your account."}</Sub>
          <Field
            placeholder="Phone number or email"
            value={identifier}
            onChangeText={(text) => {
              setError('');
              setIdentifier(text);
            }}
            autoCapitalize="none"
            autoCorrect={false}
          />
          <ErrorText>{error}</ErrorText>
          <PrimaryButton
            title="Send code"
            onPress={() => void run(sendCode)}
            loading={busy}
            disabled={account.length < MIN_IDENTIFIER}
          />
        </>
      )}
      {step === 'code' && (
        <>
          <Heading>Enter the code</Heading>
          <Sub>{message}</Sub>
          <CodeField value={code} onChangeText={(text) => setCode(digitsOf(text).slice(0, CODE_LENGTH))} />
          <ErrorText>{error}</ErrorText>
          <View style={styles.resend}>
            <LinkButton title="Resend code" onPress={() => void runBeside(sendCode)} />
          </View>
          <PrimaryButton
            title="Next"
            onPress={() => void run(checkCode)}
            loading={busy}
            disabled={code.length !== CODE_LENGTH}
          />
        </>
      )}
      {step === 'reset' && (
        <>
          <Heading>Choose a new password</Heading>
          <Sub>At least 8 characters.</Sub>
          <PasswordField
            placeholder="New password"
            value={password}
            onChangeText={setPassword}
            autoComplete="new-password"
            textContentType="newPassword"
          />
          <ErrorText>{error}</ErrorText>
          <PrimaryButton
            title="Save new password"
            onPress={() => void run(savePassword)}
            loading={busy}
            disabled={password.length < MIN_PASSWORD}
          />
        </>
      )}
      <Spacer />
      <Foot>
        <LinkButton title="Back to log in" onPress={() => go('login')} />
      </Foot>
    </AuthScreen>
  );
}

const styles = StyleSheet.create({ resend: { alignItems: 'center', marginTop: 2 } });
