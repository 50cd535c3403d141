import { useEffect, useRef, useState } from 'react';
import type { UserNote } from '#/contract/notes';
import { directChat } from '#/lib/chat/conversation/open';
import { errorText } from '#/lib/errorText';
import { NoAnswer } from '#/lib/insist';
import { showToast } from '#/lib/toastBus';
import { useWriting } from '#/lib/useWriting';
import { written } from '#/shared/written';

/** How long "Sent" is read before the note closes. */
const CLOSE_AFTER_MS = 500;

interface Rules {
  open: boolean;
  note: UserNote;
  token: string;
  /** Who answers. */
  me: string;
  onClose: () => void;
  onReplied: () => void;
}

/** An answer to a note, as a message to its author. Without an answer from the server it waits in their chat. */
export function useNoteReply({ open, note, token, me, onClose, onReplied }: Rules) {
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

  async function answer() {
    if (!ready) return;
    setSending(true);
    const { kind, author } = note;
    const note_reply = { k: kind, t: kind === 'voice' ? '' : note.text, by: author.username };
    const chat = directChat({ token, username: me }, { thread_id: null, user: author });
    let isHere = true;
    const isWatched = () => (isHere = isShown.current);
    /** Its author may have written on meanwhile, also in this popup opened again: then it isn't done yet. */
    const end = () => {
      const isDone = written(writing.get()) === words;
      if (isDone) setText('');
      return isDone;
    };
    try {
      await chat.share({ kind: 'text', text: words, note_reply, isWatched });
      const isDone = end();
      onReplied();
      if (!isShown.current) return;
      setStatus('Sent');
      if (isDone) closing.current = setTimeout(onClose, CLOSE_AFTER_MS);
    } catch (error) {
      const isRefused = !(error instanceof NoAnswer);
      if (isRefused && isHere) return setStatus(errorText(error, 'Could not send — try again'));
      end();
      // The chat has told of it.
      if (isRefused) return;
      const news = `Not sent yet. Your reply waits in the chat with @${author.username}`;
      setStatus(news);
      if (!isShown.current) showToast(news);
    } finally {
      setSending(false);
    }
  }

  /** Whoever writes on has more to say: the note stays. */
  function write(next: string) {
    clearTimeout(closing.current);
    setText(next);
  }

  return { text, write, status, sending, ready, send: () => void answer() };
}
