import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  CodeField,
  ErrorText,
  Field,
  Heading,
  LinkButton,
  PrimaryButton,
  Rise,
  Sub,
} from '#/components/form';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { Panel } from '#/components/page/Panel';
import { useOpening } from '#/components/page/useOpening';
import { useTheme } from '#/components/theme';
import { useShown } from '#/components/useShown';
import type { DeletionMethod } from '#/contract/account';
import { me, shutdownE2EE } from '#/crypto/state';
import { errorText } from '#/lib/errorText';
import { NoAnswer } from '#/lib/insist';
import { showToast } from '#/lib/toastBus';
import { keepFromExpiry, reallyExpired } from '#/session/expiry';
import { social } from '#/social';
import { firstMethod, methodAfter } from './deletionMethods';

interface Props {
  open: boolean;
  token: string;
  onBack: () => void;
  /** Signs the phone out. */
  onDeleted: () => void;
}

const GONE = [
  'Your profile, username and email.',
  'Your voice posts, Moments, stories, notes, comments and likes.',
  'Your saved items, playlists, followers and who you follow.',
  'Your chats and the files you uploaded.',
];
const KEPT =
  'Reports about rule-breaking, and child-safety records. The law asks us to keep these. Apart from what was reported, they do not contain your posts.';
const SCROLL_WAIT_MS = 60;
const FAILED_MS = 4_000;
/** Longer than any log-out takes to let go of the session. */
const HANDOVER_MS = 15_000;

/** Deletes the account for good, after a proof of who asks. Each opening starts anew. */
export function DeleteAccountScreen({ onBack, ...rest }: Props) {
  const { open } = rest;
  const opening = useOpening(open);
  return (
    <Panel open={open} title="Delete account" onBack={onBack}>
      <Deletion key={`${rest.token} ${opening}`} {...rest} />
    </Panel>
  );
}

function Deletion({ open, token, onDeleted }: Omit<Props, 'onBack'>) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const page = useRef<ScrollView>(null);
  const { methods, method, codeSent, error, setError, sendCode, tryAnother } = useProof(token);
  const [password, setPassword] = useState('');
  const [code, setCode] = useState('');
  const [busy, setBusy] = useState(false);
  const isShown = useShown(open);
  const hasKeyboard = keyboard > 0;
  useEffect(() => {
    if (!hasKeyboard) return undefined;
    const timer = setTimeout(() => page.current?.scrollToEnd({ animated: true }), SCROLL_WAIT_MS);
    return () => clearTimeout(timer);
  }, [hasKeyboard]);

  async function deleteForGood() {
    if (busy) return;
    setBusy(true);
    setError('');
    // Every call of the account is refused from now on: that must not look like a session that ended.
    const letGo = keepFromExpiry(token);
    const keys = me();
    try {
      await social.deleteAccount(token, method === 'password' ? { password } : { method, code: code.trim() });
    } catch (failure) {
      // Perhaps only the reply was lost: the account as the server has it now says so.
      if (!(failure instanceof NoAnswer) || !(await reallyExpired(token))) {
        letGo();
        setBusy(false);
        if (!isShown.current) return showToast("Couldn't delete the account", FAILED_MS);
        return setError(errorText(failure, "Couldn't delete the account. Try again."));
      }
    }
    setTimeout(letGo, HANDOVER_MS);
    if (keys) await shutdownE2EE(token, keys).catch(() => undefined);
    onDeleted();
  }

  const isProven = method === 'password' ? password !== '' : code.trim().length >= 6;
  return (
    <ScrollView
      ref={page}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.page, { paddingBottom: insets.bottom + 40 + keyboard }]}
    >
      <Heading>Delete your account?</Heading>
      <Sub>This is permanent. It cannot be undone, and we cannot bring anything back afterwards.</Sub>
      <Rise>
        <View style={[styles.card, { backgroundColor: theme.card }]}>
          <Text style={[styles.title, { color: theme.text }]}>What will be deleted</Text>
          {GONE.map((text) => (
            <Li key={text}>{text}</Li>
          ))}
          <Text style={[styles.title, styles.second, { color: theme.text }]}>What we keep</Text>
          <Li>{KEPT}</Li>
        </View>
      </Rise>
      {methods && method === 'password' && (
        <>
          <Text style={[styles.ask, { color: theme.text2 }]}>Enter your password to confirm it is you.</Text>
          <Field
            placeholder="Your password"
            secureTextEntry
            autoCapitalize="none"
            value={password}
            onChangeText={setPassword}
          />
        </>
      )}
      {methods && method !== 'password' && (
        <>
          <Text style={[styles.ask, { color: theme.text2 }]}>{askFor(method, codeSent)}</Text>
          <CodeField maxLength={6} value={code} onChangeText={setCode} />
          <View style={styles.links}>
            {methods.length > 1 ? (
              <LinkButton
                title="Use another way"
                onPress={() => {
                  setCode('');
                  tryAnother();
                }}
              />
            ) : (
              <View />
            )}
            {method !== 'totp' && <LinkButton title="Send again" onPress={() => void sendCode(method)} />}
          </View>
        </>
      )}
      <ErrorText>{error}</ErrorText>
      <PrimaryButton
        title="Delete my account forever"
        loading={busy}
        disabled={!methods || !isProven}
        onPress={() => void deleteForGood()}
      />
    </ScrollView>
  );
}

/** What the server takes as a proof, and the code that is sent once a way is chosen that needs one. */
function useProof(token: string) {
  const [methods, setMethods] = useState<DeletionMethod[] | null>(null);
  const [method, setMethod] = useState<DeletionMethod>('password');
  const [codeSent, setCodeSent] = useState(false);
  const [error, setError] = useState('');

  async function sendCode(by: 'email' | 'sms') {
    setError('');
    try {
      await social.deleteSendCode(token, by);
      setCodeSent(true);
    } catch (failure) {
      setError(errorText(failure, "Couldn't send the code."));
    }
  }
  const choose = useEffectEvent((next: DeletionMethod) => pick(next));
  function pick(next: DeletionMethod) {
    setMethod(next);
    setCodeSent(false);
    if (next === 'email' || next === 'sms') void sendCode(next);
  }

  useEffect(() => {
    let wanted = true;
    void social
      .deleteOptions(token)
      .then(
        (reply) => reply.methods ?? [],
        () => [],
      )
      .then((offered) => {
        if (!wanted) return;
        setMethods(offered);
        choose(firstMethod(offered));
      });
    return () => {
      wanted = false;
    };
  }, [token]);

  return {
    methods,
    method,
    codeSent,
    error,
    setError,
    sendCode,
    tryAnother: () => pick(methodAfter(method, methods ?? [])),
  };
}

function askFor(method: Exclude<DeletionMethod, 'password'>, codeSent: boolean): string {
  if (method === 'totp') return 'Enter the 6-digit code from your authenticator app.';
  if (!codeSent) return 'Sending you a code…';
  return method === 'email'
    ? 'We emailed you a 6-digit code. Enter it here.'
    : 'We texted you a 6-digit code. Enter it here.';
}

function Li({ children }: { children: string }) {
  const theme = useTheme();
  return (
    <View style={styles.li}>
      <Text style={[styles.text, { color: theme.notify }]}>•</Text>
      <Text style={[styles.text, styles.liText, { color: theme.text2 }]}>{children}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 26, paddingTop: 12 },
  card: { borderRadius: 18, padding: 18, marginBottom: 22 },
  title: { fontSize: 15, fontWeight: '700', marginBottom: 4 },
  second: { marginTop: 16 },
  li: { flexDirection: 'row', gap: 8, marginTop: 6 },
  liText: { flex: 1 },
  text: { fontSize: 13.5, lineHeight: 19 },
  ask: { fontSize: 14, lineHeight: 20, marginBottom: 12 },
  links: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: 14, marginHorizontal: 4 },
});
