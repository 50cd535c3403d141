import { useEffect } from 'react';
import { setAdminSession } from '#/lib/adminSession';
import { sendLeftovers } from '#/lib/chat/conversation/open';
import { drainNativeInbox } from '#/lib/chat/nativeInbox';
import { cacheIncomingDm } from '#/lib/chat/threadCache';
import { tellUnposted } from '#/lib/comments/leftComments';
import { clearMyFace } from '#/lib/myFace';
import { followLostPosts } from '#/lib/posting/lostPost';
import { followGivenUp } from '#/lib/posting/publication';
import { followVoicePosts } from '#/lib/posting/voicePosting';
import { sendBgTrace } from '#/lib/push/bgPush';
import { onMessagePush, registerForPush, registerForPushAs, setActivePushUser } from '#/lib/push/push';
import { setRestriction, useRestriction } from '#/lib/restriction';
import { shellSlots } from '#/lib/shellSlots';
import { useStore } from '#/lib/store';
import { setAvatarTapHandler } from '#/lib/stories/avatarTap';
import { setShareToStoryHandler } from '#/lib/stories/shareToStory';
import { setUpdateCallHold } from '#/lib/unsavedWork';
import { holdMic, takeMic } from '#/lib/voice/micLock';
import { onActivity } from '#/platform/appState';
import { onPageGone } from '#/platform/page';
import { social } from '#/social';
import { askOtherAccounts } from './account';
import {
  checkNotifCount,
  followMsgCount,
  refreshMsgCount,
  refreshNotifCount,
  refreshOwnLook,
  showKnownLook,
} from './badges';
import { chatOpened } from './banners';
import { endGroupCall, hangUpCall, leaveCalls } from './calls';
import { begin, type ShellCore, type ShellHost, type ShellState } from './core';
import { followMomentPosting, followStoryPosting, shareToStory } from './create';
import { dispatchPollEvent } from './dispatcher';
import { runLongPoll } from './longPoll';
import { takeTaps } from './notificationRouter';
import { openStoryOrProfile } from './stories';
import { bumpTopBarPop, setTopBar } from './topBarStore';
import { trackUsage } from './usage';
import { dropWaits } from './waits';
import { warmScreens } from './warmScreens';

const TRACE_AFTER_MS = 3000;

/** All that goes on in the background for the signed-in account; it begins anew with each token. */
export function useSessionWork(core: ShellCore, state: ShellState, host: ShellHost): void {
  const { session, accounts = [] } = host;
  const { token, user } = session;
  const userId = user.user_id;

  useEffect(() => {
    const end = begin(core);
    const leave = () => leaveCalls(core);
    const stopListening = onPageGone(leave);
    shellSlots.leaveCalls = leave;
    return () => {
      leave();
      stopListening();
      if (shellSlots.leaveCalls === leave) shellSlots.leaveCalls = null;
      end();
      dropWaits(core);
      // The next user may be no administrator, or nobody may be signed in.
      setAdminSession(null, false);
      setUpdateCallHold(false);
    };
  }, [core]);

  useEffect(() => trackUsage(() => core.host.session.token), [core]);
  useEffect(warmScreens, []);
  useEffect(() => setAdminSession(token, user.is_admin), [token, user.is_admin]);
  const restrictedUntil = user.restriction?.until;
  useEffect(() => setRestriction(core.host.session.user.restriction), [core, restrictedUntil]);
  useEffect(() => (token ? undefined : clearMyFace()), [token]);

  useEffect(() => followVoicePosts({ userId, getToken: () => core.host.session.token }), [core, userId]);
  useEffect(() => followStoryPosting(core), [core]);
  useEffect(() => followMomentPosting(core), [core]);
  useEffect(() => followGivenUp(userId, () => core.host.session.token), [core, userId]);
  useEffect(() => followLostPosts(userId, () => core.host.session.token), [core, userId]);
  useEffect(tellUnposted, []);
  useEffect(
    () => (token ? sendLeftovers({ token, username: core.host.session.user.username }) : undefined),
    [core, token],
  );

  const threadKey = useStore(core.refresh, (keys) => keys.threadRefreshKey);
  const profileKey = useStore(core.refresh, (keys) => keys.profileRefreshKey);
  useEffect(() => {
    refreshNotifCount(core);
    return core.notices.stop;
  }, [core, token]);
  useEffect(() => followMsgCount(core), [core, token]);
  useEffect(() => refreshMsgCount(core), [core, token, threadKey]);
  useEffect(() => void showKnownLook(core), [core, token]);
  useEffect(() => refreshOwnLook(core), [core, token, profileKey]);

  useEffect(() => {
    const drain = () => void drainNativeInbox(token, userId, social.dmDecryptIncoming);
    const trace = () => void sendBgTrace(token);
    drain();
    const timer = setTimeout(trace, TRACE_AFTER_MS);
    const stop = onActivity((now) => {
      if (now !== 'active') return;
      refreshMsgCount(core);
      drain();
      trace();
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [core, token, userId]);

  useEffect(() => runLongPoll(core, (event, asked) => dispatchPollEvent(core, event, asked)), [core, token]);

  useEffect(
    () =>
      onMessagePush(({ to, message, from }) => {
        if (to && to !== userId) return;
        void cacheIncomingDm(token, { message, from }, social.dmDecryptIncoming);
        refreshMsgCount(core);
      }),
    [core, token, userId],
  );
  const accountCount = accounts.length;
  useEffect(() => askOtherAccounts(core), [core, token, accountCount]);
  useEffect(() => {
    setActivePushUser(userId);
    void registerForPush(token).then((device) => {
      if (!device || !core.alive) return;
      for (const other of core.host.accounts ?? []) {
        if (other.token && other.token !== token) void registerForPushAs(other.token);
      }
    });
  }, [core, token, userId, accountCount]);

  useEffect(() => takeTaps(core), [core]);
  useEffect(() => {
    setAvatarTapHandler((...tap) => openStoryOrProfile(core, ...tap));
    return () => setAvatarTapHandler(null);
  }, [core, token]);
  useEffect(() => {
    setShareToStoryHandler((card) => shareToStory(core, card));
    return () => setShareToStoryHandler(null);
  }, [core]);

  const peer = state.convo?.user.user_id;
  useEffect(() => (peer ? chatOpened(peer) : undefined), [peer]);

  const walled = useRestriction() !== null;
  useEffect(() => {
    // Nobody could end a call, a recording or a sound beneath the wall.
    if (!walled) return undefined;
    hangUpCall(core);
    endGroupCall(core);
    takeMic();
    return holdMic(() => undefined);
  }, [core, walled]);
  const inCall = useStore(core.calls, ({ directCall, groupCall }) => Boolean(directCall || groupCall));
  useEffect(() => setUpdateCallHold(inCall), [inCall]);

  const notifCount = useStore(core.counts, (counts) => counts.notifCount);
  useEffect(() => setTopBar({ notifCount }), [notifCount]);
  const atHome = state.tab === 'home' && !state.nav;
  useEffect(() => {
    if (!atHome) return;
    bumpTopBarPop();
    checkNotifCount(core);
  }, [core, atHome]);
}
