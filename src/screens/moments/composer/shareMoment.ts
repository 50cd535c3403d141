import type { StoredPiece } from '#/contract/overlays';
import { Alert } from '#/lib/appAlert';
import { discardVisualPost, getVisualPosting, startVisualPost } from '#/lib/posting/visualPosting';
import { showToast } from '#/lib/toastBus';
import { hideKeyboard } from '#/platform/keyboard';
import { written } from '#/shared/written';
import { editToSend, tagsToSend, type TagEntry } from './momentDraft';
import type { Media } from './useMedia';

interface Moment {
  token: string;
  media: Media | null;
  caption: string;
  tags: TagEntry;
  /** Seconds, of the video and of what is kept of it. */
  duration: number;
  total: number;
  cut: StoredPiece[] | null;
}

interface Answers {
  onError: (text: string) => void;
  onStarted: () => void;
}

const NO_CAPTION = 'Write a caption to share your moment';

/** Hands a finished Moment over, unless something is missing or an earlier one would be lost. */
export function shareMoment(moment: Moment, answers: Answers): void {
  if (!moment.media) return showToast('Choose a photo or video first');
  const caption = written(moment.caption);
  if (caption === '') {
    answers.onError(NO_CAPTION);
    return showToast(NO_CAPTION);
  }
  hideKeyboard();
  const earlier = getVisualPosting();
  const start = () => begin({ ...moment, caption }, moment.media!, answers);
  function discardAndStart() {
    discardVisualPost();
    start();
  }
  if (!earlier || earlier.done) return start();
  if (!earlier.error) return showToast('Your last Moment is still posting');
  Alert.alert(
    'Discard your last Moment?',
    'It could not be posted and still waits for another try. Sharing this one discards it.',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Discard and share', style: 'destructive', onPress: discardAndStart },
    ],
  );
}

function begin({ token, caption, tags, duration, total, cut }: Moment, media: Media, answers: Answers): void {
  const { asset, kind, look, silent } = media;
  const isVideo = kind === 'video';
  try {
    startVisualPost({
      token,
      asset,
      kind,
      caption,
      tags: tagsToSend(caption, tags),
      duration_s: isVideo ? Math.max(1, Math.round(total)) : 0,
      whole_s: isVideo ? Math.max(1, Math.round(duration)) : 0,
      edit: isVideo ? editToSend(look, { cut, silent, duration }) : look,
    });
  } catch (error) {
    console.warn('a Moment could not be started', error);
    return showToast('Could not start posting — try again');
  }
  answers.onStarted();
}
