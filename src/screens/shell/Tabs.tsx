import { useCallback, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { LOW_END } from '#/lib/device';
import { memo } from '#/lib/memo';
import type { Tab } from '#/lib/shellSlots';
import { useStore } from '#/lib/store';
import { VisualFeedScreen } from '../moments/VisualFeedScreen';
import { ProfileScreen } from '../profiles/ProfileScreen';
import { FeedScreen } from '../voice/reel/FeedScreen';
import { HomeScreen } from '../voice/home/HomeScreen';
import type { PageProps } from './actions';
import { change, type ShellCore, type ShellState } from './core';
import { EB } from './EB';
import { MainPane } from './Pane';
import { useTabState } from './tabState';
import { TopBar } from './TopBar';

const MOUNT_MS = 40;
const MOUNT_ALL_MS = 1800;

/** The four tabs: each keeps its screen from the first visit on. */
export const Tabs = memo(function Tabs({ session, core, act }: PageProps) {
  const mountedTabs = useStore(core.state, (at) => at.mountedTabs);
  const pane = (name: Tab, screen: React.ReactElement) => (
    <MainPane name={name}>{mountedTabs.has(name) && <EB>{screen}</EB>}</MainPane>
  );
  return (
    <>
      {pane('home', <HomeTab session={session} core={core} act={act} />)}
      {pane('feed', <ReelTab session={session} act={act} />)}
      {pane('feeds', <MomentsTab session={session} act={act} />)}
      {pane('profile', <ProfileTab session={session} core={core} act={act} />)}
    </>
  );
});

/** A tab that is only passed through isn't built. */
export function useMountedTabs(core: ShellCore, { tab, mountedTabs }: ShellState): void {
  const isMounted = mountedTabs.has(tab);
  useEffect(() => {
    if (isMounted) return undefined;
    const timer = setTimeout(() => mount(core, tab), MOUNT_MS);
    return () => clearTimeout(timer);
  }, [core, tab, isMounted]);
  useEffect(() => {
    if (LOW_END) return undefined;
    const timer = setTimeout(() => mount(core, 'feed', 'feeds', 'profile'), MOUNT_ALL_MS);
    return () => clearTimeout(timer);
  }, [core]);
}

function mount(core: ShellCore, ...tabs: Tab[]): void {
  change(core, { mountedTabs: new Set([...core.state.get().mountedTabs, ...tabs]) });
}

type TabProps = Pick<PageProps, 'session' | 'act'>;

const HomeTab = memo(function HomeTab({ session, core, act }: PageProps) {
  const storyRefreshKey = useStore(core.refresh, (keys) => keys.storyRefreshKey);
  const { visible, tabOn } = useTabState('home');
  const renderHeader = useCallback(
    () => (
      <TopBar onCreate={act.openCreateSheet} onBrand={act.showReel} onNotifications={act.openNotifications} />
    ),
    [act],
  );
  return (
    <HomeScreen
      session={session}
      visible={visible && tabOn}
      storyRefreshKey={storyRefreshKey}
      renderHeader={renderHeader}
      onOpenUser={act.openUser}
      onCreateStory={act.createStory}
      onOpenStory={act.openStoryViewer}
      onVoiceProcessingDone={act.voiceProcessingDone}
    />
  );
});

const ReelTab = memo(function ReelTab({ session, act }: TabProps) {
  return <FeedScreen session={session} onOpenUser={act.openUser} {...useTabState('feed')} />;
});

const MomentsTab = memo(function MomentsTab({ session, act }: TabProps) {
  const { visible } = useTabState('feeds');
  return (
    <VisualFeedScreen
      session={session}
      visible={visible}
      onOpenUser={act.openUser}
      onCreate={act.createMoment}
    />
  );
});

const ProfileTab = memo(function ProfileTab({ session, core, act }: PageProps) {
  const refreshKey = useStore(core.refresh, (keys) => keys.profileRefreshKey);
  const { visible, tabOn } = useTabState('profile');
  return (
    <View style={styles.profile}>
      <TopBar mode="profile" handle={session.user.username} onSettings={act.openSettings} />
      <ProfileScreen
        session={session}
        visible={tabOn}
        covered={!visible}
        refreshKey={refreshKey}
        onEditProfile={act.editProfileFromProfile}
        onOpenUser={act.openUser}
        onAvatarChanged={act.avatarChanged}
      />
    </View>
  );
});

const styles = StyleSheet.create({ profile: { flex: 1 } });
