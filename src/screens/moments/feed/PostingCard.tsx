import { PostingFailure } from '#/components/feed/PostingFailure';
import { PostingProgressCard } from '#/components/feed/PostingProgressCard';
import type { MomentPost } from '#/contract/moments';
import {
  clearVisualPost,
  discardVisualPost,
  isWholeWanted,
  retryVisualPost,
  shareVideoWhole,
  useVisualPosting,
} from '#/lib/posting/visualPosting';
import { Alert } from '#/lib/appAlert';
import { showToast } from '#/lib/toastBus';

/** The Moment that is on its way. */
export function PostingCard({ onPosted }: { onPosted: (post: MomentPost) => void }) {
  const job = useVisualPosting();
  if (!job) return null;
  const { id, error, post } = job;
  function finish() {
    clearVisualPost();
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
