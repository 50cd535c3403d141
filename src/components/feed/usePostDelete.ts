import { useEffect, useEffectEvent, useState, type RefObject } from 'react';
import type { View } from 'react-native';
import { measureInFrame, type ScreenRect } from '../measure';
import { holdPostDeleted, notifyPostDeleted } from '#/lib/posts/postEvents';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';

interface Options {
  id: string;
  token: string | null | undefined;
  /** What falls to pieces: the post's card or page. */
  view: RefObject<View | null>;
  /** A voice post's call when absent. */
  send?: (token: string, id: string) => Promise<unknown>;
  onStart?: () => void;
  onDeleted?: (id: string) => void;
}

interface Deletion {
  /** null when the server has agreed. */
  refused: Promise<Error | null>;
  letGo: () => void;
}

const settled = new WeakSet<Deletion>();

/** The request and the fall run side by side; what came of it counts when both are over. */
export function usePostDelete({ id, token, view, send = social.deletePost, onStart, onDeleted }: Options) {
  const [rect, setRect] = useState<ScreenRect | null>(null);
  const [deletion, setDeletion] = useState<Deletion | null>(null);

  async function start() {
    if (!token || deletion) return;
    onStart?.();
    const letGo = holdPostDeleted(id);
    const refused = send(token, id).then(
      () => null,
      (error: unknown) => (error instanceof Error ? error : new Error()),
    );
    const run = { refused, letGo };
    setDeletion(run);
    const place = await measureInFrame(view.current);
    if (place) setRect(place);
    else await settle(run);
  }

  async function settle(run: Deletion) {
    if (settled.has(run)) return;
    settled.add(run);
    const { refused, letGo } = run;
    const error = await refused;
    if (error) {
      letGo();
      setRect(null);
      setDeletion(null);
      showToast(error.message || 'Could not delete — try again');
      return;
    }
    onDeleted?.(id);
    notifyPostDeleted(id);
    letGo();
    showToast('Post deleted');
  }

  // A list may take the card away before its pieces have fallen.
  const leave = useEffectEvent(() => deletion && void settle(deletion));
  useEffect(() => () => void leave(), []);

  return {
    /** True from the user's "yes" on, unless the server refuses. */
    deleting: deletion !== null,
    /** Where it stood, while the pieces fall. */
    rect,
    start: () => void start(),
    /** The pieces have fallen. */
    finish: () => void (deletion && settle(deletion)),
  };
}
