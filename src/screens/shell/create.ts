import type { StoryShareCard } from '#/contract/overlays';
import type { VoicePostRecord } from '#/contract/voice';
import { Alert } from '#/lib/appAlert';
import { bump, change, patch, type ShellCore } from './core';
import { clearPendingPost, setPendingPost } from './pendingPost';

export function createStory(core: ShellCore): void {
  change(core, { shareCard: null, createFlow: 'story' });
}

/** The story lies over the page that the post was shared from. */
export function shareToStory(core: ShellCore, shareCard: StoryShareCard): void {
  const { nav, convo, profileUser } = core.state.get();
  change(core, { shareCard, createFlow: 'story', shareOverPages: Boolean(nav || convo || profileUser) });
}

export function closeCreateFlow(core: ShellCore): void {
  change(core, { createFlow: null, shareCard: null, shareOverPages: false });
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
  patch(core.uploads, { voiceProcessing: { id: post.id, startedAt, ...work } });
}

export function voiceProcessingDone(core: ShellCore): void {
  void clearPendingPost(core.host.session.user.user_id);
  patch(core.uploads, { voiceProcessing: null });
  bump(core, 'feedKey');
}

export function storyPostingStarted(core: ShellCore): void {
  const now = Date.now();
  patch(core.uploads, { posting: true, storyUpload: { id: now, startedAt: now, progress: 0 } });
  change(core, { tab: 'home' });
}

export function storyUploadProgressed(core: ShellCore, progress: number): void {
  const { storyUpload } = core.uploads.get();
  if (storyUpload) patch(core.uploads, { storyUpload: { ...storyUpload, progress } });
}

export function storyPosted(core: ShellCore, ok: boolean, message?: string): void {
  patch(core.uploads, { posting: false, storyUpload: null });
  bump(core, 'storyRefreshKey');
  if (!ok && core.alive) Alert.alert('Story not posted', message || 'Something went wrong. Try again.');
}
