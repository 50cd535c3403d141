import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { DEFAULT_NOTE_SCENE } from '#/art/notes/catalogue';
import type { Body } from '#/contract';
import type { UserNote } from '#/contract/notes';
import { accountInForce } from '#/lib/accountInForce';
import { errorText } from '#/lib/errorText';
import { NoAnswer } from '#/lib/insist';
import { CANCELLED, takeBackGivenUp } from '#/lib/posting/publication';
import { newSharedNote, sharedNotes, type SharedNote } from '#/lib/posting/sharedNotes';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { useWriting } from '#/lib/useWriting';
import type { Outgoing } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { uploadMedia } from '#/media';
import { dropTake } from '#/platform/recorder';
import { cutText } from '#/shared/cutText';
import { written } from '#/shared/written';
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

type NewNote = Partial<Body<'/notes/set'>>;

interface Draft {
  /** The note that its words began with: the one to delete, also when the list shows another one by now. */
  about: UserNote | null;
  mode: UserNote['kind'];
  text: string;
  bg: string;
  font: string;
  /** A recording that no composer holds right now. */
  voice: Outgoing | null;
  /** What was shared without an answer: the server may have it. */
  sent: SharedNote | null;
  /** What is on its way to the server: a note, or the wish to delete one. */
  request: symbol | null;
  /** It is saved or deleted: no composer needs to stay open for it. */
  isDone: boolean;
}

/**
 * The author has closed the composer. The next opening shows what is still on its way, and what has failed since. A change
 * may have taken the place of the note before: then it stays, or there would be none.
 */
function giveUp({ voice, sent, request }: Draft): boolean {
  if (request) return true;
  if (!sent?.isUpdate) sent?.sending.giveUp();
  void voice?.file.then(dropTake, () => undefined);
  return false;
}

/** The note that is being made in one opening of the composer. */
export function useNoteDraft({ open, token, current, onClose, onSaved }: Rules) {
  const [draft, setDraft, writing] = useWriting<Draft>(
    open,
    `note ${token}`,
    () => ({
      about: current,
      mode: current?.kind ?? 'text',
      text: current?.kind === 'text' ? current.text : '',
      bg: current?.bg || DEFAULT_NOTE_SCENE,
      font: current?.font || 'default',
      voice: null,
      sent: null,
      request: null,
      isDone: false,
    }),
    giveUp,
  );
  const change = (changes: Partial<Draft>) => setDraft((now) => ({ ...now, ...changes }));
  /** Who changes what is still being sent makes another note. */
  const edit = (changes: Partial<Draft>) => change({ ...changes, request: null });
  const [error, setError] = useState('');
  const engine = useTake({ longest: VOICE_LIMIT, count: Math.floor });
  const recorded = useStore(engine.state);
  // Why a note wasn't shared is old news by then, and would hide what the recording has to say.
  if (error && recorded.phase === 'starting') setError('');

  /** When the server answers, the user may have closed this popup and opened the next one. */
  const isShown = useRef(open);
  const enter = useEffectEvent(() => {
    isShown.current = true;
    const { voice } = draft;
    const isHere = () => isShown.current && change({ voice: null });
    if (voice) void engine.putBack(voice).then(isHere, isHere);
  });
  const leave = useEffectEvent(() => {
    isShown.current = false;
    // A microphone must not run behind a closed popup. What was said so far belongs to the words.
    const voice = engine.handOver();
    if (voice) change({ voice });
    engine.release();
  });
  useLayoutEffect(() => {
    if (!open) return undefined;
    enter();
    return () => leave();
  }, [open]);
  // The composer that sent the note may have closed since, and another one opened with the same draft.
  const close = useEffectEvent(onClose);
  useLayoutEffect(() => {
    if (open && draft.isDone) close();
  }, [open, draft.isDone]);

  const { about, mode, text, bg, font } = draft;
  const busy = draft.request !== null;
  const words = written(text);
  const ready = mode === 'text' ? words !== '' : recorded.phase === 'take';

  async function send(what: () => Promise<unknown>, failure: string) {
    // The popup still shrinks when the second tap of a double tap comes.
    if (writing.get().request || !isShown.current) return;
    const request = Symbol(failure);
    change({ request });
    setError('');
    const isCurrent = () => writing.get().request === request;
    try {
      await what();
      onSaved();
      if (!isCurrent()) return;
      writing.drop();
      change({ request: null, isDone: true });
    } catch (reason) {
      if (isCurrent()) {
        if (!isShown.current) keepWords();
        change({ request: null });
      }
      if (isShown.current) setError(errorText(reason, failure));
      else showToast(failure);
    }
  }

  /** The composer has closed, and its author is told of the failure: the next opening has the words, as a new note. */
  function keepWords() {
    if (!writing.keep()) return;
    const { sent } = writing.get();
    if (!sent?.isUpdate) sent?.sending.giveUp();
    change({ sent: null });
  }

  /** Nothing that was shared before and didn't arrive yet may take the place of what there is from now on. */
  async function endEarlier(next?: SharedNote) {
    const shared = sharedNotes(token);
    const others = shared.underWay.filter((each) => each !== next);
    // Where there is a note, one stays until the server has the next: that one ends the others.
    const isLeft = next?.isUpdate ?? false;
    if (!isLeft) for (const { sending } of others) sending.giveUp();
    shared.underWay = [...(isLeft ? others : []), ...(next ? [next] : [])];
    if (writing.get().sent !== next) change({ sent: null });
    await takeBackGivenUp(accountInForce.get() ?? '', token);
  }

  /** `says` is the same for the same note. */
  async function share(says: string, make: () => Promise<NewNote>) {
    const { sent } = writing.get();
    const shared = sent?.says === says ? sent : newSharedNote(says, current !== null);
    const all = sharedNotes(token);
    const isLast = () => all.underWay.at(-1) === shared;
    await endEarlier(shared);
    try {
      await shared.sending.publish(async (client_id) => {
        const note = await make();
        if (!isLast()) throw new Error(CANCELLED);
        const earlier = all.underWay.flatMap(({ id }) => (id === client_id ? [] : [id]));
        await social.noteSet(token, { ...note, client_id, earlier });
        all.lastSaved = client_id;
      });
      if (!isLast()) return;
      all.underWay = [];
      change({ sent: null });
    } catch (reason) {
      // Its author has shared or deleted a note since: nobody waits for this one.
      if (!isLast()) return;
      const isLost = reason instanceof NoAnswer;
      // What was refused would be refused again: the next try is another note.
      if (!isLost && !shared.isUpdate) shared.sending.giveUp();
      change({ sent: isLost ? shared : null });
      throw reason;
    }
  }

  return {
    draft,
    change: edit,
    write: (next: string) => edit({ text: cutText(next, TEXT_LIMIT) }),
    engine,
    recordAgain() {
      edit({ voice: null });
      void engine.start();
    },
    recorded,
    busy,
    ready,
    message: error || recorded.message,
    save() {
      if (!ready) return;
      const { take, seconds } = recorded;
      const set = () => {
        if (mode === 'text' || !take) {
          const note = { text: words, bg, font };
          return share(JSON.stringify(note), async () => note);
        }
        return share(JSON.stringify([take.uri, bg]), async () => {
          const { media_id } = await uploadMedia(token, { ...take, type: 'audio' });
          return { kind: 'voice', media_id, duration_s: seconds, bg };
        });
      };
      void send(set, 'Could not save your note');
    },
    remove() {
      // What is saved while this request waits is another note.
      const saved = sharedNotes(token).lastSaved;
      const clear = async () => {
        await endEarlier();
        await social.noteClear(token, about, saved);
      };
      void send(clear, 'Could not delete your note');
    },
  };
}

export type NoteDraft = ReturnType<typeof useNoteDraft>;
