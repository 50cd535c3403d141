import { SystemBars } from '#/platform/systemBars';
import { useEffect, useLayoutEffect, useRef, useState, type ReactNode, type Ref } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { coverScrimOpacity, coverTransform, slideDepth } from '#/components/page/depth';
import { Guarded } from '#/components/overlay/Guarded';
import { BlurTarget } from '#/components/glass/Glass';
import { LiftHost } from '#/components/motion/LiftHost';
import { Enter } from '#/components/motion/Enter';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useInnerPage } from '#/components/page/openPages';
import { outOfReach } from '#/components/page/outOfReach';
import { useTheme } from '#/components/theme';
import { useOnSwitch } from '#/components/useOnSwitch';
import { useBack } from '#/lib/backLayers';
import { LEVELS } from '#/lib/levels';
import { useMyFace } from '#/lib/myFace';
import { useOverlayOpen } from '#/lib/overlayCount';
import { shellSlots } from '#/lib/shellSlots';
import { useStore } from '#/lib/store';
import { clipped } from '#/platform/clip';
import { NATIVE } from '#/platform/motion';
import type { SavedAccount } from '#/sessionStore';
import { closeReport } from '../moderation/report/openReport';
import { ReportScreen } from '../moderation/ReportScreen';
import { createActions, type PageProps } from './actions';
import { change, createShellCore, giveHost, type ShellCore, type ShellHost, type ShellState } from './core';
import { InAppBanner } from './InAppBanner';
import { LateMount } from './LateMount';
import {
  AfterCall,
  AfterStories,
  CallPage,
  ChatPage,
  CreateMenu,
  GroupCallPage,
  HighlightSheet,
  MessagesPage,
  MomentComposer,
  NotificationsPage,
  ProfilePage,
  ProfilePlaceholder,
  StoriesPage,
  StoryComposer,
  VoiceComposer,
} from './ShellPages';
import { SettingsPages } from './SettingsPages';
import { SkipLink } from './SkipLink';
import { TabBar, type TabBarProps } from './TabBar';
import { Tabs, useMountedTabs } from './Tabs';
import { usePlaybackRules } from './usePlaybackRules';
import { useSessionWork } from './useSessionWork';
import { setVisibleTab } from './visibleTab';

const PROFILE_SETTLES_MS = 450;

/** The signed-in app. The root builds a new one for each account. */
export function Shell(host: ShellHost) {
  const [core] = useState(() => createShellCore(host));
  const [act] = useState(() => createActions(core));
  useLayoutEffect(() => giveHost(core, host));
  const state = useStore(core.state);
  useLayoutEffect(() => setVisibleTab(state.tab), [state.tab]);
  useSessionWork(core, state, host);
  usePlaybackRules(core, state);
  useBackHome(core);
  useMountedTabs(core, state);
  useShellPlace(core, state);

  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const content = useRef<View>(null);
  const bar = useRef<View>(null);
  const { session, accounts = NO_ACCOUNTS } = host;
  const page = { session, core, act };
  const { nav, convo, profileUser, createFlow, shareOverPages } = state;
  const onMessages = nav === 'messages';
  // The messages leave the bar free, also when they have come over a composer.
  const coversBar = onMessages ? shareOverPages : nav || createFlow;
  const covered = Boolean(convo || profileUser || coversBar);
  return (
    <View style={[styles.shell, { backgroundColor: theme.bg, paddingTop: insets.top }]}>
      <BlurTarget ref={content} style={styles.fill}>
        <TabLayer hidden={onMessages} covered={covered || onMessages}>
          <SkipLink to={bar} />
          <Tabs {...page} />
        </TabLayer>
      </BlurTarget>
      <TabBarPlace ref={bar} covered={covered} level={onMessages ? LEVELS.page : LEVELS.ground}>
        <Bar {...page} blurTarget={content} tab={state.tab} messagesOpen={onMessages} />
      </TabBarPlace>
      <NotificationsPage {...page} />
      <MessagesPage {...page} accounts={accounts} />
      <ProfilePlaceholder act={act} />
      <ProfilePage {...page} />
      <ChatPage {...page} />
      <LateMount>
        <SettingsPages {...page} />
        <CreateMenu {...page} />
        <VoiceComposer {...page} />
        <MomentComposer {...page} />
        <StoryComposer {...page} />
      </LateMount>
      <GroupCallPage {...page} />
      <CallPage {...page} />
      <AfterCall {...page} />
      <StoriesPage {...page} />
      <AfterStories {...page} />
      <HighlightSheet {...page} />
      <Guarded close={closeReport}>
        <ReportScreen token={session.token} />
      </Guarded>
      <SystemBars style={theme.isDark ? 'light' : 'dark'} />
      <Guarded>
        <InAppBanner />
      </Guarded>
    </View>
  );
}

const NO_ACCOUNTS: SavedAccount[] = [];

/** With everything closed, back leads home, and from there out of the app. */
function useBackHome(core: ShellCore): void {
  useBack(
    true,
    () => {
      if (core.state.get().tab === 'home') return false;
      change(core, { tab: 'home' });
    },
    LEVELS.beneath,
  );
}

type BarProps = PageProps & Pick<TabBarProps, 'blurTarget' | 'tab' | 'messagesOpen'>;

/** The only part of the shell that a new count draws again. */
function Bar({ session, core, act, ...shown }: BarProps) {
  const msgCount = useStore(core.counts, (counts) => counts.msgCount);
  const { avatarKind, avatarRef } = useMyFace();
  const { bottom } = useSafeAreaInsets();
  return (
    <TabBar
      {...shown}
      onChange={act.changeTab}
      onOpenMessages={act.openMessages}
      msgCount={msgCount}
      insetBottom={bottom}
      me={session.user.name}
      avatarKind={avatarKind}
      avatarRef={avatarRef}
    />
  );
}

function useShellPlace(core: ShellCore, { tab, nav, profileUser }: ShellState): void {
  // At once: the next shell may be built right after this drawing.
  useLayoutEffect(() => {
    shellSlots.place = { tab, nav };
  }, [tab, nav]);
  const profileOpen = profileUser !== null;
  useEffect(() => {
    if (!profileOpen) return undefined;
    const timer = setTimeout(() => change(core, { profileSettled: true }), PROFILE_SETTLES_MS);
    return () => {
      clearTimeout(timer);
      change(core, { profileSettled: false });
    };
  }, [core, profileOpen]);
}

/**
 * Steps back under full-screen pages, and moves up with a card that a sheet lifts. It takes no touches from the
 * moment something opens over it: the second of a double tap must not go through to what lies beneath.
 */
function TabLayer({ hidden, covered, children }: { hidden: boolean; covered: boolean; children: ReactNode }) {
  return (
    <Animated.View
      {...outOfReach(covered)}
      style={[styles.fill, { opacity: hidden ? 0 : 1, transform: coverTransform(slideDepth) }]}
    >
      <LiftHost>{children}</LiftHost>
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          styles.scrim,
          { opacity: coverScrimOpacity(slideDepth), pointerEvents: covered ? 'auto' : 'none' },
        ]}
      />
    </Animated.View>
  );
}

interface TabBarPlaceProps {
  ref: Ref<View>;
  covered: boolean;
  level: number;
  children: ReactNode;
}

/** The bar goes away while a sheet or dialog is open. With the messages it lies over a composer that they cover. */
function TabBarPlace({ ref, covered, level, children }: TabBarPlaceProps) {
  const away = useOverlayOpen();
  const innerPage = useInnerPage();
  const untouchable = covered || away || innerPage;
  const shown = useAnimatedValue(away ? 0 : 1);
  useOnSwitch(away, () => {
    const run = away ? { toValue: 0, duration: 180 } : { toValue: 1, duration: 160 };
    Animated.timing(shown, { ...run, easing: Easing.inOut(Easing.ease), useNativeDriver: NATIVE }).start();
  });
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [12, 0] });
  return (
    <View
      ref={ref}
      {...outOfReach(untouchable)}
      style={[
        styles.tabBar,
        { zIndex: level, elevation: level, pointerEvents: untouchable ? 'none' : 'auto' },
      ]}
    >
      <Animated.View style={{ opacity: shown, transform: [{ translateY }] }}>
        <Enter index={5} from={110} spring>
          {children}
        </Enter>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  shell: { flex: 1, ...clipped },
  fill: { flex: 1 },
  scrim: { backgroundColor: '#000000' },
  tabBar: { position: 'absolute', left: 0, right: 0, bottom: 0 },
});
