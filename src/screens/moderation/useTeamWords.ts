import { useRef, useState } from 'react';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { useWriting } from '#/lib/useWriting';
import { uploadShots } from './shots/useShots';

/**
 * Words for the team, as in `useWriting`. Whoever closes the page while they are being sent finds them at its next opening,
 * should that fail.
 */
export function useTeamWords(open: boolean, about: string, token: string) {
  const isSending = useRef(false);
  const [stays] = useState(() => () => isSending.current);
  const [text, write, writing] = useWriting(open, about, '', stays);
  return {
    text,
    write,
    /** Uploads the screenshots first. */
    async send(
      says: string,
      shots: readonly PickedAsset[],
      call: (shots: string[], clientId: string) => Promise<unknown>,
    ): Promise<void> {
      isSending.current = true;
      try {
        const ids = await uploadShots(token, shots);
        await writing.send(says, (clientId) => call(ids, clientId));
        // The page may have been opened again meanwhile, and show them.
        if (writing.get() === text) write('');
        writing.drop();
      } finally {
        isSending.current = false;
      }
    },
  };
}
