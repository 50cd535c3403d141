import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useAim } from '#/components/aim';
import { Icon } from '#/components/icons/Icon';
import { Empty } from '#/components/page/Empty';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useShown } from '#/components/useShown';
import type { UserSummary } from '#/contract/user';
import { BRAND_LINE } from '#/lib/brand';
import { NoAnswer } from '#/lib/insist';
import { profileShareText } from '#/lib/profileLink';
import { loadSurely } from '#/lib/serverBack';
import { showToast } from '#/lib/toastBus';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { useWriting } from '#/lib/useWriting';
import { copyText } from '#/platform/clipboard';
import { share } from '#/platform/share';
import { social } from '#/social';
import { ShareTarget, WHATSAPP_GREEN } from './ShareTarget';
import { SlideSheet } from './SlideSheet';
import { openWhatsApp } from './whatsApp';

interface Props {
  open: boolean;
  /** The user's own, whose profile is passed on. */
  username: string;
  token: string;
  onClose: () => void;
}

/** Passes a profile on: to people of one's chats, as a copied text, or to other apps. */
export function ProfileShareScreen(props: Props) {
  const { open, onClose } = props;
  const [openings, setOpenings] = useState(open ? 1 : 0);
  const [wasOpen, setWasOpen] = useState(open);
  const [people, setPeople] = useState<UserSummary[] | null>(null);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setOpenings(openings + 1);
  }
  useChatPeople(open, props.token, setPeople);
  if (openings === 0) return null;
  return (
    <SlideSheet
      open={open}
      onClose={onClose}
      maxHeight={0.8}
      scrim={0.4}
      corner={18}
      opens={240}
      closes={200}
    >
      <ProfileShare key={openings} {...props} people={people} />
    </SlideSheet>
  );
}

const NOBODY: readonly UserSummary[] = [];

/** How often somebody got the profile while others were still tried under the same id. */
const arrived = new Map<string, number>();

function useChatPeople(
  open: boolean,
  token: string,
  adopt: (next: (held: UserSummary[] | null) => UserSummary[]) => void,
): void {
  useEffect(() => {
    if (!open || !token) return undefined;
    return loadSurely(
      () => social.dmList(token),
      ({ chats }) => adopt(() => chats.map(({ user }) => user as UserSummary)),
      () => adopt((held) => held ?? UNREACHED),
    );
  }, [open, token, adopt]);
}

function ProfileShare({ open, username, token, people, ...props }: Props & { people: UserSummary[] | null }) {
  const theme = useTheme();
  const shown = useShown(open);
  // The opener may have something else open by the time that all is sent.
  const close = () => shown.current && props.onClose();
  const text = profileShareText(username);
  const [picked, setPicked, writing] = useWriting(open, `share profile ${token}`, NOBODY);
  const [sending, setSending] = useState(false);
  const aim = useAim(people);

  async function sendToPicked() {
    if (sending || picked.length === 0) return;
    setSending(true);
    const reached = new Set<string>();
    try {
      // Whoever doesn't get it now gets it only by another press, and nobody twice.
      await writing.send(text, async (batch) => {
        const failures: unknown[] = [];
        const timesOf = ({ user_id }: UserSummary) => arrived.get(`${batch}-${user_id}`) ?? 0;
        // Whoever picks only people who have it wants them to get it once more.
        const isMore = picked.every((person) => timesOf(person) > 0);
        const sendTo = async (person: UserSummary) => {
          const { username: name, user_id } = person;
          const id = `${batch}-${user_id}`;
          const times = isMore ? timesOf(person) : Math.max(timesOf(person) - 1, 0);
          const client_id = times === 0 ? id : `${id}-${times}`;
          try {
            await social.dmSend(token, { username: name, user_id, kind: 'text', text, client_id });
            arrived.set(id, times + 1);
            reached.add(user_id);
          } catch (error) {
            failures.push(error);
          }
        };
        await Promise.all(picked.filter(({ user_id }) => !reached.has(user_id)).map(sendTo));
        if (failures.length > 0) throw failures.find((each) => each instanceof NoAnswer) ?? failures[0];
      });
    } catch {
      setPicked((now) => now.filter(({ user_id }) => !reached.has(user_id)));
      return showToast('Could not send — try again');
    } finally {
      setSending(false);
    }
    showToast(picked.length > 1 ? `Sent to ${picked.length} people` : `Sent to @${picked[0]?.username}`);
    close();
  }
  async function copyLink() {
    try {
      await copyText(text);
      showToast('Profile link copied');
      close();
    } catch {
      showToast('Could not copy the link');
    }
  }
  async function toWhatsApp() {
    const problem = await openWhatsApp(text);
    if (problem) showToast(problem);
    else close();
  }
  async function more() {
    if (await share({ message: text }).catch(() => false)) close();
  }
  const isPicked = ({ user_id }: UserSummary) => picked.some((person) => person.user_id === user_id);
  const toggle = (person: UserSummary) =>
    setPicked(
      isPicked(person) ? picked.filter(({ user_id }) => user_id !== person.user_id) : [...picked, person],
    );

  return (
    <>
      <View style={[styles.bar, { backgroundColor: theme.hairline }]} />
      <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
        Share profile
      </Text>
      <ScrollView style={styles.content}>
        {people?.length ? (
          <ScrollView
            horizontal
            showsHorizontalScrollIndicator={false}
            contentContainerStyle={[styles.people, aim]}
          >
            {people.map((user) => (
              <FriendRow
                key={user.user_id}
                user={user}
                selected={isPicked(user)}
                onToggle={() => toggle(user)}
              />
            ))}
          </ScrollView>
        ) : (
          <View style={styles.none}>
            <Empty loading={!people}>
              {people === UNREACHED ? COMES_LATER : "You don't have anyone to share with here yet"}
            </Empty>
          </View>
        )}
        {picked.length > 0 && (
          <Touchable
            label={`Send to ${picked.length} ${picked.length === 1 ? 'person' : 'people'}`}
            disabled={sending}
            onPress={() => void sendToPicked()}
            style={[styles.send, sending && styles.sending]}
          >
            <LinearGradient
              colors={BRAND_LINE}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 1 }}
              style={styles.sendFill}
            >
              {sending ? (
                <ActivityIndicator color="#ffffff" />
              ) : (
                <Text style={styles.sendText}>
                  {`Send to ${picked.length} ${picked.length === 1 ? 'person' : 'people'}`}
                </Text>
              )}
            </LinearGradient>
          </Touchable>
        )}
      </ScrollView>
      <View style={[styles.targets, { borderColor: theme.hairline }]}>
        <ShareTarget title="Copy link" icon="copy" onPress={() => void copyLink()} />
        <ShareTarget title="WhatsApp" icon="send" color={WHATSAPP_GREEN} onPress={() => void toWhatsApp()} />
        <ShareTarget title="More" icon="dots-h" onPress={() => void more()} />
      </View>
    </>
  );
}

function FriendRow({
  user,
  selected,
  onToggle,
}: {
  user: UserSummary;
  selected: boolean;
  onToggle: () => void;
}) {
  const theme = useTheme();
  return (
    <Touchable
      accessibilityRole="checkbox"
      aria-checked={selected}
      label={user.username}
      onPress={onToggle}
      style={styles.friend}
    >
      <View>
        <Avatar
          name={user.name}
          avatarKind={user.avatar_kind}
          avatarRef={user.avatar_ref}
          ring={user.ring}
          size={56}
        />
        {selected && (
          <View style={[styles.badge, { backgroundColor: theme.primary, borderColor: theme.bg }]}>
            <Icon name="check" size={11} strokeWidth={3.4} color="#ffffff" />
          </View>
        )}
      </View>
      <Text numberOfLines={1} style={[styles.friendName, { color: theme.text }]}>
        {user.username}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  bar: { alignSelf: 'center', width: 38, height: 4, borderRadius: 2, marginTop: 9 },
  title: { fontSize: 16.5, fontWeight: '700', textAlign: 'center', marginTop: 12, marginBottom: 4 },
  content: { flexGrow: 0 },
  // Rings are larger than their faces.
  people: { gap: 14, paddingHorizontal: 16, paddingTop: 10 },
  none: { paddingTop: 10, paddingBottom: 48 },
  friend: { width: 76, alignItems: 'center', gap: 7 },
  friendName: { fontSize: 12, maxWidth: 76 },
  badge: {
    position: 'absolute',
    right: -3,
    bottom: -3,
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  send: { marginHorizontal: 16, marginTop: 18 },
  sending: { opacity: 0.6 },
  sendFill: { height: 48, borderRadius: 24, alignItems: 'center', justifyContent: 'center' },
  sendText: { color: '#ffffff', fontSize: 15, fontWeight: '700' },
  targets: {
    flexDirection: 'row',
    gap: 22,
    paddingHorizontal: 20,
    paddingTop: 16,
    marginTop: 18,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
});
