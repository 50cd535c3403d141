import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Confirm } from '#/components/overlay/Confirm';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { SignedInDevice } from '#/contract/auth';
import { errorText } from '#/lib/errorText';
import { loadSurely } from '#/lib/serverBack';
import { showToast } from '#/lib/toastBus';
import { authClient } from '#/session/expiry';
import type { Session } from '#/sessionStore';
import { signedInText } from './signedInText';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
}

/** The devices that the account is signed in on. Any but this one can be signed out. */
export function SessionsScreen({ open, onClose, session: { token } }: Props) {
  const theme = useTheme();
  const [list, setList] = useState<SignedInDevice[] | null>(null);
  const [message, setMessage] = useState('');
  const [asked, setAsked] = useState<string | null>(null);
  const [ending, setEnding] = useState<string | null>(null);

  useEffect(() => {
    if (!open || !token) return undefined;
    const stop = loadSurely(
      () => authClient().sessions(token),
      ({ sessions }) => setList(sessions ?? []),
      (failure) => {
        setMessage(errorText(failure, 'Could not load this.'));
        setList([]);
      },
    );
    return () => {
      stop();
      setList(null);
      setMessage('');
    };
  }, [open, token]);

  async function end(id: string) {
    setAsked(null);
    setEnding(id);
    try {
      await authClient().revokeSession(token, id);
      setList((held) => held?.filter((row) => row.id !== id) ?? null);
    } catch (failure) {
      showToast(errorText(failure, 'Could not log that one out.'));
    } finally {
      setEnding(null);
    }
  }

  return (
    <Panel open={open} title="Where you're logged in" onBack={onClose}>
      <ScrollView contentContainerStyle={styles.page}>
        <Text style={[styles.intro, { color: theme.text2 }]}>
          {
            "Devices and browsers currently signed in to your account. Log any of these out if you don't recognise it."
          }
        </Text>
        {list?.length ? (
          list.map((device) => (
            <Device
              key={device.id}
              device={device}
              ending={ending === device.id}
              onLogOut={() => setAsked(device.id)}
            />
          ))
        ) : (
          <Empty loading={!list}>{message || 'Nothing to show.'}</Empty>
        )}
      </ScrollView>
      <Confirm
        open={asked !== null}
        title="Log out that session?"
        message="Whoever is using it will be signed out right away."
        confirmLabel="Log out"
        destructive
        onConfirm={() => asked !== null && void end(asked)}
        onCancel={() => setAsked(null)}
      />
    </Panel>
  );
}

interface DeviceProps {
  device: SignedInDevice;
  ending: boolean;
  onLogOut: () => void;
}

function Device({ device, ending, onLogOut }: DeviceProps) {
  const theme = useTheme();
  return (
    <View style={styles.row}>
      <View style={[styles.badge, { backgroundColor: theme.fill }]}>
        <Icon name="monitor" size={20} color={theme.text} />
      </View>
      <View style={styles.texts}>
        <Text style={[styles.title, { color: theme.text }]}>
          {device.current ? 'This device' : 'Another session'}
        </Text>
        <Text style={[styles.time, { color: theme.text2 }]}>Signed in {signedInText(device.created_at)}</Text>
      </View>
      {!device.current && (
        <Touchable
          label={`Log out, signed in ${signedInText(device.created_at)}`}
          disabled={ending}
          reach={8}
          onPress={onLogOut}
          style={[styles.logOut, { borderColor: theme.hairline }, ending && styles.ending]}
        >
          <Text style={[styles.logOutText, { color: theme.notify }]}>Log out</Text>
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 16, paddingBottom: 40 },
  intro: { fontSize: 13.5, lineHeight: 20, marginBottom: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10 },
  badge: { width: 42, height: 42, borderRadius: 21, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1 },
  title: { fontSize: 15, fontWeight: '600' },
  time: { fontSize: 13, marginTop: 2 },
  logOut: { borderWidth: 1, borderRadius: 10, paddingHorizontal: 12, paddingVertical: 7 },
  ending: { opacity: 0.5 },
  logOutText: { fontSize: 13, fontWeight: '600' },
});
