import { type RefObject, useState } from 'react';
import type { View } from 'react-native';
import { measureInFrame, type ScreenRect } from '#/components/measure';
import { notifyPostDeleted } from '#/lib/postEvents';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';

interface ReelDelete {
  /** From the user's word on, until the server refuses. */
  deleting: boolean;
  /** The page while it breaks into pieces. */
  rect: ScreenRect | null;
  start: () => Promise<void>;
  /** The pieces have fallen. */
  finish: () => Promise<void>;
}

/** Deletes a post while its page falls apart; the page is whole again when the server refuses. */
export function useReelDelete(
  { id, token }: { id: string; token: string },
  page: RefObject<View | null>,
  onDeleted: (postId: string) => void,
): ReelDelete {
  const [rect, setRect] = useState<ScreenRect | null>(null);
  const [answer, setAnswer] = useState<Promise<Error | null> | null>(null);

  async function settle(refused: Promise<Error | null> | null) {
    const error = await refused;
    if (error) {
      setRect(null);
      setAnswer(null);
      showToast(error.message || 'Could not delete — try again');
      return;
    }
    onDeleted(id);
    notifyPostDeleted(id);
    showToast('Post deleted');
  }
  return {
    deleting: answer !== null,
    rect,
    async start() {
      const refused = social.deletePost(token, id).then(
        () => null,
        (error: unknown) => (error instanceof Error ? error : new Error()),
      );
      setAnswer(refused);
      const measured = await measureInFrame(page.current);
      if (measured) setRect(measured);
      else await settle(refused);
    },
    finish: () => settle(answer),
  };
}
