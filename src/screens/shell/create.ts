import type { StoryShareCard } from '#/contract/overlays';
import type { VoicePostRecord } from '#/contract/voice';
import { Alert, raiseAlert } from '#/lib/appAlert';
import { askedNow } from '#/lib/asked';
import { leadElsewhere } from '#/lib/overlayCount';
import { storyPosting } from '#/lib/posting/storyPosting';
import {
  getVisualPosting,
  isWholeWanted,
  onVisualPosting,
  retryVisualPost,
  type VisualPostJob,
} from '#/lib/posting/visualPosting';
import { voiceProcessing, voiceProcessingSeen, voicePublished } from '#/lib/posting/voicePosting';
import { notePosts } from '#/lib/posts/marks';
import { notifyVoicePublished } from '#/lib/posts/postEvents';
import { announce, showToast } from '#/lib/toastBus';
import { isComposing } from '#/lib/unsavedWork';
import { toPostView } from '#/social';
import { bump, change, type ShellCore } from './core';

export function createStory(core: ShellCore): void {
  change(core, { shareCard: null, createFlow: 'story' });
}

/** The story lies over the page that the post was shared from; a sheet or post that is open there would cover it. */
export function shareToStory(core: ShellCore, shareCard: StoryShareCard): void {
  const begin = () => {
    const { nav, convo, profileUser } = core.state.get();
    leadElsewhere(() => true);
    change(core, { shareCard, createFlow: 'story', shareOverPages: Boolean(nav || convo || profileUser) });
  };
  const before = core.state.get().shareCard;
  // A banner may have led here from a composer, which waits beneath. A story of the same post goes on as it was.
  if (!isComposing() || before?.post_id === shareCard.post_id) return begin();
  Alert.alert('Add to your story?', 'What you had begun to make would be lost.', [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Add to story', style: 'destructive', onPress: begin },
  ]);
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
  if (post.media_id) voicePublished(core.host.session.user.user_id, post.id);
  else notePosts([toPostView(post)], askedNow()).forEach(notifyVoicePublished);
}

export function voiceProcessingDone(core: ShellCore): void {
  // The card of an earlier post may have finished after a newer one took its place.
  if (voiceProcessing.get()?.done) voiceProcessingSeen(core.host.session.user.user_id);
}

/** Loads the stories when the user's own is published, and says when it isn't. Answers the function that ends it. */
export function followStoryPosting(core: ShellCore): () => void {
  let failure = storyPosting.get()?.error;
  let closeAlert = () => {};
  function look() {
    const job = storyPosting.get();
    const isNews = job?.error !== failure;
    failure = job?.error;
    // Perhaps only the answer was lost, and the story is out: then there is nothing to try again.
    if (isNews) closeAlert();
    if (job?.done) {
      storyPosting.clear();
      if (job.hasFailed) showToast('Story posted');
      else announce('Story posted');
      bump(core, 'storyRefreshKey');
    } else if (failure && isNews) {
      closeAlert = raiseAlert('Story not posted', failure, [
        { text: 'Not now', style: 'cancel' },
        { text: 'Try again', onPress: storyPosting.retry },
      ]);
    }
  }
  // The story may have been published while its author was in another account.
  look();
  const stop = storyPosting.subscribe(look);
  return () => {
    stop();
    // Over another account's app it would try nothing again. The story stands on its author's home.
    closeAlert();
  };
}

/** Failed Moments whose authors have answered: they aren't told again when they come back to their account. */
const answered = new WeakSet<VisualPostJob>();

/** Says that a Moment isn't out, unless its author sees it in the list of Moments. Answers the function that ends it. */
export function followMomentPosting(core: ShellCore): () => void {
  let failure: string | null | undefined;
  let closeAlert = () => {};
  function look() {
    const job = getVisualPosting();
    if (job?.error === failure) return;
    failure = job?.error;
    closeAlert();
    const { tab, nav, convo, profileUser, createFlow } = core.state.get();
    const isSeen = tab === 'feeds' && !nav && !convo && !profileUser && !createFlow;
    if (!job || !failure || isSeen || answered.has(job)) return;
    const onPress = () => void answered.add(job);
    const later = { text: 'Not now', style: 'cancel', onPress } as const;
    const again = { text: 'Try again', onPress: retryVisualPost };
    // Where the same try would fail again, the list has the other way out.
    const buttons = isWholeWanted(failure) ? [{ text: 'OK', onPress }] : [later, again];
    closeAlert = raiseAlert('Moment not posted', failure, buttons);
  }
  // It may have failed while its author was in another account.
  look();
  const stop = onVisualPosting(look);
  return () => {
    stop();
    closeAlert();
  };
}
