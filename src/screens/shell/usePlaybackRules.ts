import { useEffect } from 'react';
import { useStore } from '#/lib/store';
import { setFeedSuspended, stopActivePlayback } from '#/lib/voice/audio';
import { holdMic } from '#/lib/voice/micLock';
import type { ShellCore, ShellState } from './core';
import { setTabState } from './tabState';

const TAB_CHANGE_MS = 500;
const COVER_MS = 450;

/** What plays stops when something comes over it; only the uncovered reel may play a feed's sound. */
export function usePlaybackRules(core: ShellCore, state: ShellState): void {
  const { tab, nav, convo, profileUser, profileSettled, storyViewer, createFlow } = state;
  const inCall = useStore(core.calls, ({ directCall, groupCall }) => Boolean(directCall || groupCall));
  const peer = convo?.user.user_id;
  useEffect(() => () => stopActivePlayback(TAB_CHANGE_MS), [tab]);
  useEffect(() => (nav ? stopActivePlayback() : undefined), [nav]);
  const storyOpen = storyViewer !== null;
  const profileOpen = profileUser !== null;
  useEffect(() => (profileOpen ? stopActivePlayback(COVER_MS) : undefined), [profileOpen]);
  useEffect(() => (peer ? stopActivePlayback() : undefined), [peer]);

  useEffect(() => {
    if (!inCall) return undefined;
    // A story beneath learns first that it is covered, and keeps the place of its voice.
    stopActivePlayback(COVER_MS);
    // As during a recording: videos rest, too, which nobody could stop beneath the call.
    return holdMic(() => undefined);
  }, [inCall]);

  const creates = createFlow !== null;
  // The choice of what to create is a small sheet.
  const composes = creates && createFlow !== 'create';
  useEffect(() => (composes ? stopActivePlayback() : undefined), [composes]);
  const covered = profileOpen || convo !== null || nav !== null || storyOpen || composes || inCall;
  useEffect(() => setFeedSuspended(tab !== 'feed' || covered), [tab, covered]);

  // Told last: a tab that starts to play must find the feed's sound allowed.
  const clear = !nav && !convo && !(profileOpen && profileSettled);
  useEffect(() => {
    const visible = clear && !storyOpen && !inCall;
    setTabState('home', { visible, tabOn: tab === 'home' });
    setTabState('feed', { visible: visible && !composes, tabOn: tab === 'feed' });
    setTabState('profile', { visible: visible && !composes, tabOn: tab === 'profile' });
    const momentsOn = tab === 'feeds';
    setTabState('feeds', {
      visible: visible && momentsOn && !creates,
      tabOn: momentsOn,
    });
  }, [tab, clear, storyOpen, creates, composes, inCall]);
}
