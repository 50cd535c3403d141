import type { StoryItem } from '#/contract/stories';
import type { VoicePostRecord } from '#/contract/voice';
import { hideKeyboard } from '#/platform/keyboard';
import { Alert } from '#/lib/appAlert';
import { hasRing, type StoryOriginRect } from '#/lib/stories/avatarTap';
import { hideProfileShell, showProfileShell } from '#/lib/profileShell';
import { emitStoryActivityEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';
import { refreshMsgCount } from './badges';
import { bump, change, type ShellCore } from './core';
import { clearPendingPost, setPendingPost } from './pendingPost';
import type { Convo, Person, StoryOpenRequest } from './types';

/** The page with the name slides in first; building the profile would hold it up. */
const PROFILE_DELAY_MS = 250;
const PROFILE_UNDER_CHAT_MS = 260;
const STORY_PATIENCE_MS = 350;
const READS_MS = 900;

/** Timers of one shell. */
interface Waits {
  profile?: ReturnType<typeof setTimeout>;
  reads?: ReturnType<typeof setTimeout>;
  stories?: ReturnType<typeof setTimeout>;
}
const waits = new WeakMap<ShellCore, Waits>();

function waitsOf(core: ShellCore): Waits {
  const held = waits.get(core) ?? {};
  waits.set(core, held);
  return held;
}

/** For the shell's end. */
export function dropWaits(core: ShellCore): void {
  const { profile, reads, stories } = waitsOf(core);
  [profile, reads, stories].forEach(clearTimeout);
  hideProfileShell();
}

export function openThread(core: ShellCore, convo: Convo): void {
  change(core, { convo });
}

/** From outside the shell's pages: whatever would cover the conversation closes. */
export function openChat(core: ShellCore, convo: Convo): void {
  change(core, { profileUser: null, nav: null, convo });
}

export function closeThread(core: ShellCore): void {
  hideKeyboard();
  change(core, { convo: null });
}

export function messageFromProfile(core: ShellCore, username: string, user?: Person): void {
  if (!core.host.session.token) return;
  const peer = user ?? { username, name: username };
  change(core, { convo: { thread_id: null, fromProfile: true, user: peer } });
  setTimeout(() => closeUser(core), PROFILE_UNDER_CHAT_MS);
}

/** Several reads in a row are counted once. */
export function threadRead(core: ShellCore): void {
  const held = waitsOf(core);
  clearTimeout(held.reads);
  held.reads = setTimeout(() => {
    refreshMsgCount(core);
    bump(core, 'messagesRefreshKey');
  }, READS_MS);
}

export function requestResolved(core: ShellCore, accepted: boolean): void {
  refreshMsgCount(core);
  bump(core, 'messagesRefreshKey');
  if (accepted) bump(core, 'switchToChatsKey');
}

export function openUser(core: ShellCore, username: string): void {
  if (!username) return;
  hideKeyboard();
  if (core.state.get().profileUser) {
    change(core, { profileUser: username });
    return;
  }
  showProfileShell(username);
  const held = waitsOf(core);
  clearTimeout(held.profile);
  held.profile = setTimeout(() => change(core, { profileUser: username }), PROFILE_DELAY_MS);
}

export function closeUser(core: ShellCore): void {
  clearTimeout(waitsOf(core).profile);
  hideProfileShell();
  change(core, { profileUser: null });
}

export function profileChanged(core: ShellCore): void {
  bump(core, 'threadRefreshKey', 'messagesRefreshKey');
  refreshMsgCount(core);
}

/** A tapped avatar opens the person's stories when they come quickly, else the profile. */
export function openStoryOrProfile(
  core: ShellCore,
  username: string,
  userId: string,
  fallback: ((username: string) => void) | undefined,
  rect: StoryOriginRect | null,
): void {
  const openProfile = () => (fallback ? fallback(username) : openUser(core, username));
  const { token } = core.host.session;
  const held = waitsOf(core);
  clearTimeout(held.stories);
  held.stories = undefined;
  if (!hasRing(token, userId)) {
    openProfile();
    return;
  }
  const patience = setTimeout(() => decide(openProfile), STORY_PATIENCE_MS);
  held.stories = patience;
  // Once, and only for the latest tap: two would open the stories and the profile over one another.
  function decide(open: () => void) {
    if (held.stories !== patience || !core.alive) return;
    clearTimeout(patience);
    held.stories = undefined;
    open();
  }
  social.storyOfUser(token, username).then(
    ({ group }) => decide(group?.items.length ? () => openStoryGroup(core, { ...group, rect }) : openProfile),
    () => decide(openProfile),
  );
}

export function openStoryGroup(
  core: ShellCore,
  { items, author, rect }: Pick<StoryOpenRequest, 'items' | 'author' | 'rect'>,
): void {
  if (items.length > 0) change(core, { storyViewer: { items, author, rect, mine: false } });
}

export function openStoryViewer(core: ShellCore, storyViewer: StoryOpenRequest): void {
  change(core, { storyViewer });
}

export function storyViewerClosed(core: ShellCore): void {
  change(core, { storyViewer: null });
  bump(core, 'storyRefreshKey');
}

export function storyViewerClosedByUser(core: ShellCore): void {
  storyViewerClosed(core);
  emitStoryActivityEvent();
}

export function addToHighlight(core: ShellCore, highlightStory: StoryItem): void {
  change(core, { storyViewer: null, highlightStory });
}

export function createStory(core: ShellCore): void {
  change(core, { shareCard: null, createFlow: 'story' });
}

export function pickCreateFlow(core: ShellCore, kind: string): void {
  const flows = { voice: 'newpost', story: 'story', moment: 'newvisual' } as const;
  change(core, { createFlow: Object.hasOwn(flows, kind) ? flows[kind as keyof typeof flows] : null });
}

/** The composer has closed itself; home shows how far the server is. */
export function voicePosted(core: ShellCore, post: VoicePostRecord): void {
  change(core, { tab: 'home' });
  if (!post.media_id) {
    bump(core, 'feedKey');
    return;
  }
  const startedAt = Date.now();
  void setPendingPost(core.host.session.user.user_id, { id: post.id, startedAt });
  const work = { stage: 'queued', progress: 0, elapsedSeconds: 0, done: false };
  change(core, { voiceProcessing: { id: post.id, startedAt, ...work } });
}

export function voiceProcessingDone(core: ShellCore): void {
  void clearPendingPost(core.host.session.user.user_id);
  change(core, { voiceProcessing: null });
  bump(core, 'feedKey');
}

export function storyPostingStarted(core: ShellCore): void {
  const now = Date.now();
  change(core, { posting: true, storyUpload: { id: now, startedAt: now, progress: 0 }, tab: 'home' });
}

export function storyUploadProgressed(core: ShellCore, progress: number): void {
  const { storyUpload } = core.state.get();
  if (storyUpload) change(core, { storyUpload: { ...storyUpload, progress } });
}

export function storyPosted(core: ShellCore, ok: boolean, message?: string): void {
  change(core, { posting: false, storyUpload: null });
  bump(core, 'storyRefreshKey');
  if (!ok && core.alive) Alert.alert('Story not posted', message || 'Something went wrong. Try again.');
}
