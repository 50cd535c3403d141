import { useEffect, useState, type RefObject } from 'react';
import { FlatList, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { PostView } from '#/api/postView';
import { useAim } from '#/components/aim';
import { MomentPicture } from '#/components/canvas/MomentPicture';
import { IconButton } from '#/components/IconButton';
import { dropLift, liftFor, type SheetUp } from '#/components/motion/cardLift';
import { Empty } from '#/components/page/Empty';
import { SearchField } from '#/components/page/SearchField';
import { PersonTile } from '#/components/person/PersonTile';
import { useTheme } from '#/components/theme';
import type { MomentPost } from '#/contract/moments';
import { directChat } from '#/lib/chat/conversation/open';
import { findPeer } from '#/lib/chat/findPeer';
import { errorText } from '#/lib/errorText';
import { NoAnswer } from '#/lib/insist';
import { useMyFace } from '#/lib/myFace';
import { startShareToStory } from '#/lib/stories/shareToStory';
import { showToast } from '#/lib/toastBus';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { useWriting } from '#/lib/useWriting';
import { fadeEndsDown } from '#/platform/fadedEnds';
import { share } from '#/platform/share';
import { useFrameSize } from '#/platform/window';
import { written } from '#/shared/written';
import { social } from '#/social';
import {
  authorOf,
  chatMessage,
  mayJoinStory,
  mediaNoun,
  shareText,
  storyCard,
  type Shared,
} from './sharedPost';
import { ShareTarget, WHATSAPP_GREEN } from './ShareTarget';
import { SlideSheet } from './SlideSheet';
import { useRecipients, type Recipient } from './useRecipients';
import { openWhatsApp } from './whatsApp';

interface Common {
  open: boolean;
  token: string;
  /** The sender's username. */
  me: string;
  onClose: () => void;
  /** Gets how many people the post went to; later a negative number for those whom it didn't reach after all. */
  onShared: (count: number) => void;
  /** Stays in view above the sheet. */
  anchorRef?: RefObject<View | null>;
  /** Room above that card. */
  anchorPad?: number;
}
type Props = Common & ({ kind?: 'voice'; post: PostView } | { kind: 'moment'; post: MomentPost });

const ANCHORED = 0.6;
/** In a window lower than this the rows stand closer, so that a row of people can be seen whole. */
const LOW = 640;
/** The story's creator opens when the sheet has left. */
const STORY_WAIT_MS = 120;

/** Sends a post to people, into the own story or to other apps. */
export function ShareScreen(props: Props) {
  const { open, onClose, anchorRef, anchorPad = 0 } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const frame = useFrameSize();
  const [openings, setOpenings] = useState(open ? 1 : 0);
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setOpenings(openings + 1);
  }
  useEffect(() => (open ? dropLift : undefined), [open]);
  if (openings === 0) return null;

  const shared: Shared =
    props.kind === 'moment' ? { kind: 'moment', post: props.post } : { kind: 'voice', post: props.post };
  const band = { top: insets.top + 6, bottom: (1 - ANCHORED) * frame.height - 6, pad: anchorPad };
  const prepare = (sheet: SheetUp) => liftFor(anchorRef?.current ?? null, band, sheet);
  return (
    <SlideSheet
      open={open}
      onClose={onClose}
      height={anchorRef && ANCHORED}
      maxHeight={0.8}
      scrim={anchorRef ? 0.12 : theme.isDark ? 0.4 : 0.25}
      corner={28}
      opens={260}
      closes={240}
      prepare={anchorRef && prepare}
    >
      <ShareSheet key={openings} {...props} shared={shared} />
    </SlideSheet>
  );
}

/** What is being sent, and to whom. */
interface Form {
  query: string;
  picked: readonly Recipient[];
  message: string;
}
const EMPTY: Form = { query: '', picked: [], message: '' };

function ShareSheet({ open, token, me, onClose, onShared, shared }: Common & { shared: Shared }) {
  const theme = useTheme();
  const frame = useFrameSize();
  const isLow = frame.height < LOW;
  const about = `share ${token} ${shared.kind} ${shared.post.id}`;
  const [{ query, picked, message }, setForm, writing] = useWriting(open, about, EMPTY);
  const fill = (changes: Partial<Form>) => setForm((held) => ({ ...held, ...changes }));
  const [status, setStatus] = useState('');
  const words = query.trim();
  const { people, isLoading } = useRecipients(open, token, me, words);
  const aim = useAim(people);
  const face = useMyFace();
  const own = { avatar_kind: face.avatarKind, avatar_ref: face.avatarRef, ring: face.ring };
  const isPicked = ({ user_id }: Recipient) => picked.some((person) => person.user_id === user_id);
  const toggle = (person: Recipient) =>
    fill({
      picked: isPicked(person)
        ? picked.filter(({ user_id }) => user_id !== person.user_id)
        : [...picked, person],
    });

  // A second press may still reach a sheet that is on its way out.
  async function sendToFriends() {
    if (!open) return;
    showToast('Sent');
    onShared(picked.length);
    onClose();
    const post = chatMessage(shared, written(message));
    let found = 0;
    const sends = picked.map(async (person) => {
      const user = await findPeer(token, person);
      found += 1;
      return directChat({ token, username: me }, { thread_id: null, user }).share(post);
    });
    const failures = (await Promise.allSettled(sends)).filter((sent) => sent.status === 'rejected');
    if (!failures[0]) return;
    onShared(-failures.length);
    const isLate = found === picked.length && failures.every(({ reason }) => reason instanceof NoAnswer);
    // Whoever tried again would send it twice.
    if (isLate) return showToast('Not sent yet. It waits in the chat and goes out by itself');
    showToast(errorText(failures[0].reason, 'Could not send — try again'));
  }
  function count() {
    onShared(1);
    const told = shared.kind === 'moment' ? social.visualShare : social.postShare;
    if (token) told(token, shared.post.id).catch(() => undefined);
  }
  async function shareWhatsApp() {
    const problem = await openWhatsApp(shareText(shared));
    setStatus(problem);
    if (!problem) count();
  }
  async function shareMore() {
    if (await share({ message: shareText(shared) }).catch(() => false)) count();
  }
  function addToStory() {
    if (!open) return;
    if (!mayJoinStory(shared)) return setStatus("Posts of private accounts can't be added to a story");
    if (written(message)) writing.setAside();
    onClose();
    setTimeout(() => startShareToStory(storyCard(shared)), STORY_WAIT_MS);
  }

  return (
    <>
      <Text
        accessibilityRole="header"
        style={[styles.title, { color: theme.text }, isLow && styles.lowTitle]}
      >
        Share
      </Text>
      {shared.kind === 'moment' && <MomentHeader post={shared.post} low={isLow} />}
      <SearchField
        placeholder="Search followers and following"
        value={query}
        onChange={(text) => fill({ query: text })}
        onClear={() => fill({ query: '' })}
        style={styles.search}
      />
      <FlatList
        ref={fadeEndsDown}
        fadingEdgeLength={20}
        data={people ?? []}
        extraData={picked}
        numColumns={3}
        keyExtractor={({ user_id }) => user_id}
        keyboardShouldPersistTaps={aim ? 'always' : 'handled'}
        style={[styles.people, isLow && styles.closer]}
        contentContainerStyle={[styles.grid, aim]}
        ListEmptyComponent={
          <Empty loading={isLoading}>
            {people === UNREACHED
              ? COMES_LATER
              : words
                ? 'No one matches that search'
                : "You don't have anyone to share with here yet"}
          </Empty>
        }
        renderItem={({ item }) => (
          <PersonTile
            user={item.is_me ? { ...item, ...own } : item}
            selected={isPicked(item)}
            onToggle={toggle}
            width={Math.floor((frame.width - 16) / 3)}
          />
        )}
      />
      {!!status && (
        <Text accessibilityLiveRegion="polite" style={[styles.status, { color: theme.notify }]}>
          {status}
        </Text>
      )}
      <View style={[styles.messageRow, isLow && styles.close]}>
        <TextInput
          accessibilityLabel="Message"
          placeholder="Write something…"
          placeholderTextColor={theme.text3}
          value={message}
          onChangeText={(text) => fill({ message: text })}
          style={[styles.message, { color: theme.text, backgroundColor: theme.card }]}
        />
        <IconButton
          icon="send"
          label="Send"
          size={42}
          iconSize={19}
          color="#ffffff"
          ground={theme.primary}
          disabled={picked.length === 0}
          onPress={() => void sendToFriends()}
          style={picked.length === 0 && styles.off}
        />
      </View>
      <View style={[styles.targets, { borderColor: theme.hairline }, isLow && styles.lowTargets]}>
        <ShareTarget title="Add to story" icon="plus" brand low={isLow} onPress={addToStory} />
        <ShareTarget
          title="WhatsApp"
          icon="send"
          color={WHATSAPP_GREEN}
          low={isLow}
          onPress={() => void shareWhatsApp()}
        />
        <ShareTarget title="More" icon="dots-h" low={isLow} onPress={() => void shareMore()} />
      </View>
    </>
  );
}

function MomentHeader({ post, low }: { post: MomentPost; low: boolean }) {
  const theme = useTheme();
  const noun = mediaNoun(post);
  const size = low ? 28 : 46;
  return (
    <View style={[styles.moment, low && styles.lowMoment]}>
      <View
        style={[
          styles.thumb,
          low && styles.lowThumb,
          { width: size, height: size, backgroundColor: theme.fill },
        ]}
      >
        <MomentPicture moment={post} width={size} height={size} />
      </View>
      <View style={[styles.momentTexts, low && styles.inLine]}>
        <Text numberOfLines={1} style={[styles.whose, { color: theme.text }]}>
          {post.mine ? `Your ${noun}` : `@${authorOf(post)}'s ${noun}`}
        </Text>
        {!!post.caption && (
          <Text numberOfLines={1} style={[styles.caption, { color: theme.text2 }]}>
            {post.caption}
          </Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  title: { fontSize: 16.5, fontWeight: '700', textAlign: 'center', marginTop: 12, marginBottom: 8 },
  moment: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 18, marginBottom: 12 },
  thumb: { borderRadius: 10, overflow: 'hidden' },
  momentTexts: { flex: 1 },
  whose: { fontSize: 14.5, fontWeight: '700' },
  caption: { flexShrink: 1, fontSize: 13, marginTop: 2 },
  search: { marginHorizontal: 16 },
  people: { flexShrink: 1, flexGrow: 1, maxHeight: 300, marginTop: 4 },
  close: { paddingTop: 6 },
  lowTitle: { marginTop: 8, marginBottom: 6 },
  lowMoment: { marginBottom: 8 },
  lowThumb: { borderRadius: 7 },
  inLine: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  lowTargets: { flexWrap: 'wrap', gap: 10, paddingHorizontal: 16, paddingTop: 8 },
  closer: { marginTop: -4 },
  grid: { paddingHorizontal: 8 },
  status: { fontSize: 13, textAlign: 'center', marginTop: 6 },
  messageRow: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 16, paddingTop: 10 },
  message: { flex: 1, minWidth: 0, height: 42, borderRadius: 21, paddingHorizontal: 16, fontSize: 14.5 },
  off: { opacity: 0.4 },
  targets: {
    flexDirection: 'row',
    gap: 26,
    paddingHorizontal: 20,
    paddingTop: 12,
    marginTop: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
});
