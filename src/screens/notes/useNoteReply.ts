import { useEffect, useRef, useState } from 'react';
import type { UserNote } from '#/contract/notes';
import { errorText } from '#/lib/errorText';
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
  const [text, setText] = useState('');
  const [sending, setSending] = useState(false);
  const [status, setStatus] = useState('');

  /** Whoever closes the popup meanwhile may have opened the next one when the answer comes. */
  const isShown = useRef(open);
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    isShown.current = open;
    return () => {
      isShown.current = false;
      clearTimeout(closing.current);
    };
  }, [open]);

  const words = text.trim();
  const ready = words !== '' && !sending && token !== '';

  async function send() {
    if (!ready) return;
    setSending(true);
    const { kind, author } = note;
    const note_ctx = { k: kind, t: kind === 'voice' ? '' : note.text, by: author.username };
    try {
      await social.dmSend(token, { username: author.username, text: words, note_reply: true, note_ctx });
      onReplied();
      if (!isShown.current) return;
      setText('');
      setStatus('Sent');
      closing.current = setTimeout(onClose, CLOSE_AFTER_MS);
    } catch (error) {
      setStatus(errorText(error, 'Could not send — try again'));
    } finally {
      setSending(false);
    }
  }

  return { text, write: setText, status, sending, ready, send: () => void send() };
}
