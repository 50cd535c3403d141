import { useEffect, useRef, useState } from 'react';
import { DEFAULT_NOTE_SCENE } from '#/art/notes/catalogue';
import type { UserNote } from '#/contract/notes';
import { errorText } from '#/lib/errorText';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { useWriting } from '#/lib/useWriting';
import { useTake } from '#/lib/voice/useTake';
import { uploadMedia } from '#/media';
import { cutText } from '#/shared/cutText';
import { social } from '#/social';

export const TEXT_LIMIT = 80;
export const VOICE_LIMIT = 60;

interface Rules {
  open: boolean;
  token: string;
  current: UserNote | null;
  onClose: () => void;
  onSaved: () => void;
}

/** The note that is being made in one opening of the composer. */
export function useNoteDraft({ open, token, current, onClose, onSaved }: Rules) {
  const [draft, setDraft, { drop }] = useWriting(open, `note ${token}`, () => ({
    mode: current?.kind ?? 'text',
    text: current?.kind === 'text' ? current.text : '',
    bg: current?.bg || DEFAULT_NOTE_SCENE,
    font: current?.font || 'default',
  }));
  const change = (changes: Partial<typeof draft>) => setDraft((now) => ({ ...now, ...changes }));
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const engine = useTake({ longest: VOICE_LIMIT, count: Math.floor });
  const recorded = useStore(engine.state);

  /** When the server answers, the user may have closed this popup and opened the next one. */
  const isShown = useRef(open);
  useEffect(() => {
    isShown.current = open;
    if (!open) engine.release();
    return () => {
      isShown.current = false;
    };
  }, [engine, open]);

  const { mode, text, bg, font } = draft;
  const ready = mode === 'text' ? text.trim() !== '' : recorded.phase === 'take';

  async function send(what: () => Promise<unknown>, failure: string) {
    // The popup still shrinks when the second tap of a double tap comes.
    if (busy || !isShown.current) return;
    setBusy(true);
    setError('');
    try {
      await what();
      drop();
      onSaved();
      if (isShown.current) onClose();
    } catch (reason) {
      if (isShown.current) setError(errorText(reason, failure));
      else showToast(failure);
    } finally {
      setBusy(false);
    }
  }

  return {
    draft,
    change,
    write: (next: string) => change({ text: cutText(next, TEXT_LIMIT) }),
    engine,
    recorded,
    busy,
    ready,
    message: error || recorded.message,
    save() {
      if (!ready) return;
      const set = async () => {
        if (mode === 'text') return social.noteSet(token, { text: text.trim(), bg, font });
        const { media_id } = await engine.send((take) => uploadMedia(token, { ...take, type: 'audio' }));
        return social.noteSet(token, { kind: 'voice', media_id, duration_s: recorded.seconds, bg });
      };
      void send(set, 'Could not save your note');
    },
    remove: () => void send(() => social.noteClear(token), 'Could not delete your note'),
  };
}

export type NoteDraft = ReturnType<typeof useNoteDraft>;
