import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AuthClient } from '#/authClient';
import {
  AuthNav,
  AuthScreen,
  CodeField,
  ErrorText,
  Field,
  Foot,
  Heading,
  LinkButton,
  PasswordField,
  PrimaryButton,
  Spacer,
  Sub,
} from '#/components/form';
import { useAction } from '#/lib/useAction';
import { usePlace } from '#/lib/usePlace';
import type { AuthPageProps } from './AuthNavigator';
import { CODE_LENGTH, digitsOf, useAutoSubmit } from './codeField';

const MIN_IDENTIFIER = 3;
const MIN_PASSWORD = 8;

export function ForgotScreen({ go, serverUrl }: Pick<AuthPageProps, 'go' | 'serverUrl'>) {
  const client = new AuthClient(serverUrl);
  const { busy, error, setError, run, runBeside } = useAction();
  const [step, setStep] = useState<'ask' | 'code' | 'reset'>('ask');
  const [identifier, setIdentifier] = useState('');
  const [message, setMessage] = useState('');
  const [code, setCode] = useState('');
  const [ticket, setTicket] = useState('');
  const [password, setPassword] = useState('');
  const [isPasswordShown, showPassword] = useState(false);
  const account = identifier.trim();
  const startHere = usePlace(`${step} ${account}`);

  async function sendCode() {
    const isStillHere = startHere();
    await client.forgotStart(account);
    if (!isStillHere()) return;
    setMessage(`If that account exists, a code is on its way to ${account}.`);
    setStep('code');
  }

  async function checkCode() {
    const isStillHere = startHere();
    try {
      const reply = await client.forgotVerify(account, code.trim());
      if (!isStillHere()) return;
      setTicket(reply.ticket);
      setStep('reset');
    } catch (failure) {
      if (isStillHere()) throw failure;
    }
  }
  useAutoSubmit(code, step, step === 'code', () => void runBeside(checkCode));

  async function savePassword(isHere: () => boolean) {
    await client.forgotComplete(ticket, password);
    if (isHere()) go('login');
  }

  function back() {
    setError('');
    if (step === 'ask') go('login');
    else setStep('ask');
  }

  const canSend = account.length >= MIN_IDENTIFIER;
  const isComplete = code.length === CODE_LENGTH;
  const canSave = password.length >= MIN_PASSWORD;
  return (
    <AuthScreen>
      <AuthNav onBack={back} />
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
            onSubmitEditing={() => canSend && void run(sendCode)}
          />
          <ErrorText>{error}</ErrorText>
          <PrimaryButton
            title="Send code"
            onPress={() => void run(sendCode)}
            loading={busy}
            disabled={!canSend}
          />
        </>
      )}
      {step === 'code' && (
        <>
          <Heading>Enter the code</Heading>
          <Sub>{message}</Sub>
          <CodeField
            value={code}
            onChangeText={(text) => setCode(digitsOf(text).slice(0, CODE_LENGTH))}
            // Not while a check runs: the server takes each code only once.
            onSubmitEditing={() => isComplete && !busy && void run(checkCode)}
          />
          <ErrorText>{error}</ErrorText>
          <View style={styles.resend}>
            <LinkButton title="Resend code" onPress={() => void runBeside(sendCode)} />
          </View>
          <PrimaryButton
            title="Next"
            onPress={() => void run(checkCode)}
            loading={busy}
            disabled={!isComplete}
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
            shown={isPasswordShown}
            onShow={showPassword}
            onSubmitEditing={() => canSave && void run(savePassword)}
            autoComplete="new-password"
            textContentType="newPassword"
          />
          <ErrorText>{error}</ErrorText>
          <PrimaryButton
            title="Save new password"
            onPress={() => void run(savePassword)}
            loading={busy}
            disabled={!canSave}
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
