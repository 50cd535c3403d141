import { written } from '#/shared/written';
import { accountTag } from '../../accountTag';
import { PAGE_HEADER } from '../../pageName';
import { leaveTo } from '../../sessionEnd';
import { tagOf } from '../threadCache';
import { change, fillField, setEdit, sinceReturned, type ChatCore } from './core';
import { dropSaved, offerEdits } from './edits';
import { onceGoneInSight } from './onceGoneInSight';
import { isKeptSince, ownMessages, restored, storedOwn } from './outbox';
import { draftLists, readDrafts, unsavedChangeIn, type Draft, type KeptDraft } from './storedDrafts';

const PAGE = PAGE_HEADER['X-Page'];
const SAVE_AFTER_MS = 300;

/** The session is over. Its user, the `heir`, finds the words again in their next one. */
export async function forgetDrafts(token: string, heir?: string): Promise<void> {
  const tag = accountTag(token);
  const drafts = await readDrafts(tag);
  await draftLists.forget(tag);
  void readDrafts(tag);
  const give = (nextToken: string) => {
    const next = accountTag(nextToken);
    for (const [chat, all] of Object.entries(drafts)) {
      const left = all.map((draft) => ({ ...draft, underWay: [] }));
      void draftLists.change(next, chat.replace(tag, next), (held) => [...held, ...left]);
    }
    void readDrafts(next);
  };
  if (heir) leaveTo(heir, give);
}

/** The last run may have ended right after words were sent: they go out by themselves, perhaps before the chat opens. */
restored.on((key) => {
  const sent = ownMessages(key).filter(({ kind }) => kind === 'text');
  const isSent = ({ editing, text, at }: KeptDraft) =>
    !editing && sent.some((own) => own.text === written(text) && own.created_at * 1000 >= at);
  if (sent.length === 0) return;
  void draftLists.change(tagOf(key), key, (held) =>
    held.map((draft) => (isSent(draft) ? { ...draft, text: '', replyTo: null } : draft)).filter(isWanted),
  );
});

const hasWords = ({ text, before }: Draft) => Boolean(written(text) || written(before?.text ?? ''));
const isWanted = (draft: Draft) => hasWords(draft) || draft.editing || draft.unsaved?.length;

/** Keeps what is typed in a chat through restarts, until it is sent or emptied; a change of a message until it is saved. */
export function createDraft<Head>(core: ChatCore<Head>) {
  const { key } = core.adapter;
  const tag = tagOf(key);
  /** What the disk has; null when that isn't known. */
  let stored: string | null = '';
  /** By tab that may still be there: when it stored the words that stand here, too. */
  const copied = new Map<string, number>();
  let reading: Promise<void> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let stopped = false;

  function current(): Draft {
    const { replyTo, editing } = core.shown.get();
    const text = editing ? core.typed : sinceReturned(core);
    const edits = [...core.edits.get()];
    const unsaved = edits.filter(([, { state }]) => state !== 'returned');
    return {
      text,
      replyTo,
      editing,
      before: core.before,
      unsaved: unsaved.map(([id, { state, ...words }]) => [id, { ...words, isRefused: state === 'refused' }]),
      underWay: edits.filter(([, { state }]) => state === 'sending').map(([id]) => id),
      isBack: edits.some(([, { state }]) => state === 'returned'),
    };
  }

  /** As it is stored; "" for no words. */
  function words(): string {
    const draft = current();
    return hasWords(draft) || draft.unsaved?.length ? JSON.stringify(draft) : '';
  }

  async function save(): Promise<void> {
    clearTimeout(timer);
    timer = undefined;
    await reading;
    // What was sent must be stored there before it goes here.
    await storedOwn(key);
    const now = words();
    if (stopped || now === stored) return;
    stored = null;
    const mine = now && { ...(JSON.parse(now) as Draft), at: Date.now(), page: PAGE };
    await draftLists.change(tag, key, (held) => [
      ...held.filter(({ page, at }) => page !== PAGE && copied.get(page) !== at),
      ...(mine ? [mine] : []),
    ]);
    const { [key]: held = [] } = await readDrafts(tag);
    const there = held.find(({ page }) => page === PAGE);
    if (there?.at === (mine || undefined)?.at) stored = now;
  }

  function show({ text, replyTo, editing, before, isBack }: Draft): void {
    if (editing && !written(text))
      return before ? show({ ...before, editing: null, before: null }) : undefined;
    const { editing: next, replyTo: answered } = core.shown.get();
    const isInUse = next ?? answered ?? sinceReturned(core);
    if (editing && !isInUse) {
      core.before = before;
      if (isBack) setEdit(core, editing.id, { text: editing.text, words: text, state: 'returned' });
      change(core, { editing });
      return fillField(core, text);
    }
    // Words for an older message mustn't mix with those that are being written.
    const kept = editing ? before : { text, replyTo };
    if (editing) setEdit(core, editing.id, { text: editing.text, words: text, state: 'failed' });
    if (!kept) return;
    const join = (since: string) => [kept.text, since].filter(Boolean).join('\n');
    if (next) {
      core.before = { replyTo: kept.replyTo, ...core.before, text: join(core.before?.text ?? '') };
      return;
    }
    change(core, { replyTo: answered ?? kept.replyTo });
    fillField(core, join(sinceReturned(core)));
  }

  /** `mayBeThere`: that tab may still send or empty its words, so they stay its own until they are changed here. */
  async function takeOver(from: string, mayBeThere = false): Promise<void> {
    let left: KeptDraft[] = [];
    await draftLists.change(tag, key, (held) => {
      left = held.filter(({ page }) => page === from);
      return mayBeThere ? held : held.map((each) => (each.page === from ? { ...each, page: PAGE } : each));
    });
    // The app may have ended right after they were sent.
    const sent = await Promise.all(
      left.map((draft) => !draft.editing && isKeptSince(key, written(draft.text), draft.at)),
    );
    if (left.length === 0 || stopped) return;
    const isStored = mayBeThere && words() === stored && !sent.includes(true);
    const isUntouched = !sinceReturned(core);
    for (const [index, draft] of left.entries()) {
      if (mayBeThere) copied.set(from, draft.at);
      for (const [id, { text, words, isRefused }] of draft.unsaved ?? [])
        setEdit(core, id, { text, words, state: isRefused ? 'refused' : 'failed' });
      if (hasWords(draft) && !sent[index]) show(draft);
    }
    if (core.shown.get().phase === 'loaded') dropSaved(core, core.rows);
    offerEdits(core, isUntouched);
    stored = isStored ? words() : null;
    void save();
  }

  /** The server may have taken what the last run was changing. */
  async function compareLeft(): Promise<void> {
    if (!unsavedChangeIn(key)) return;
    const { messages } = await core.adapter.load({ first: false, peek: true });
    const texts = new Map(messages.map(({ id, text }) => [id, text]));
    const compare = (draft: KeptDraft) => ({
      ...draft,
      unsaved: draft.unsaved?.filter(([id, { words }]) => texts.get(id) !== words),
    });
    dropSaved(core, messages);
    await draftLists.change(tag, key, (held) => held.map(compare).filter(isWanted));
    await readDrafts(tag);
  }

  const note = () => void (timer ??= setTimeout(() => void save(), SAVE_AFTER_MS));
  const stops = [core.shown, core.edits].map((each) => each.subscribe(note));

  /** Tabs whose words were asked for. */
  const asked = new Set<string>();
  async function read(): Promise<void> {
    const { [key]: held = [] } = await readDrafts(tag);
    const pages = held.map(({ page }) => page).filter((page) => !asked.has(page));
    for (const page of [PAGE, ...pages]) asked.add(page);
    if (pages.includes(PAGE)) await takeOver(PAGE);
    for (const page of new Set(pages)) {
      if (page === PAGE) continue;
      // Where a browser can't say whether a tab is gone, they come at once.
      void onceGoneInSight(page, () => takeOver(page))
        .then(() => takeOver(page, true))
        .catch(() => undefined);
    }
  }

  return {
    /** Brings back what was typed before the last start, and in other tabs once they are gone. */
    takeUp: () => void (reading = read().catch(() => undefined)),
    /** Lets go of changes of the last run that have arrived, also while the chat is closed. */
    compareLeft: () => void compareLeft().catch(() => undefined),
    /** Something was typed. */
    note,
    save: () => void save(),
    hasWords: () => hasWords(current()),
    isUnsaved: () => ![stored, ''].includes(words()),
    stop(): void {
      stopped = true;
      for (const stop of stops) stop();
      clearTimeout(timer);
    },
  };
}
