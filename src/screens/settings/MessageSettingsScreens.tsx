import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useEffectEvent, useState } from 'react';
import { Animated, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { MessageSettings } from '#/contract/account';
import { BRAND_LINE } from '#/lib/brand';
import { memo } from '#/lib/memo';
import { loadSurely } from '#/lib/serverBack';
import { NATIVE } from '#/platform/motion';
import { social } from '#/social';
import { Card, GroupHeader, GroupNote } from './kit/Row';
import { Toggle } from './kit/Toggle';
import { useSwitches } from './useSwitches';

interface Props {
  open: boolean;
  token: string;
  onBack: () => void;
}

type SubPage = 'requests' | 'activity' | 'receipts';

const BEFORE_ASKING: MessageSettings = {
  msg_requests: 'everyone',
  group_add: 'following',
  read_receipts: true,
  activity_status: true,
};

/** Who may write and add to groups, and what others see of the user's reading and presence. */
export const MessageSettingsScreens = memo(function MessageSettingsScreens({ open, token, onBack }: Props) {
  const [page, setPage] = useState<SubPage | null>(null);
  const { settings, change } = useMessageSettings(open, token, page !== null);
  const sub = (name: SubPage) => ({ open: page === name, onBack: () => setPage(null), zIndex: 46 });
  const choice = <F extends 'msg_requests' | 'group_add'>(
    field: F,
    value: MessageSettings[F],
    label: string,
  ) => <ChoiceRow label={label} on={settings[field] === value} onPress={() => change({ [field]: value })} />;
  return (
    <>
      <Panel open={open} title="Messages and activity" onBack={onBack}>
        <ScrollView contentContainerStyle={styles.page}>
          <GroupHeader>How people can reach you</GroupHeader>
          <Card inset={16}>
            <NavRow label="Message requests" onPress={() => setPage('requests')} />
          </Card>
          <GroupHeader>{"Who can see you're online"}</GroupHeader>
          <Card inset={16}>
            <NavRow label="Show activity status" onPress={() => setPage('activity')} />
            <NavRow label="Show read receipts" onPress={() => setPage('receipts')} />
          </Card>
        </ScrollView>
      </Panel>
      <Panel {...sub('requests')} title="Message requests">
        <ScrollView contentContainerStyle={styles.page}>
          <GroupHeader>Who can send you message requests</GroupHeader>
          <Card choice="Who can send you message requests" inset={16}>
            {choice('msg_requests', 'everyone', 'Everyone')}
            {choice('msg_requests', 'none', 'No one')}
          </Card>
          <GroupNote>
            People you follow or have chatted with before can always send you messages unless you block them.
          </GroupNote>
          <GroupHeader>Who can add you to group chats</GroupHeader>
          <Card choice="Who can add you to group chats" inset={16}>
            {choice('group_add', 'everyone', 'Everyone')}
            {choice('group_add', 'following', 'People you follow')}
          </Card>
          <GroupNote>{"People you've blocked cannot add you to group chats."}</GroupNote>
        </ScrollView>
      </Panel>
      <Panel {...sub('activity')} title="Activity status">
        <Switched
          title="Show activity status"
          texts={[
            "Allow people you follow and anyone you message to see when you're active or were last active on Kivo. When this is off, they won't see it — but you can still see when others are active.",
            'You can continue to use our services if activity status is off.',
          ]}
          value={settings.activity_status}
          onChange={(activity_status) => change({ activity_status })}
        />
      </Panel>
      <Panel {...sub('receipts')} title="Show read receipts">
        <Switched
          title="Read receipts"
          texts={["Others can see when you've read their messages."]}
          value={settings.read_receipts}
          onChange={(read_receipts) => change({ read_receipts })}
        />
      </Panel>
    </>
  );
});

function useMessageSettings(open: boolean, token: string, isSeen: boolean) {
  const { values, asking, change, round } = useSwitches(BEFORE_ASKING, open && isSeen);
  const ask = useEffectEvent(asking);
  useEffect(() => {
    if (!open || !token) return undefined;
    return loadSurely(
      async () => ({ take: ask(), reply: await social.messageSettings(token) }),
      ({ take, reply }) => take(reply),
    );
  }, [open, token, round]);
  return {
    settings: values,
    change: (changes: Partial<MessageSettings>) =>
      change(changes, () => social.messageSettings(token, changes)),
  };
}

function NavRow({ label, onPress }: { label: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Touchable
      pressedOpacity={1}
      onPress={onPress}
      style={({ pressed }) => [styles.nav, pressed && { backgroundColor: theme.fillPress }]}
    >
      <Text style={[styles.label, { color: theme.text }]}>{label}</Text>
      <Icon name="chevron-right" size={16} color={theme.text3} />
    </Touchable>
  );
}

function ChoiceRow({ label, on, onPress }: { label: string; on: boolean; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Touchable
      accessibilityRole="radio"
      aria-checked={on}
      pressedOpacity={1}
      onPress={onPress}
      style={({ pressed }) => [styles.choice, pressed && { backgroundColor: theme.fillPress }]}
    >
      <Text style={[styles.label, { color: theme.text }]}>{label}</Text>
      <Radio on={on} />
    </Touchable>
  );
}

function Radio({ on }: { on: boolean }) {
  const theme = useTheme();
  const shown = useAnimatedValue(on ? 1 : 0);
  useEffect(() => {
    const spring = Animated.spring(shown, {
      toValue: on ? 1 : 0,
      stiffness: 520,
      damping: 28,
      mass: 0.7,
      useNativeDriver: NATIVE,
    });
    spring.start();
    return () => spring.stop();
  }, [on, shown]);
  return (
    <View style={[styles.ring, { borderColor: on ? theme.primary : theme.text3 }]}>
      <Animated.View style={[styles.dot, { opacity: shown, transform: [{ scale: shown }] }]}>
        <LinearGradient
          colors={BRAND_LINE}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
    </View>
  );
}

interface SwitchedProps {
  title: string;
  texts: string[];
  value: boolean;
  onChange: (value: boolean) => void;
}

function Switched({ title, texts, value, onChange }: SwitchedProps) {
  const theme = useTheme();
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <View style={styles.switched}>
        <View style={styles.texts}>
          <Text style={[styles.title, { color: theme.text }]}>{title}</Text>
          {texts.map((text) => (
            <Text key={text} style={[styles.text, { color: theme.text2 }]}>
              {text}
            </Text>
          ))}
        </View>
        <Toggle gradient label={title} value={value} onChange={onChange} />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 16, paddingBottom: 32 },
  nav: { flexDirection: 'row', alignItems: 'center', minHeight: 52, paddingHorizontal: 16 },
  choice: { flexDirection: 'row', alignItems: 'center', minHeight: 54, paddingHorizontal: 16 },
  label: { flex: 1, fontSize: 15.5 },
  ring: {
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: 12, height: 12, borderRadius: 6, overflow: 'hidden' },
  switched: { flexDirection: 'row', gap: 18, marginTop: 18 },
  texts: { flex: 1 },
  title: { fontSize: 16, fontWeight: '700' },
  text: { fontSize: 13.5, lineHeight: 20, marginTop: 8 },
});
