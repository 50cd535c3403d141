import { useRef, useState, type RefObject } from 'react';
import type { View } from 'react-native';
import { measureInFrame, type ScreenRect } from '#/components/measure';
import { notifyPostDeleted } from '#/lib/postEvents';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';

interface Options {
  id: string;
  token: string | null | undefined;
  card: RefObject<View | null>;
  onStart: () => void;
  onDeleted?: (id: string) => void;
}

/** The request and the card's fall run side by side; what came of it counts when both are over. */
export function useCardDelete({ id, token, card, onStart, onDeleted }: Options) {
  const [rect, setRect] = useState<ScreenRect | null>(null);
  const request = useRef<Promise<Error | null> | null>(null);

  async function start() {
    if (!token || request.current) return;
    onStart();
    request.current = social.deletePost(token, id).then(
      () => null,
      (error: Error) => error,
    );
    const place = await measureInFrame(card.current);
    if (place) setRect(place);
    else await finish();
  }

  async function finish() {
    const error = await request.current;
    request.current = null;
    if (!error) {
      onDeleted?.(id);
      notifyPostDeleted(id);
      showToast('Post deleted');
      return;
    }
    setRect(null);
    showToast(error.message || 'Could not delete — try again');
  }

  return { rect, start: () => void start(), finish: () => void finish() };
}
