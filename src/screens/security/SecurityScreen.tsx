import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ErrorText, Heading, Note, Sub, AuthScreen } from '#/components/form';
import { Icon, type IconName } from '#/components/icons/Icon';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Session } from '#/sessionStore';
import { EmailSteps, PhoneSteps } from './FactorSteps';
import { useTwoFactor, type TwoFactor } from './useTwoFactor';

interface Props {
  visible: boolean;
  session: Session;
  onClose: () => void;
  onChanged: (session: Session) => void;
}

/** Adds or removes the extra step at sign-in. */
export function SecurityScreen({ visible, session, onClose, onChanged }: Props) {
  const factor = useTwoFactor(visible, session, onChanged);
  const { step, note, error, back } = factor;
  const isEmail = step.startsWith('email');
  // The page of the mail steps keeps its last one while it slides away.
  const [lastEmail, setLastEmail] = useState(step);
  if (isEmail && step !== lastEmail) setLastEmail(step);
  return (
    <>
      <Panel
        open={visible}
        title="Two-factor authentication"
        onBack={() => {
          if (!back()) onClose();
        }}
      >
        <AuthScreen inPage>
          {(step === 'list' || isEmail) && <Methods factor={factor} user={session.user} />}
          <PhoneSteps factor={factor} />
          <Note>{note}</Note>
        </AuthScreen>
      </Panel>
      <Panel open={visible && isEmail} title="Email verification" onBack={() => void back()}>
        <AuthScreen inPage>
          <EmailSteps factor={factor} step={isEmail ? step : lastEmail} />
        </AuthScreen>
      </Panel>
      {/* Outside the page: a failure after it has closed is told at once, not when it opens again. */}
      <ErrorText>{error}</ErrorText>
    </>
  );
}

function Methods({ factor, user }: { factor: TwoFactor; user: Session['user'] }) {
  const { email_2fa_enabled: email, sms_2fa_enabled: sms, totp_enabled: totp } = user;
  return (
    <>
      <Heading>Add an extra step at login</Heading>
      <Sub>{"Turn on either or both — you'll be asked for a one-time code when you log in."}</Sub>
      <MethodCard
        icon="mail"
        title="Email verification"
        subtitle={email ? 'On — tap to manage' : 'Get a one-time code by email each time you log in'}
        on={email}
        onPress={factor.openEmail}
      />
      <MethodCard
        icon="comment"
        title="OTP verification"
        subtitle={sms ? 'On — tap to manage' : 'Get a one-time code as a text message on your phone'}
        on={sms}
        onPress={factor.openSms}
      />
      {totp && (
        <MethodCard
          icon="key"
          title="Authenticator app (old)"
          subtitle="No longer offered — tap to turn it off"
          on
          onPress={factor.openTotp}
        />
      )}
    </>
  );
}

interface MethodProps {
  icon: IconName;
  title: string;
  subtitle: string;
  on: boolean;
  onPress: () => void;
}

function MethodCard({ icon, title, subtitle, on, onPress }: MethodProps) {
  const theme = useTheme();
  return (
    <Touchable
      pressedOpacity={0.7}
      onPress={onPress}
      style={[styles.method, { borderColor: on ? theme.friend : theme.hairline }]}
    >
      <View style={[styles.badge, { backgroundColor: theme.fill }]}>
        <Icon name={icon} size={20} color={theme.text} />
      </View>
      <View style={styles.texts}>
        <Text style={[styles.title, { color: theme.text }]}>{title}</Text>
        <Text style={[styles.subtitle, { color: on ? theme.friend : theme.text2 }]}>{subtitle}</Text>
      </View>
      <Icon name="chevron-right" size={18} color={theme.text3} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  method: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderWidth: 1,
    borderRadius: 18,
    padding: 14,
    marginBottom: 12,
  },
  badge: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1 },
  title: { fontSize: 15, fontWeight: '700' },
  subtitle: { fontSize: 12.5, lineHeight: 17, marginTop: 2 },
});
