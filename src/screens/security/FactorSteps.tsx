import { ActivityIndicator } from 'react-native';
import { CodeField, Field, GhostButton, Heading, PrimaryButton, Sub } from '#/components/form';
import { useTheme } from '#/components/theme';
import { CODE_LENGTH, digitsOf } from '#/screens/auth/codeField';
import { fitNumber } from '#/screens/auth/register/phoneNumber';
import type { FactorStep, TwoFactor } from './useTwoFactor';

/** Indian numbers have ten digits without the country's. */
const PHONE_DIGITS = 10;

interface StepProps {
  factor: TwoFactor;
}

/** The steps of text messages, and of the authenticator that can only be switched off. */
export function PhoneSteps({ factor }: StepProps) {
  const { step, fields, fill, busy } = factor;
  const sentTo = `We sent a 6-digit code to ${fields.sentTo}.`;
  if (step === 'sms-phone') {
    const isWhole = digitsOf(fields.phone).length >= PHONE_DIGITS;
    return (
      <>
        <Heading>Your mobile number</Heading>
        <Sub>
          {
            "We'll text a 6-digit code to this number now, and each time you log in. Indian mobile numbers only."
          }
        </Sub>
        <Field
          placeholder="10-digit mobile number"
          keyboardType="phone-pad"
          autoComplete="tel"
          value={fields.phone}
          onChangeText={(text) => fill({ phone: fitNumber(text) })}
          onSubmitEditing={() => isWhole && void factor.sendToPhone()}
        />
        <PrimaryButton
          title="Send code"
          loading={busy}
          disabled={!isWhole}
          onPress={() => void factor.sendToPhone()}
        />
      </>
    );
  }
  if (step === 'sms-setup') {
    return (
      <CodeStep
        factor={factor}
        title="Enter the code we texted you"
        text={sentTo}
        action="Turn on"
        run={factor.phoneOn}
      />
    );
  }
  if (step === 'sms-manage' && !fields.codeSent) {
    return (
      <>
        <Heading>OTP verification is on</Heading>
        <Sub>{"We'll text you a code to turn this off."}</Sub>
        <PrimaryButton title="Send code" loading={busy} onPress={() => void factor.requestPhoneOff()} />
      </>
    );
  }
  if (step === 'sms-manage') {
    return (
      <CodeStep
        factor={factor}
        title="Enter the code we texted you"
        text={sentTo}
        action="Turn off"
        run={factor.phoneOff}
      />
    );
  }
  if (step === 'totp-manage') {
    return (
      <CodeStep
        factor={factor}
        title="Authenticator app is on"
        text="Enter a current code from your app to turn this off."
        action="Turn off"
        run={factor.totpOff}
      />
    );
  }
  return null;
}

/** `step`: the one to draw, also while its page slides away. */
export function EmailSteps({ factor, step }: StepProps & { step: FactorStep }) {
  const theme = useTheme();
  const { fields, fill, busy } = factor;
  if (step === 'email-setup') {
    return (
      <>
        <CodeStep
          factor={factor}
          title="Enter the code we emailed you"
          text={`We sent a 6-digit code to ${fields.sentTo}.`}
          action="Turn on"
          run={factor.emailOn}
        />
        <Again busy={busy} onPress={factor.sendToEmail} />
      </>
    );
  }
  if (step === 'email-manage') {
    if (!fields.codeSent) return <ActivityIndicator accessibilityLabel="Loading" color={theme.primary} />;
    return (
      <>
        <CodeStep
          factor={factor}
          title="Turn off email verification"
          text={`We sent a 6-digit code to ${fields.sentTo}. Enter it to turn this off.`}
          action="Turn off"
          run={factor.emailOff}
        />
        <Again busy={busy} onPress={factor.requestEmailOff} />
      </>
    );
  }
  const isAddress = fields.email.includes('@');
  return (
    <>
      <Heading>Add your 2FA email</Heading>
      <Sub>{"We'll email a 6-digit code to this address now to confirm it, and each time you log in."}</Sub>
      <Field
        placeholder="you@example.com"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        value={fields.email}
        onChangeText={(email) => fill({ email })}
        onSubmitEditing={() => isAddress && void factor.sendToEmail()}
      />
      <PrimaryButton
        title="Send code"
        loading={busy}
        disabled={!isAddress}
        onPress={() => void factor.sendToEmail()}
      />
    </>
  );
}

interface CodeStepProps extends StepProps {
  title: string;
  text: string;
  action: string;
  run: () => Promise<void>;
}

function CodeStep({ factor, title, text, action, run }: CodeStepProps) {
  const { fields, fill, busy } = factor;
  const isWhole = fields.code.length === CODE_LENGTH;
  return (
    <>
      <Heading>{title}</Heading>
      <Sub>{text}</Sub>
      <CodeField
        placeholder="123456"
        maxLength={CODE_LENGTH}
        value={fields.code}
        onChangeText={(code) => fill({ code })}
        onSubmitEditing={() => isWhole && void run()}
      />
      <PrimaryButton title={action} loading={busy} disabled={!isWhole} onPress={() => void run()} />
    </>
  );
}

function Again({ busy, onPress }: { busy: boolean; onPress: () => Promise<void> }) {
  return (
    <GhostButton
      title="Send a new code"
      disabled={busy}
      onPress={() => void onPress()}
      style={{ marginTop: 12 }}
    />
  );
}
