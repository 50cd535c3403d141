import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { Empty } from '#/components/page/Empty';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Profile } from '#/contract/people';
import { TAB_H } from '#/lib/brand';
import { useMyFace } from '#/lib/myFace';
import type { Person } from '#/lib/person';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
import { createOwnPage } from '#/lib/profiles/ownPage';
import type { ProfileTab } from '#/lib/profiles/tabLists';
import { useStore } from '#/lib/store';
import { UNREACHED } from '#/lib/unreached';
import type { Session } from '#/sessionStore';
import { ProfileShareScreen } from '../sharing/ProfileShareScreen';
import { AvatarPickerSheet } from './AvatarPickerSheet';
import { FollowListScreen, type FollowKind } from './FollowListScreen';
import { Highlights } from './Highlights';
import { IconSegment } from './IconSegment';
import { ProfileList } from './ProfileList';
import { ProfilePicture } from './ProfilePicture';
import { ProfileTop } from './ProfileTop';
import { PROFILE_TABS } from './tabs';
import { useHighlights } from './useHighlights';
import { VoiceIntro } from './VoiceIntro';

interface Props {
  session: Session;
  /** Its tab is in front. */
  visible: boolean;
  /** Another page lies over the tabs. */
  covered: boolean;
  /** Loads again at each change. */
  refreshKey?: number;
  onEditProfile: () => void;
  onOpenUser: (person: Person) => void;
  onAvatarChanged: () => void;
}

const EMPTY_TEXTS = {
  posts: 'No voice notes yet.\nTap + to record your first one.',
  moments: 'No Moments yet.\nTap + to share a photo or video.',
  reposts: 'Nothing reposted yet.',
};

/** The signed-in user's own profile, as a tab. */
export function ProfileScreen(props: Props) {
  return <OwnProfile key={props.session.token} {...props} />;
}

type Layer = FollowKind | 'share' | 'picture';

function OwnProfile(props: Props) {
  const { session, visible, covered, refreshKey = 0, onEditProfile, onOpenUser, onAvatarChanged } = props;
  const { token, user } = session;
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const [page] = useState(() => createOwnPage(token, user));
  const { profile: held, ...lists } = useStore(page);
  const face = useMyFace();
  const highlights = useHighlights(token, null);
  const [tab, setTab] = useState<ProfileTab>('posts');
  const [layer, setLayer] = useState<Layer | null>(null);
  const { reload } = highlights;
  const close = () => setLayer(null);
  const load = useCallback(() => Promise.all([page.load(), reload()]), [page, reload]);
  useEffect(() => void load(), [load, refreshKey]);
  useEffect(() => page.open(), [page]);
  useEffect(() => {
    if (visible) void page.loadTab(tab);
  }, [page, tab, visible]);
  useOnPostDeleted(page.removePost);
  const openOther = useCallback(
    (person: Person) => {
      if (person.user_id !== user.user_id) onOpenUser(person);
    },
    [user.user_id, onOpenUser],
  );

  if (!held) return <Empty loading />;
  const isKnown = lists.posts !== UNREACHED;
  const { avatarKind: avatar_kind, avatarRef: avatar_ref, ring } = face;
  const profile = isKnown ? held : { ...held, avatar_kind, avatar_ref, ring };
  const name = profile.name || user.name || 'You';
  const username = profile.username || user.username;
  const header = (
    <>
      <ProfileTop profile={profile} name={name} isKnown={isKnown} onList={setLayer}>
        <Picture profile={profile} name={name} onPress={() => setLayer('picture')} />
      </ProfileTop>
      {profile.intro_ref && profile.intro_dur > 0 && (
        <VoiceIntro name={name} mediaId={profile.intro_ref} seconds={profile.intro_dur} />
      )}
      <View style={styles.buttons}>
        <Button title="Edit profile" onPress={onEditProfile} />
        <Button title="Share profile" onPress={() => setLayer('share')} />
      </View>
      <Highlights
        {...highlights}
        visible={visible && !covered}
        token={token}
        me={user.username}
        own
        onOpenUser={openOther}
      />
      <IconSegment items={PROFILE_TABS} value={tab} onChange={setTab} t={theme} style={styles.tabs} />
    </>
  );
  return (
    <View style={[styles.page, { backgroundColor: theme.bg }]}>
      <ProfileList
        {...lists}
        tab={tab}
        emptyTexts={EMPTY_TEXTS}
        header={header}
        token={token}
        me={user.username}
        onOpenUser={openOther}
        onDeleted={page.removePost}
        onMore={page.more}
        onRefresh={() => Promise.all([load(), page.loadTab(tab)])}
        bottom={TAB_H + bottom + 40}
        visible={visible && !covered && layer === null}
      />
      <FollowListScreen
        open={layer === 'followers' || layer === 'following'}
        person={{ username, user_id: user.user_id }}
        kind={layer === 'following' ? 'following' : 'followers'}
        token={token}
        onClose={close}
        onOpenProfile={(other) => {
          close();
          onOpenUser(other);
        }}
      />
      <ProfileShareScreen open={layer === 'share'} username={username} token={token} onClose={close} />
      <AvatarPickerSheet
        open={layer === 'picture'}
        token={token}
        current={profile}
        name={name}
        onClose={close}
        onSaved={(saved) => {
          page.show(saved);
          onAvatarChanged();
        }}
      />
    </View>
  );
}

interface PictureProps {
  profile: Profile;
  name: string;
  onPress: () => void;
}

function Picture({ profile, name, onPress }: PictureProps) {
  const theme = useTheme();
  return (
    <Touchable label="Change profile photo" onPress={onPress}>
      <ProfilePicture ringed={profile.ring !== null}>
        <Avatar
          size={82}
          name={name}
          avatarKind={profile.avatar_kind}
          avatarRef={profile.avatar_ref}
          ring={profile.ring}
        />
        <View style={[styles.badge, { backgroundColor: theme.primary, borderColor: theme.bg }]}>
          <Icon name="camera" size={13} color="#ffffff" strokeWidth={2} />
        </View>
      </ProfilePicture>
    </Touchable>
  );
}

function Button({ title, onPress }: { title: string; onPress: () => void }) {
  const theme = useTheme();
  return (
    <Touchable onPress={onPress} style={[styles.button, { backgroundColor: theme.fill }]}>
      <Text style={[styles.buttonText, { color: theme.text }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  badge: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: 26,
    height: 26,
    borderRadius: 13,
    borderWidth: 3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  buttons: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, marginTop: 14 },
  button: { flex: 1, height: 38, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  buttonText: { fontSize: 14, fontWeight: '700' },
  tabs: { marginTop: 14, marginBottom: 10 },
});
