import { StyleSheet, View } from 'react-native';
import {
  CodeField,
  ErrorText,
  Field,
  Heading,
  LinkButton,
  Note,
  PasswordField,
  PrimaryButton,
  Spacer,
  Sub,
} from '#/components/form';
import { Icon } from '#/components/icons/Icon';
import { written } from '#/shared/written';
import { CODE_LENGTH, digitsOf } from '../codeField';
import { StrengthMeter } from '../StrengthMeter';
import { ageOf, isFilledIn } from './age';
import { fitNumber } from './phoneNumber';
import type { Register } from './useRegister';
import type { useUsernameCheck } from './useUsernameCheck';

/** The server's limit, checked here too: the server sees the name only at the last step, six steps later. */
const NAME_MOST = 40;
const KEEPS_ACCESS = 'is what lets you get back into your account if you ever forget your password.';

export function nameStep({ form, set, next }: Register) {
  const isReady = written(form.name).length >= 2;
  return (
    <>
      <Heading>{"What's your name?"}</Heading>
      <Sub>{"This is how you'll show up on Kivo. You can change it later."}</Sub>
      <Field
        placeholder="Full name"
        value={form.name}
        onChangeText={(name) => set({ name })}
        autoComplete="name"
        maxLength={NAME_MOST}
        textContentType="name"
        onSubmitEditing={() => isReady && next()}
      />
      <Spacer />
      <PrimaryButton title="Next" onPress={next} disabled={!isReady} />
    </>
  );
}

export function usernameStep({ form, set, next }: Register, check: ReturnType<typeof useUsernameCheck>) {
  return (
    <>
      <Heading>Create a username</Heading>
      <Sub>Lowercase letters, numbers, dots and underscores. This is your @handle.</Sub>
      <Field
        placeholder="username"
        value={form.username}
        onChangeText={(text) => set({ username: text.toLowerCase().replace(/[^a-z0-9._]/g, '') })}
        autoCapitalize="none"
        autoCorrect={false}
        onSubmitEditing={() => check.isFree && next()}
        {...check.hint}
      />
      <Spacer />
      <PrimaryButton title="Next" onPress={next} disabled={!check.isFree} />
    </>
  );
}

const BIRTHDAY_FIELDS = [
  { name: 'day', placeholder: 'DD', label: 'Day', length: 2, share: 1 },
  { name: 'month', placeholder: 'MM', label: 'Month', length: 2, share: 1 },
  { name: 'year', placeholder: 'YYYY', label: 'Year', length: 4, share: 1.4 },
] as const;

export function birthdayStep({ form, edit, error, checkBirthday }: Register) {
  const isReady = isFilledIn(form);
  const age = isReady ? ageOf(form) : null;
  return (
    <>
      <Heading>{"What's your date of birth?"}</Heading>
      <Sub>{"You need to be at least 13 to use Kivo. We don't show this on your profile."}</Sub>
      <View style={styles.birthday}>
        {BIRTHDAY_FIELDS.map(({ name, placeholder, label, length, share }) => (
          <View key={name} style={{ flex: share }}>
            <Field
              placeholder={placeholder}
              accessibilityLabel={label}
              value={form[name]}
              onChangeText={(text) => edit({ [name]: digitsOf(text).slice(0, length) })}
              keyboardType="number-pad"
              // The web's names, which phones understand too; only the types don't.
              autoComplete={`bday-${name}` as string as `birthdate-${typeof name}`}
              onSubmitEditing={() => isReady && checkBirthday()}
              style={styles.centred}
            />
          </View>
        ))}
      </View>
      {!error && age !== null && age >= 13 && age <= 120 && <Note>{`${age} years old.`}</Note>}
      <ErrorText>{error}</ErrorText>
      <Spacer />
      <PrimaryButton title="Next" onPress={checkBirthday} disabled={!isReady} />
    </>
  );
}

export function contactStep({ form, edit, error, busy, phoneMode, switchContact, sendCode }: Register) {
  const isReady = phoneMode ? digitsOf(form.contact).length >= 10 : form.contact.trim().length >= 3;
  const submit = () => isReady && void sendCode(false);
  return (
    <>
      <Heading>{phoneMode ? "What's your phone number?" : "What's your email?"}</Heading>
      <Sub>
        {phoneMode
          ? `We'll text you a 6-digit code to confirm it's really you. Your number ${KEEPS_ACCESS}`
          : `We'll email you a 6-digit code to confirm it's really you. Your email ${KEEPS_ACCESS}`}
      </Sub>
      {phoneMode ? (
        <Field
          placeholder="10-digit mobile number"
          value={form.contact}
          onChangeText={(text) => edit({ contact: fitNumber(text) })}
          keyboardType="phone-pad"
          autoComplete="tel"
          textContentType="telephoneNumber"
          onSubmitEditing={submit}
        />
      ) : (
        <Field
          placeholder="Email address"
          value={form.contact}
          onChangeText={(contact) => edit({ contact })}
          keyboardType="email-address"
          autoComplete="email"
          textContentType="emailAddress"
          autoCapitalize="none"
          autoCorrect={false}
          onSubmitEditing={submit}
        />
      )}
      <ErrorText>{error}</ErrorText>
      <Spacer />
      <PrimaryButton
        title="Send code"
        onPress={() => void sendCode(false)}
        loading={busy}
        disabled={!isReady}
      />
      <View style={styles.otherContact}>
        <LinkButton
          title={phoneMode ? 'Use email instead' : 'Use phone number instead'}
          onPress={switchContact}
        />
      </View>
    </>
  );
}

export function codeStep({ form, edit, error, busy, codeMessage, sendCode, verify }: Register) {
  const isReady = form.code.length === CODE_LENGTH;
  return (
    <>
      <Heading>Enter the code</Heading>
      <Sub>{codeMessage}</Sub>
      <CodeField
        value={form.code}
        onChangeText={(text) => edit({ code: digitsOf(text).slice(0, CODE_LENGTH) })}
        onSubmitEditing={() => isReady && void verify()}
      />
      <ErrorText>{error}</ErrorText>
      <View style={styles.resend}>
        <LinkButton title={busy ? 'Sending…' : 'Resend code'} onPress={() => !busy && void sendCode(true)} />
      </View>
      <Spacer />
      <PrimaryButton title="Verify" onPress={() => void verify()} loading={busy} disabled={!isReady} />
    </>
  );
}

export function inviteStep({ form, set, next }: Register) {
  const isReady = form.invite.length >= 4;
  return (
    <>
      <Heading>Got a referral code?</Heading>
      <Sub>{"If a friend invited you, enter their code so they get credit. It's totally optional."}</Sub>
      <Field
        placeholder="Referral code"
        value={form.invite}
        onChangeText={(text) =>
          set({
            invite: text
              .toUpperCase()
              .replace(/[^A-Z0-9]/g, '')
              .slice(0, 12),
          })
        }
        autoCapitalize="characters"
        autoCorrect={false}
        onSubmitEditing={() => isReady && next()}
      />
      <Spacer />
      <PrimaryButton title="Continue" onPress={next} disabled={!isReady} />
      <View style={styles.noInvite}>
        <LinkButton
          title="I don't have a referral code"
          onPress={() => {
            set({ invite: '' });
            next();
          }}
        />
      </View>
    </>
  );
}

export function passwordStep(flow: Register) {
  const { form, set, error, busy, createAccount } = flow;
  const isReady = form.password.length >= 8;
  return (
    <>
      <Heading>Create a password</Heading>
      <Sub>{"At least 8 characters. Use something others can't guess."}</Sub>
      <PasswordField
        placeholder="Password"
        value={form.password}
        onChangeText={(password) => set({ password })}
        autoComplete="new-password"
        textContentType="newPassword"
        shown={flow.isPasswordShown}
        onShow={flow.showPassword}
        onSubmitEditing={() => isReady && void createAccount()}
      />
      <StrengthMeter password={form.password} />
      <ErrorText>{error}</ErrorText>
      <Spacer />
      <PrimaryButton
        title="Create account"
        onPress={() => void createAccount()}
        loading={busy}
        disabled={!isReady}
      />
    </>
  );
}

export function doneStep({ form, enter, error, busy }: Register) {
  return (
    <>
      <View style={styles.done}>
        <View style={styles.tick}>
          <Icon name="check" size={34} color="#ffffff" strokeWidth={2.6} />
        </View>
        <Heading style={styles.welcome}>{`Welcome, @${form.username.toLowerCase()}`}</Heading>
        <Sub style={styles.doneSub}>
          Your account is ready. Record your first voice note whenever you want.
        </Sub>
      </View>
      <ErrorText>{error}</ErrorText>
      <Spacer />
      <PrimaryButton title="Enter Kivo" onPress={() => void enter()} loading={busy} />
    </>
  );
}

const styles = StyleSheet.create({
  birthday: { flexDirection: 'row', gap: 10 },
  centred: { textAlign: 'center' },
  otherContact: { alignItems: 'center', marginTop: 14 },
  resend: { alignItems: 'center', marginTop: 2 },
  done: { alignItems: 'center', gap: 8, marginTop: 96 },
  tick: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ff7a5c',
  },
  /** As wide as the page, or a long name would rather leave it than break. */
  welcome: { alignSelf: 'stretch', textAlign: 'center' },
  doneSub: { textAlign: 'center', marginBottom: 0 },
  noInvite: { alignItems: 'center', marginTop: 14, marginBottom: 6 },
});
