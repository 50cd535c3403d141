import { useEffect, useEffectEvent, useState } from 'react';
import { Animated, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { errorText } from '#/lib/errorText';
import { keepFresh } from '#/lib/profiles/keepFresh';
import { createRingBox } from '#/lib/profiles/ringBox';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { copyText } from '#/platform/clipboard';
import { NATIVE } from '#/platform/motion';
import { share } from '#/platform/share';
import type { Session } from '#/sessionStore';
import { inviteMessage, RING_BY_ID } from '#/shared/rings';
import { Pill } from './rings/Pill';
import { Progress } from './rings/Progress';
import { RingList } from './rings/RingList';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
  /** null: taken off. */
  onRingChanged: (ring: string | null) => void;
}

/** The rings that somebody has earned by inviting friends, and the one they wear. */
export function RingsScreen({ open, onClose, session, onRingChanged }: Props) {
  return (
    <Panel open={open} title="Profile kivos" onBack={onClose}>
      <Rings key={session.token} session={session} onRingChanged={onRingChanged} />
    </Panel>
  );
}

function Rings({ session, onRingChanged }: Pick<Props, 'session' | 'onRingChanged'>) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { token, user } = session;
  const [box] = useState(() => createRingBox(token, user.user_id, onRingChanged));
  const { rings: state, profile, error, busy, celebrated } = useStore(box);
  const load = useEffectEvent(() => void box.load());
  // A friend may get going, and a ring be earned, while the page is open.
  useEffect(() => {
    load();
    return keepFresh(() => load());
  }, []);

  async function equip(ring: string | null) {
    try {
      if (!(await box.equip(ring))) return;
      showToast(ring ? `Now wearing ${RING_BY_ID.get(ring)?.name ?? 'your kivo'}` : 'Kivo taken off');
    } catch (failure) {
      showToast(errorText(failure, 'Could not change your kivo'));
    }
  }

  if (!state) {
    if (!error) return <Empty loading />;
    return (
      <View style={styles.failed}>
        <Text style={[styles.text, { color: theme.notify }]}>{error}</Text>
        <Touchable reach={8} onPress={() => void box.load()}>
          <Pill label="Try again" />
        </Touchable>
      </View>
    );
  }
  const face = {
    name: profile?.name || user.name,
    avatarKind: profile?.avatar_kind,
    avatarRef: profile?.avatar_ref,
  };
  const worn = RING_BY_ID.get(state.equipped ?? '');
  return (
    <ScrollView contentContainerStyle={[styles.page, { paddingBottom: bottom + 30 }]}>
      <View style={styles.worn}>
        <Avatar {...face} size={104} ring={state.equipped} />
        <Text style={[styles.name, { color: theme.text }]}>{worn?.name ?? 'No kivo yet'}</Text>
        <Text style={[styles.text, { color: theme.text2 }]}>
          {worn?.blurb ?? 'Invite friends to earn animated kivos for your profile picture.'}
        </Text>
        {worn && (
          <Touchable
            reach={6}
            disabled={busy !== null}
            onPress={() => void equip(null)}
            style={busy !== null && styles.busy}
          >
            <Pill label="Take kivo off" />
          </Touchable>
        )}
      </View>
      {celebrated && <Celebration key={celebrated.id} name={celebrated.name} />}
      <Progress state={state} />
      <Invite code={state.code} />
      <Text accessibilityRole="header" style={[styles.heading, { color: theme.text }]}>
        All kivos
      </Text>
      <RingList state={state} face={face} onEquip={(ring) => void equip(ring)} />
    </ScrollView>
  );
}

function Celebration({ name }: { name: string }) {
  const theme = useTheme();
  const there = useAnimatedValue(0);
  useEffect(() => {
    Animated.spring(there, { toValue: 1, friction: 6, tension: 120, useNativeDriver: NATIVE }).start();
  }, [there]);
  const translateY = there.interpolate({ inputRange: [0, 1], outputRange: [14, 0] });
  return (
    <Animated.View
      style={[
        styles.card,
        styles.news,
        { backgroundColor: theme.card, opacity: there, transform: [{ translateY }] },
      ]}
    >
      <Icon name="spark" size={24} color={theme.primary} />
      <View style={styles.grows}>
        <Text style={[styles.newsTitle, { color: theme.text }]}>New kivo unlocked!</Text>
        <Text style={[styles.newsText, { color: theme.text2 }]}>
          {name} is yours — tap it below to wear it.
        </Text>
      </View>
    </Animated.View>
  );
}

function Invite({ code }: { code: string }) {
  const theme = useTheme();
  function copy() {
    copyText(code || '').then(
      () => showToast('Invite code copied'),
      () => showToast('Could not copy the code'),
    );
  }
  const pass = () => void share({ message: inviteMessage(code || '') }).catch(() => undefined);
  return (
    <View style={[styles.card, { backgroundColor: theme.card }]}>
      <Text style={[styles.newsText, { color: theme.text2 }]}>Your invite code</Text>
      <Text selectable style={[styles.code, { color: theme.text }]}>
        {code}
      </Text>
      <View style={styles.buttons}>
        <Button icon="copy" title="Copy code" onPress={copy} />
        <Button icon="send" title="Invite friends" primary onPress={pass} />
      </View>
      <Text style={[styles.newsText, { color: theme.text2 }]}>
        Friends type this code when they sign up. An invite counts once they have posted or followed someone.
      </Text>
    </View>
  );
}

interface ButtonProps {
  icon: IconName;
  title: string;
  primary?: boolean;
  onPress: () => void;
}

function Button({ icon, title, primary, onPress }: ButtonProps) {
  const theme = useTheme();
  const color = primary ? '#ffffff' : theme.text;
  return (
    <Touchable
      onPress={onPress}
      style={[styles.button, { backgroundColor: primary ? theme.primary : theme.fill }]}
    >
      <Icon name={icon} size={16} color={color} strokeWidth={2} />
      <Text style={[styles.buttonText, { color }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, paddingHorizontal: 16 },
  failed: { alignItems: 'center', gap: 14, paddingTop: 72, paddingHorizontal: 40 },
  worn: { alignItems: 'center', gap: 8, paddingTop: 34, paddingBottom: 8 },
  name: { fontSize: 19, fontWeight: '700', marginTop: 22 },
  text: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
  busy: { opacity: 0.6 },
  card: { borderRadius: 18, padding: 16, gap: 10 },
  news: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  grows: { flex: 1 },
  newsTitle: { fontSize: 15, fontWeight: '700' },
  newsText: { fontSize: 13.5, lineHeight: 19 },
  code: { fontSize: 30, fontWeight: '700', letterSpacing: 5, fontVariant: ['tabular-nums'] },
  buttons: { flexDirection: 'row', gap: 10 },
  button: {
    flex: 1,
    height: 44,
    borderRadius: 12,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 7,
  },
  buttonText: { fontSize: 14, fontWeight: '700' },
  heading: { fontSize: 16, fontWeight: '700', marginTop: 8 },
});
