import { useEffect, useRef, useState } from 'react';
import type { UserNote } from '#/contract/notes';
import { errorText } from '#/lib/errorText';
import { showToast } from '#/lib/toastBus';
import { useWriting } from '#/lib/useWriting';
import { written } from '#/shared/written';
import { social } from '#/social';

/** How long "Sent" is read before the note closes. */
const CLOSE_AFTER_MS = 500;

interface Rules {
  open: boolean;
  note: UserNote;
  token: string;
  onClose: () => void;
  onReplied: () => void;
}

/** An answer to a note, as a message to its author. */
export function useNoteReply({ open, note, token, onClose, onReplied }: Rules) {
  const [text, setText, writing] = useWriting(open, `note reply ${token} ${note.author.user_id}`, '');
  const [sending, setSending] = useState(false);
  const [status, setStatus] = useState('');

  /** When the server answers, the user may have closed this popup and opened the next one. */
  const isShown = useRef(open);
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    isShown.current = open;
    return () => {
      isShown.current = false;
      clearTimeout(closing.current);
    };
  }, [open]);

  const words = written(text);
  const ready = words !== '' && !sending && token !== '';

  async function send() {
    if (!ready) return;
    setSending(true);
    const { kind, author } = note;
    const note_ctx = { k: kind, t: kind === 'voice' ? '' : note.text, by: author.username };
    const { username, user_id } = author;
    const reply = { username, user_id, text: words, note_reply: true, note_ctx };
    try {
      await writing.send(
        `${note.id} ${words}`,
        (client_id) => social.dmSend(token, { ...reply, client_id }),
        ({ message }) => social.dmEdit(token, message.id, words),
      );
      writing.drop();
      onReplied();
      // Its author may have written on meanwhile, also in this popup opened again: then it isn't done yet.
      const isDone = written(writing.get()) === words;
      if (isDone) setText('');
      if (!isShown.current) return;
      setStatus('Sent');
      if (isDone) closing.current = setTimeout(onClose, CLOSE_AFTER_MS);
    } catch (error) {
      setStatus(errorText(error, 'Could not send — try again'));
      if (!isShown.current) showToast(`Couldn't send your reply to @${author.username}`);
    } finally {
      setSending(false);
    }
  }

  return { text, write: setText, status, sending, ready, send: () => void send() };
}
