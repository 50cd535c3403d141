import { useEffect } from 'react';
import { setFeedSuspended, stopActivePlayback } from '#/lib/voice/audio';
import { useStore } from '#/lib/store';
import type { ShellCore, ShellState } from './core';
import { setTabState } from './tabState';

const TAB_CHANGE_MS = 500;
const PROFILE_MS = 450;

/** What plays stops when something comes over it; only the uncovered reel may play a feed's sound. */
export function usePlaybackRules(core: ShellCore, state: ShellState): void {
  const { tab, nav, convo, profileUser, profileSettled, storyViewer, createFlow } = state;
  const inCall = useStore(core.calls, ({ directCall, groupCall }) => Boolean(directCall || groupCall));
  const peer = convo?.user.user_id;
  useEffect(() => () => stopActivePlayback(TAB_CHANGE_MS), [tab]);
  useEffect(() => (nav ? stopActivePlayback() : undefined), [nav]);
  const storyOpen = storyViewer !== null;
  useEffect(() => (storyOpen ? stopActivePlayback() : undefined), [storyOpen]);
  const profileOpen = profileUser !== null;
  useEffect(() => (profileOpen ? stopActivePlayback(PROFILE_MS) : undefined), [profileOpen]);
  useEffect(() => (peer ? stopActivePlayback() : undefined), [peer]);

  useEffect(() => (inCall ? stopActivePlayback() : undefined), [inCall]);

  const creates = createFlow !== null;
  // The choice of what to create is a small sheet.
  const composes = creates && createFlow !== 'create';
  const covered = profileOpen || convo !== null || nav !== null || storyOpen || composes || inCall;
  useEffect(() => setFeedSuspended(tab !== 'feed' || covered), [tab, covered]);

  // Told last: a tab that starts to play must find the feed's sound allowed.
  const clear = !nav && !convo && !(profileOpen && profileSettled);
  useEffect(() => {
    const visible = clear && !storyOpen && !inCall;
    setTabState('home', { visible, tabOn: tab === 'home' });
    setTabState('feed', { visible: visible && !composes, tabOn: tab === 'feed' });
    const momentsOn = tab === 'feeds';
    setTabState('feeds', {
      visible: visible && momentsOn && !creates,
      tabOn: momentsOn,
    });
  }, [tab, clear, storyOpen, creates, composes, inCall]);
}
