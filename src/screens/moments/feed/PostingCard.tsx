import { useEffect, useEffectEvent } from 'react';
import { PostingFailure } from '#/components/feed/PostingFailure';
import { PostingProgressCard } from '#/components/feed/PostingProgressCard';
import type { MomentPost } from '#/contract/moments';
import {
  clearVisualPost,
  discardVisualPost,
  getVisualPosting,
  isWholeWanted,
  retryVisualPost,
  shareVideoWhole,
  useVisualPosting,
} from '#/lib/posting/visualPosting';
import { Alert } from '#/lib/appAlert';
import { showToast } from '#/lib/toastBus';

interface Props {
  onPosted: (post: MomentPost) => void;
  /** It got stuck. Its author may have scrolled on, and while the list is on show nothing else tells them. */
  onStuck: () => void;
}

/** The Moment that is on its way. */
export function PostingCard({ onPosted, onStuck }: Props) {
  const job = useVisualPosting();
  const isStuck = Boolean(job?.error);
  const tell = useEffectEvent(onStuck);
  useEffect(() => {
    if (isStuck) tell();
  }, [isStuck]);
  if (!job) return null;
  const { id, error, post } = job;
  function finish() {
    // The next Moment may be on its way already.
    if (getVisualPosting()?.id === id) clearVisualPost();
    if (!post) return;
    onPosted(post);
    if (post.audience === 'followers')
      showToast('Posted — your account is private, so only your followers see it', 3_200);
  }
  return (
    <>
      <PostingProgressCard key={id} {...job} stuck={error !== null} onFinished={finish} />
      {error && (
        <PostingFailure
          error={error}
          instead={isWholeWanted(error) ? { text: 'Share whole', onPress: askForWhole } : undefined}
          onRetry={retryVisualPost}
          onDiscard={discardVisualPost}
        />
      )}
    </>
  );
}

function askForWhole() {
  Alert.alert(
    'Share the whole video?',
    'Everybody sees and hears what you cut away or silenced. Your caption and tags stay.',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Share whole', onPress: shareVideoWhole },
    ],
  );
}
