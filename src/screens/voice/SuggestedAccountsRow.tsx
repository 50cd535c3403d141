import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Animated, Easing, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { sendsAway, useAim } from '#/components/aim';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useMouseScroll } from '#/components/motion/useMouseScroll';
import { Avatar } from '#/components/person/Avatar';
import { Reach } from '#/components/Reach';
import { useTheme } from '#/components/theme';
import type { SuggestedAccount } from '#/contract/people';
import type { UserSummary } from '#/contract/user';
import { Alert } from '#/lib/appAlert';
import { askedNow } from '#/lib/asked';
import { readContactNumbersIfGranted, readContactPhoneNumbers } from '#/lib/contactNumbers';
import { errorText } from '#/lib/errorText';
import { noteFollowing, useTie } from '#/lib/followStore';
import { onNewLook } from '#/lib/newLooks';
import type { Person } from '#/lib/person';
import { onBlocked } from '#/lib/profiles/block';
import { followPerson } from '#/lib/profiles/follow';
import { createLoader } from '#/lib/serverBack';
import { HAS_CONTACTS } from '#/platform/contacts';
import { NATIVE } from '#/platform/motion';
import { social } from '#/social';

interface Props {
  token: string;
  onOpenUser: (person: Person) => void;
  /** Loads again at each new value. */
  refreshKey: unknown;
}

const CARD = 150;
const GAP = 10;
const LEAVES_AFTER_MS = 900;
const REACH = 8;
const LABELS = { none: 'Follow', asked: 'Requested', follows: 'Following' };

/** People whom the user may know, among the voices of home. */
export function SuggestedAccountsRow({ token, onOpenUser, refreshKey }: Props) {
  const theme = useTheme();
  const { accounts, offersContacts, connecting, connect, remove, dismiss } = useSuggestions(
    token,
    refreshKey,
  );
  if (!accounts?.length) return null;
  return (
    <View style={[styles.band, { borderColor: theme.hairline }]}>
      <View style={styles.header}>
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Suggested for you
        </Text>
        {offersContacts && (
          <Pressable accessibilityRole="button" hitSlop={REACH} onPress={connect}>
            <Reach around={REACH} />
            <Text style={[styles.connect, connecting && styles.busy]}>
              {connecting ? 'Connecting…' : 'Connect contacts'}
            </Text>
          </Pressable>
        )}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Hide suggestions"
          hitSlop={REACH}
          onPress={dismiss}
        >
          <Reach around={REACH} />
          <Icon name="close" size={18} color={theme.text2} />
        </Pressable>
      </View>
      <Strip accounts={accounts}>
        {accounts.map((item) => (
          <Card key={item.user_id} item={item} token={token} onOpenUser={onOpenUser} onGone={remove} />
        ))}
      </Strip>
    </View>
  );
}

function Strip({ accounts, children }: { accounts: SuggestedAccount[]; children: ReactNode }) {
  const strip = useRef<ScrollView>(null);
  useMouseScroll(strip);
  const aim = useAim(accounts);
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      snapToInterval={CARD + GAP}
      decelerationRate="fast"
      contentContainerStyle={[styles.cards, aim]}
    >
      {children}
    </ScrollView>
  );
}

function useSuggestions(token: string, refreshKey: unknown) {
  const [accounts, setAccounts] = useState<SuggestedAccount[] | null>(null);
  const [dismissed, setDismissed] = useState(false);
  const [offersContacts, setOffersContacts] = useState(false);
  const [connecting, setConnecting] = useState(false);
  const [hasContacts, setHasContacts] = useState(false);
  const suggestions = useMemo(
    () =>
      createLoader(
        async () => ({ asked: askedNow(), ...(await social.suggestedAccounts(token)) }),
        ({ asked, ...reply }) => {
          const accounts = reply.accounts ?? [];
          // Nobody is suggested who is followed or has been asked.
          noteFollowing(
            accounts.map(({ user_id }) => [user_id, false, false]),
            asked,
          );
          setAccounts(accounts);
          setOffersContacts(HAS_CONTACTS && reply.can_connect && !reply.contacts_connected);
          setHasContacts(reply.contacts_connected);
        },
      ),
    [token],
  );

  const [shownFor, setShownFor] = useState({ token, refreshKey });
  if (shownFor.token !== token || shownFor.refreshKey !== refreshKey) {
    setShownFor({ token, refreshKey });
    setDismissed(false);
  }
  useEffect(() => {
    if (token) void suggestions.load();
    return suggestions.stop;
  }, [token, suggestions, refreshKey]);
  // The phone's numbers are sent anew once while the row stands.
  useEffect(() => {
    if (hasContacts) void refreshContacts(token);
  }, [token, hasContacts]);
  useEffect(
    () =>
      onBlocked((userId) => {
        setAccounts((held) => held && held.filter(({ user_id }) => user_id !== userId));
        suggestions.changed();
      }),
    [suggestions],
  );
  useEffect(
    () => onNewLook((person) => setAccounts((held) => held && held.map((item) => withLook(item, person)))),
    [],
  );

  async function connect() {
    if (connecting) return;
    setConnecting(true);
    try {
      const { granted, unavailable, error, numbers } = await readContactPhoneNumbers();
      if (unavailable) {
        Alert.alert(
          'Connect your contacts',
          'Kivo needs to be updated before it can read your contacts. Please install the latest Kivo from the download page, then try again.',
        );
      } else if (error) Alert.alert("Couldn't read contacts", error);
      else if (granted) {
        await social.connectContacts(token, numbers);
        setOffersContacts(false);
        await suggestions.load();
      } else {
        Alert.alert(
          'Contacts are off',
          'Allow Kivo to see your contacts in your phone settings, then try again.',
        );
      }
    } catch (error) {
      Alert.alert("Couldn't connect", errorText(error, 'Try again in a moment.'));
    }
    setConnecting(false);
  }

  return {
    accounts: dismissed ? null : accounts,
    offersContacts,
    connecting,
    connect: () => void connect(),
    remove: useCallback(
      (userId: string) => setAccounts((held) => held && held.filter(({ user_id }) => user_id !== userId)),
      [],
    ),
    dismiss: () => setDismissed(true),
  };
}

async function refreshContacts(token: string): Promise<void> {
  const numbers = await readContactNumbersIfGranted();
  if (numbers?.length) await social.connectContacts(token, numbers).catch(() => undefined);
}

/** The person on the card may have another name, and so may the follower whom it names. */
function withLook(item: SuggestedAccount, person: UserSummary): SuggestedAccount {
  if (item.user_id === person.user_id) return { ...item, ...person };
  return item.reason_user_id === person.user_id
    ? { ...item, reason: `Followed by @${person.username}` }
    : item;
}

interface CardProps extends Omit<Props, 'refreshKey'> {
  item: SuggestedAccount;
  onGone: (userId: string) => void;
}

function Card({ item, token, onOpenUser, onGone }: CardProps) {
  const theme = useTheme();
  const leaving = useRef(false);
  const away = useAnimatedValue(0);
  const bounce = useAnimatedValue(1);
  const { user_id, username, name, reason } = item;
  // The user may have followed them on their profile, which the card opens.
  const tie = useTie(user_id);
  const label = LABELS[tie];
  const isFilled = tie === 'none';

  function leave() {
    if (leaving.current) return;
    leaving.current = true;
    const go = { toValue: 1, duration: 220, easing: Easing.in(Easing.cubic), useNativeDriver: NATIVE };
    Animated.timing(away, go).start(() => onGone(user_id));
  }
  async function follow() {
    if (!isFilled) return;
    Animated.sequence([
      Animated.timing(bounce, { toValue: 0.92, duration: 70, useNativeDriver: NATIVE }),
      Animated.spring(bounce, { toValue: 1, friction: 4, tension: 240, useNativeDriver: NATIVE }),
    ]).start();
    if (await followPerson(token, item, true)) setTimeout(leave, LEAVES_AFTER_MS);
  }

  const opacity = away.interpolate({ inputRange: [0, 1], outputRange: [1, 0] });
  const scale = away.interpolate({ inputRange: [0, 1], outputRange: [1, 0.86] });
  const open = () => onOpenUser(item);
  const why = reason || `@${username}`;
  return (
    <Animated.View
      style={[
        styles.card,
        { backgroundColor: theme.card, borderColor: theme.hairline, opacity, transform: [{ scale }] },
      ]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${name || username}, ${why}`}
        onPress={open}
        style={styles.person}
      >
        <Avatar
          size={78}
          name={name || username}
          avatarKind={item.avatar_kind}
          avatarRef={item.avatar_ref}
          ring={item.ring}
        />
        <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
          {name || username}
        </Text>
        <Text numberOfLines={2} style={[styles.reason, { color: theme.text2 }]}>
          {why}
        </Text>
      </Pressable>
      <Animated.View style={[styles.follow, { transform: [{ scale: bounce }] }]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${label}, ${name || username}`}
          onPress={() => void follow()}
          style={[styles.button, { backgroundColor: isFilled ? theme.primary : theme.fill }]}
        >
          <Text style={[styles.buttonText, { color: isFilled ? '#ffffff' : theme.text }]}>{label}</Text>
        </Pressable>
      </Animated.View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Hide ${name || username}`}
        hitSlop={REACH}
        onPress={() => {
          sendsAway(item);
          leave();
        }}
        style={styles.close}
      >
        <Reach around={REACH} />
        <Icon name="close" size={15} color={theme.text3} />
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  band: {
    borderTopWidth: StyleSheet.hairlineWidth,
    borderBottomWidth: StyleSheet.hairlineWidth,
    paddingVertical: 14,
    marginBottom: 10,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingHorizontal: 14, marginBottom: 12 },
  title: { flex: 1, fontSize: 15, fontWeight: '700' },
  connect: { color: '#22c55e', fontSize: 13.5, fontWeight: '700' },
  busy: { opacity: 0.5 },
  cards: { gap: GAP, paddingHorizontal: 14 },
  card: {
    width: CARD,
    alignItems: 'center',
    borderRadius: 18,
    borderWidth: StyleSheet.hairlineWidth,
    paddingTop: 18,
    paddingBottom: 12,
  },
  person: { alignItems: 'center' },
  name: { maxWidth: 126, fontSize: 14, fontWeight: '700', marginTop: 10 },
  reason: { width: 126, height: 34, fontSize: 12, lineHeight: 17, textAlign: 'center', marginTop: 2 },
  follow: { alignSelf: 'stretch', marginTop: 10, marginHorizontal: 12 },
  button: { height: 32, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  buttonText: { fontSize: 13.5, fontWeight: '700' },
  close: { position: 'absolute', top: 8, right: 8 },
});
