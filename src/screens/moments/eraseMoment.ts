import { errorText } from '#/lib/errorText';
import { notifyPostDeleted } from '#/lib/posts/postEvents';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';

/** Every list that shows it takes it out. Answers whether it is gone; people are told when it isn't. */
export async function eraseMoment(token: string, id: string): Promise<boolean> {
  try {
    await social.deleteVisualPost(token, id);
  } catch (error) {
    showToast(errorText(error, 'Could not delete — try again'));
    return false;
  }
  notifyPostDeleted(id);
  return true;
}
