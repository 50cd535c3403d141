import { useEffect, useEffectEvent } from 'react';
import type { Conversation } from '#/lib/chat/conversation/types';
import { errorText } from '#/lib/errorText';
import { useCloseWithOthers } from '#/lib/overlayCount';
import { showToast } from '#/lib/toastBus';
import type { TakeEngine } from '#/lib/voice/take';

type Chat = Pick<Conversation<unknown>, 'key' | 'keepTake' | 'keptTake'>;

/**
 * A recording that its author is led away from ends, and is there again at the chat's next opening. It also waits while
 * nobody can write there, as for whoever is muted. Closing the chat throws it away.
 */
export function useKeptTake(chat: Chat, take: TakeEngine, open: boolean): void {
  function keep() {
    const recording = take.handOver();
    if (recording) chat.keepTake(recording);
  }
  useCloseWithOthers(open, (staysOpen) => staysOpen(chat.key) || keep());
  // The composer has given way to something else, or the chat to somebody else's.
  const leave = useEffectEvent(() => open && keep());
  useEffect(() => () => void leave(), []);
  useEffect(() => {
    if (!open) return take.discard();
    const kept = chat.keptTake();
    if (!kept) return;
    take.putBack(kept).then(
      (isBack) => isBack || chat.keepTake(kept),
      (error: unknown) => showToast(errorText(error)),
    );
  }, [chat, take, open]);
}
