import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, TextInput } from 'react-native';
import { AuthClient } from '#/authClient';
import { SERVER_URL } from '#/config';
import type { Session } from '#/sessionStore';

interface Props {
  onSession: (session: Session) => void;
}

type Step = 'login' | 'email' | 'code' | 'details';

const ACTION: Record<Step, string> = {
  login: 'Log in',
  email: 'Send code',
  code: 'Check code',
  details: 'Create account',
};

export function AuthNavigator({ onSession }: Props) {
  const [step, setStep] = useState<Step>('login');
  const [fields, setFields] = useState<Record<string, string>>({});
  const [ticket, setTicket] = useState('');
  const [error, setError] = useState('');
  const [busy, setBusy] = useState(false);

  async function go() {
    const client = new AuthClient(SERVER_URL);
    const of = (name: string) => (fields[name] ?? '').trim();
    if (step === 'login') {
      const reply = await client.login(of('Username or e-mail'), fields.Password ?? '');
      if ('twofa_required' in reply) throw new Error('This account asks for a second code.');
      return onSession(reply);
    }
    if (step === 'email') {
      await client.registerStart(of('E-mail'));
      return setStep('code');
    }
    if (step === 'code') {
      setTicket((await client.registerVerify(of('E-mail'), of('Code'))).ticket);
      return setStep('details');
    }
    const [year = 0, month = 0, day = 0] = of('Birthday (YYYY-MM-DD)').split('-').map(Number);
    onSession(
      await client.registerComplete({
        ticket,
        name: of('Name'),
        username: of('Username'),
        password: fields.Password ?? '',
        birth_year: year,
        birth_month: month,
        birth_day: day,
      }),
    );
  }

  async function submit() {
    if (busy) return;
    setBusy(true);
    setError('');
    try {
      await go();
    } catch (failure) {
      setError(failure instanceof Error ? failure.message : String(failure));
    } finally {
      setBusy(false);
    }
  }

  const asked: Record<Step, string[]> = {
    login: ['Username or e-mail', 'Password'],
    email: ['E-mail'],
    code: ['Code'],
    details: ['Name', 'Username', 'Password', 'Birthday (YYYY-MM-DD)'],
  };

  return (
    <ScrollView contentContainerStyle={styles.page} keyboardShouldPersistTaps="handled">
      <Text style={styles.title}>Kivo</Text>
      {asked[step].map((name) => (
        <TextInput
          key={step + name}
          accessibilityLabel={name}
          placeholder={name}
          placeholderTextColor="#8a8a92"
          autoCapitalize="none"
          secureTextEntry={name === 'Password'}
          value={fields[name] ?? ''}
          onChangeText={(text) => setFields((before) => ({ ...before, [name]: text }))}
          onSubmitEditing={submit}
          style={styles.field}
        />
      ))}
      {error !== '' && (
        <Text accessibilityRole="alert" style={styles.error}>
          {error}
        </Text>
      )}
      <Pressable accessibilityRole="button" onPress={submit} style={styles.button}>
        <Text style={styles.buttonText}>{ACTION[step]}</Text>
      </Pressable>
      <Pressable accessibilityRole="button" onPress={() => setStep(step === 'login' ? 'email' : 'login')}>
        <Text style={styles.link}>{step === 'login' ? 'Create an account' : 'I have an account'}</Text>
      </Pressable>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, justifyContent: 'center', padding: 24, gap: 12 },
  title: { color: '#ffffff', fontSize: 40, fontWeight: '800', marginBottom: 16 },
  field: {
    height: 52,
    borderRadius: 14,
    paddingHorizontal: 16,
    fontSize: 16,
    color: '#ffffff',
    backgroundColor: '#1c1c22',
  },
  error: { color: '#ff7a7a', fontSize: 14 },
  button: {
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ffffff',
  },
  buttonText: { color: '#000000', fontSize: 16, fontWeight: '700' },
  link: { color: '#c8c8d0', fontSize: 15, textAlign: 'center', padding: 12 },
});
