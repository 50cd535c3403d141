import { useCallback, useEffect, useRef, useState, type Dispatch, type SetStateAction } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { BackButton } from '#/components/page/BackButton';
import { Empty } from '#/components/page/Empty';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useAfter } from '#/components/useAfter';
import { useShown } from '#/components/useShown';
import type { SessionUser } from '#/contract/auth';
import type { Profile } from '#/contract/people';
import type { StoryGroup, StoryItem } from '#/contract/stories';
import type { UserSummary } from '#/contract/user';
import { errorText } from '#/lib/errorText';
import type { Person } from '#/lib/person';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
import { createPersonPage, type PersonPage } from '#/lib/profiles/personPage';
import type { ProfileTab } from '#/lib/profiles/tabLists';
import { hideProfileShell } from '#/lib/profileShell';
import { useStore } from '#/lib/store';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { showToast } from '#/lib/toastBus';
import { AvatarViewer } from '../AvatarViewer';
import { FollowListScreen, type FollowKind } from '../FollowListScreen';
import { Highlights } from '../Highlights';
import { IconSegment } from '../IconSegment';
import { ProfileList } from '../ProfileList';
import { PROFILE_TABS } from '../tabs';
import { useHighlights } from '../useHighlights';
import { PageToast } from './PageToast';
import { PersonHeader } from './PersonHeader';
import { PersonMenu, type MenuLayer } from './PersonMenu';
import { UnfollowPopup } from './UnfollowPopup';
import { useStoryOf } from './useStoryOf';

export interface PersonProps {
  token: string;
  me: SessionUser;
  onClose: () => void;
  onMessage: (person: Person) => void;
  onOpenProfile: (person: Person) => void;
  onOpenStory: (story: { items: StoryItem[]; author: UserSummary; rect?: StoryOriginRect | null }) => void;
  onProfileChanged: () => void;
}

interface Props extends PersonProps {
  /** The person as they were opened: one who is known by name alone is looked up first. */
  opened: Person;
  /** False while it slides away. */
  open: boolean;
}

/** The profile is drawn after this time, or it would hold up the slide of the page with the name. */
const SLIDE_MS = 320;
const LATE_MS = 1_200;
const EMPTY_TEXTS = {
  posts: 'No voice notes yet.',
  moments: 'No Moments yet.',
  reposts: 'Nothing reposted yet.',
};

/** One person's profile, drawn anew for each person and each opening. */
export function PersonView(props: Props) {
  const { open, token, onClose } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const [page] = useState(() => createPersonPage(token, props.opened));
  const { person, profile, failed, withheld } = useStore(page);
  const [menu, setMenu] = useState<MenuLayer | null>(null);
  const ready = useAfter(SLIDE_MS);
  const story = useStoryOf(token, person, withheld);
  const highlights = useHighlights(token, person, withheld);
  // What comes from memory shows at once. Otherwise the highlights come first: they would push all below them down.
  const [fromMemory] = useState(profile !== null);
  const late = useAfter(LATE_MS);
  const hasRoom = fromMemory || highlights.isKnown || late;
  useEffect(() => (open ? page.open() : undefined), [page, open]);
  useEffect(() => {
    if (ready) hideProfileShell();
  }, [ready]);
  useOnPostDeleted(page.removePost);

  if (profile?.unavailable) {
    return (
      <View style={[styles.page, { paddingTop: insets.top + 10 }]}>
        <View style={styles.header}>
          <BackButton onPress={onClose} size={36} iconSize={22} hitSlop={4} />
        </View>
        <View style={styles.gone}>
          <Text style={[styles.goneText, { color: theme.text2 }]}>This account is unavailable</Text>
        </View>
      </View>
    );
  }
  return (
    <View style={[styles.page, { paddingTop: insets.top + 10 }]}>
      <View style={styles.header}>
        <BackButton onPress={onClose} size={36} iconSize={22} hitSlop={4} />
        <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: theme.text }]}>
          {person.username}
        </Text>
        {profile && !profile.is_me && (
          <IconButton
            icon="dots-v"
            label={`More about ${profile.name || profile.username}`}
            size={36}
            iconSize={22}
            reach={4}
            onPress={() => setMenu('menu')}
          />
        )}
      </View>
      {profile && hasRoom ? (
        <Loaded {...props} {...{ profile, page, ready, story, highlights, menu }} onMenu={setMenu} />
      ) : failed ? (
        <Touchable onPress={page.tryAgain}>
          <Empty>{"Couldn't load this profile.\nTap to try again"}</Empty>
        </Touchable>
      ) : (
        <Empty loading />
      )}
    </View>
  );
}

interface LoadedProps extends Props {
  profile: Profile;
  page: PersonPage;
  ready: boolean;
  story: StoryGroup | null;
  highlights: ReturnType<typeof useHighlights>;
  menu: MenuLayer | null;
  onMenu: Dispatch<SetStateAction<MenuLayer | null>>;
}

type Layer = FollowKind | 'story' | 'picture' | 'unfollow';

function Loaded(props: LoadedProps) {
  const { profile, page, story, highlights, open, token, me, onOpenProfile, onProfileChanged } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const lists = useStore(page);
  const [tab, setTab] = useState<ProfileTab>('posts');
  const [layer, setLayer] = useState<Layer | null>(null);
  const [storyRect, setStoryRect] = useState<StoryOriginRect | null>(null);
  const [error, setError] = useState('');
  const [toast, setToast] = useState<{ id: number; text: string } | null>(null);
  const followRef = useRef<View>(null);
  const isShown = useShown(open);
  const close = () => setLayer(null);
  const say = (text: string) => setToast((held) => ({ id: (held?.id ?? 0) + 1, text }));
  const isMissing = lists[tab] === null;
  const { withheld } = lists;
  useEffect(() => void page.loadTab(tab), [page, tab, isMissing, withheld]);

  async function follow(on: boolean) {
    close();
    const sent = page.setFollowing(on);
    onProfileChanged();
    const isUnfollow = profile.is_following;
    if (await sent) return;
    const what = isUnfollow ? "Couldn't unfollow" : "Couldn't follow";
    if (isShown.current) say(`${what} — try again`);
    else if (!on && !isUnfollow) showToast(`Couldn't take back your request to @${profile.username}`, 3_200);
    else showToast(`${what} @${profile.username} — try again`);
  }
  async function refresh() {
    await Promise.all([page.load(), highlights.reload()]);
    await page.loadTab(tab);
  }
  async function message() {
    setError('');
    try {
      await props.onMessage(profile);
    } catch (failure) {
      setError(errorText(failure, 'Could not message this account'));
    }
  }
  const openPerson = useCallback(
    (other: Person) => {
      if (other.user_id !== profile.user_id) onOpenProfile(other);
    },
    [profile.user_id, onOpenProfile],
  );

  const header = (
    <PersonHeader
      profile={profile}
      story={story}
      error={error}
      followRef={followRef}
      onPicture={(rect) => {
        setStoryRect(rect);
        setLayer(story ? 'story' : 'picture');
      }}
      onList={setLayer}
      onFollow={() => (profile.is_following ? setLayer('unfollow') : void follow(!profile.requested))}
      onMessage={() => void message()}
    >
      {!withheld && !profile.is_blocked && (
        <Highlights {...highlights} visible={open} token={token} me={me.username} onOpenUser={openPerson} />
      )}
      {!withheld && (
        <IconSegment items={PROFILE_TABS} value={tab} onChange={setTab} t={theme} style={styles.tabs} />
      )}
    </PersonHeader>
  );
  return (
    <>
      {withheld ? (
        <ScrollView>
          {header}
          <Withheld />
        </ScrollView>
      ) : (
        <ProfileList
          {...lists}
          tab={tab}
          emptyTexts={EMPTY_TEXTS}
          header={header}
          token={token}
          me={me.username}
          onOpenUser={openPerson}
          onDeleted={page.removePost}
          onMore={page.more}
          onRefresh={refresh}
          bottom={insets.bottom + 40}
          short={!props.ready}
          visible={open && layer === null}
        />
      )}
      <PersonMenu
        layer={open ? props.menu : null}
        onLayer={props.onMenu}
        profile={profile}
        page={page}
        token={token}
        onToast={say}
        onChanged={onProfileChanged}
        onBlocked={() => isShown.current && props.onClose()}
      />
      <Sheet open={open && layer === 'story'} onClose={close}>
        <SheetGroup>
          <SheetRow
            icon="play"
            title="View story"
            onPress={() => {
              close();
              if (story) props.onOpenStory({ ...story, rect: storyRect });
            }}
          />
          <SheetRow icon="user" title="View profile picture" onPress={() => setLayer('picture')} />
        </SheetGroup>
      </Sheet>
      <UnfollowPopup
        open={open && layer === 'unfollow'}
        anchor={followRef}
        onClose={close}
        onUnfollow={() => void follow(false)}
      />
      <AvatarViewer
        open={open && layer === 'picture'}
        onClose={close}
        name={profile.name}
        avatarKind={profile.avatar_kind}
        avatarRef={profile.avatar_ref}
        ring={profile.ring}
      />
      <FollowListScreen
        open={open && (layer === 'followers' || layer === 'following')}
        person={profile}
        kind={layer === 'following' ? 'following' : 'followers'}
        token={token}
        onClose={close}
        onOpenProfile={(other) => {
          close();
          openPerson(other);
        }}
      />
      {toast && <PageToast key={toast.id} text={toast.text} onGone={() => setToast(null)} />}
    </>
  );
}

function Withheld() {
  const theme = useTheme();
  return (
    <View style={styles.withheld}>
      <View style={[styles.lock, { borderColor: theme.text }]}>
        <Icon name="lock" size={26} color={theme.text} />
      </View>
      <Text style={[styles.withheldTitle, { color: theme.text }]}>This account is private</Text>
      <Text style={[styles.withheldText, { color: theme.text2 }]}>
        Follow this account to see their voice posts.
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  // Stands where `ProfileShell` has its header.
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingBottom: 10, paddingHorizontal: 12 },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
  tabs: { marginTop: 14, marginBottom: 10 },
  gone: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 80 },
  goneText: { fontSize: 15 },
  withheld: { alignItems: 'center', gap: 8, paddingTop: 44, paddingHorizontal: 40 },
  lock: {
    width: 60,
    height: 60,
    borderRadius: 30,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 4,
  },
  withheldTitle: { fontSize: 16, fontWeight: '700' },
  withheldText: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
