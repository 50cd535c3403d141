import type { DmMessage } from '#/contract/chat';
import { cutText, shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import { written } from '#/shared/written';
import { errorText } from '../../errorText';
import { insist, NoAnswer } from '../../insist';
import { showToast } from '../../toastBus';
import { change, changeRow, fillField, setEdit, setField, sinceReturned, writeCache } from './core';
import type { ChatCore, Edit } from './core';
import { tellAuthor } from './tell';

const TOLD_UNITS = 30;

const waits = (edit?: Edit): edit is Edit => edit?.state === 'failed' || edit?.state === 'refused';

/** The field is for the new words of a message: for those that wait, if there are some. What stood there is put aside. */
export function beginEdit<Head>(core: ChatCore<Head>, { id, text }: Pick<DmMessage, 'id' | 'text'>): void {
  if (core.shown.get().editing) dropTarget(core);
  core.before = { text: sinceReturned(core), replyTo: core.shown.get().replyTo };
  change(core, { replyTo: null, editing: { id, text } });
  const left = core.edits.get().get(id);
  if (waits(left)) setEdit(core, id, { ...left, state: 'returned' });
  setField(core, waits(left) ? left.words : text);
}

/** Neither answers nor edits any more. After an edit the field has again what was put aside. */
export function dropTarget<Head>(core: ChatCore<Head>): void {
  const { editing } = core.shown.get();
  const { text = '', replyTo = null } = core.before ?? {};
  core.before = null;
  change(core, { replyTo, editing: null });
  if (!editing) return;
  fillField(core, text);
  if (core.edits.get().get(editing.id)?.state === 'returned') setEdit(core, editing.id, null);
}

/** Answers whether a message was being edited: the text then belongs to it. */
export function saveEdit<Head>(core: ChatCore<Head>, typed: string, reload: () => void): boolean {
  const { editing, rows } = core.shown.get();
  if (!editing) return false;
  dropTarget(core);
  const { id } = editing;
  // A chat that was left meanwhile may not hold the message yet.
  const text = rows.find((row) => row.id === id)?.text ?? editing.text;
  const words = cutText(written(typed), core.adapter.rules.textUnits);
  const before = core.edits.get().get(id);
  const isUnderWay = before?.state === 'sending';
  if (words && words !== text)
    setEdit(core, id, { text: isUnderWay ? before.text : text, words, state: 'sending' });
  else if (words && waits(before)) setEdit(core, id, null);
  if (!isUnderWay) void send(core, id, reload);
  return true;
}

/** One change at a time: a slow one must not win over the next. */
async function send<Head>(core: ChatCore<Head>, id: string, reload: () => void): Promise<void> {
  const current = () => core.edits.get().get(id);
  const edit = current();
  if (edit?.state !== 'sending') return;
  const { text, words } = edit;
  const isNewest = () => current() === edit;
  try {
    await insist(async () => core.adapter.edit?.(id, words), isNewest);
    const newer = isNewest() ? undefined : current();
    changeRow(core, id, { text: words, editedAt: Date.now() });
    setEdit(core, id, newer ? { ...newer, text: words } : null);
    writeCache(core);
  } catch (error) {
    if (isNewest()) {
      // What the server refused, such as a change to a message that is gone, would be refused again.
      setEdit(core, id, { ...edit, state: error instanceof NoAnswer ? 'failed' : 'refused' });
      offerEdits(core);
      const about = (chat: string) =>
        `Couldn't change “${shorten(gifPreviewText(text), TOLD_UNITS)}” in your chat with ${chat}`;
      if (waits(current())) tellAuthor(core, about, () => waits(current()));
      else showToast(errorText(error));
      reload();
    }
  }
  return send(core, id, reload);
}

/** Words that failed stand in the field again. If it is in use, they wait for the next opening, which puts that aside. */
export function offerEdits<Head>(core: ChatCore<Head>, isOpening = false): void {
  const { editing, replyTo } = core.shown.get();
  if (core.opens === 0 || editing) return;
  const isFree = !core.typed && !replyTo;
  for (const [id, { text, words, state }] of core.edits.get()) {
    if (state === 'failed' && (isFree || isOpening)) return beginEdit(core, { id, text });
    if (state !== 'refused' || !isFree) continue;
    setEdit(core, id, null);
    return setField(core, words);
  }
}

/** The server has these messages: what it took although its answer was lost, or the app ended, needn't be sent again. */
export function dropSaved<Head>(core: ChatCore<Head>, messages: Pick<DmMessage, 'id' | 'text'>[]): void {
  for (const { id, text } of messages) {
    const edit = core.edits.get().get(id);
    if (edit?.state === 'sending') continue;
    if (edit?.words === text) setEdit(core, id, null);
    const { editing } = core.shown.get();
    const isInField = editing?.id === id && editing.text !== text && core.typed === text;
    if (!isInField || waits(edit)) continue;
    dropTarget(core);
    offerEdits(core);
  }
}
