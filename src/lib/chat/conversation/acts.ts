import type { MessageLikes } from '#/contract/chat';
import { cutText, shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import { QUOTE_LABELS } from '#/shared/quoteLabels';
import { written } from '#/shared/written';
import { errorText } from '../../errorText';
import { insist, NoAnswer } from '../../insist';
import { showToast } from '../../toastBus';
import { membersOf } from '../albums';
import { NO_LIKES, reactedLikes, toggledLikes } from '../likes';
import { chatList } from '../list/chatList';
import { endAside, putAside } from './aside';
import {
  change,
  changeRow,
  draw,
  fillField,
  setField,
  setRows,
  sinceReturned,
  writeCache,
  type ChatCore,
  type Unsaved,
} from './core';
import { tellAuthor } from './tell';
import type { ChatRow } from './types';

/** A row fades out for so long before it is gone. */
export const VANISH_TOTAL_MS = 440;

const NOT_UNSENT = "Couldn't unsend that message";
const NOT_DELETED = "Couldn't delete that message";

const TOLD_UNITS = 30;

const HELD_MS = { shown: 4_000, answered: 2_500, refused: 1_500 };

/** What the user does with messages that are there. */
export function createActs<Head>(
  core: ChatCore<Head>,
  revoke: (id: string, takeBack: (id: string) => Promise<unknown>) => void,
  reload: () => void,
  noteUnsaved: () => void,
) {
  const { adapter } = core;
  core.shown.subscribe(compareUnsaved);

  /** A menu may still hold a message as it was before the server named it. */
  const asNamed = (row: ChatRow) => (isOnWay(row) && core.rows.find(({ _key }) => _key === row.id)) || row;

  /** By message: the likes that the last tap wants, until the server has them, and the requests before that. */
  const taps = new Map<string, { next: MessageLikes; turn: Promise<void> }>();

  /** By message whose change is on its way: the text that the server has. */
  const underWay = new Map<string, string>();

  /** The new words in the field were sent before, and couldn't be saved. */
  let isBack = false;

  function showLikes(id: string, likes: MessageLikes, heldMs: number): void {
    core.likes.set(id, { likes, until: Date.now() + heldMs });
    changeRow(core, id, { likes });
  }

  async function like(
    row: ChatRow,
    next: MessageLikes,
    send: () => Promise<{ likes?: MessageLikes }>,
  ): Promise<void> {
    const { id } = row;
    const before = row.likes ?? NO_LIKES;
    const isNewest = () => taps.get(id)?.next === next;
    showLikes(id, next, HELD_MS.shown);
    // One request at a time: a slow one must not win over the next.
    const turn = (taps.get(id)?.turn ?? Promise.resolve()).then(async () => {
      if (!isNewest()) return;
      try {
        const { likes } = await insist(send, isNewest);
        if (likes && isNewest()) showLikes(id, likes, HELD_MS.answered);
      } catch {
        if (isNewest()) showLikes(id, before, HELD_MS.refused);
      }
      if (isNewest()) taps.delete(id);
    });
    taps.set(id, { next, turn });
    await turn;
  }

  /** Lets the row fade at once. When the server refuses, it comes back. */
  async function remove(row: ChatRow, send: (id: string) => Promise<unknown>): Promise<void> {
    const { id, client_id } = row;
    if (isOnWay(row)) return revoke(id, send);
    core.unsaved.delete(id);
    underWay.delete(id);
    if (core.shown.get().editing?.id === id) endEdit();
    changeRow(core, id, { vanishing: true });
    // The app may end before the server knows: the next start goes on.
    if (client_id) {
      core.removing.add(client_id);
      putAside(adapter.key, { client_id, fate: send === adapter.hide ? 'hide' : 'unsend' });
    }
    const gone = setTimeout(() => {
      core.hidden.add(id);
      draw(core);
      writeCache(core);
    }, VANISH_TOTAL_MS);
    try {
      await insist(() => send(id));
      // The list of chats may still show its text as the newest.
      void chatList(adapter.token).loadSoon();
    } catch (error) {
      clearTimeout(gone);
      core.hidden.delete(id);
      setRows(
        core,
        core.rows.map((each) => (each.id === id ? withoutVanishing(each) : each)),
      );
      writeCache(core);
      // If the next load lacks the message, only the answer was lost: without a key the row goes then.
      core.keys.delete(id);
      // That the row is back shows only in an open chat.
      if (core.opens === 0) showToast(send === adapter.hide ? NOT_DELETED : NOT_UNSENT);
      else if (adapter.rules.tellsRefusals) showToast(errorText(error));
      reload();
    } finally {
      if (client_id) {
        core.removing.delete(client_id);
        endAside(adapter.key, { client_id });
      }
    }
  }

  return {
    toggleLike(row: ChatRow): void {
      if (isOnWay(row) || row.unsent) return;
      const next = toggledLikes(row.likes, { username: adapter.username });
      void like(row, next, () => adapter.like(row.id, next.mine));
    },

    react(held: ChatRow, emoji: string | null): void {
      const row = asNamed(held);
      if (isOnWay(row)) return;
      const chosen = emoji === row.likes?.mine_emoji ? null : emoji;
      const next = reactedLikes(row.likes, { username: adapter.username }, chosen);
      void like(row, next, () => adapter.react(row.id, chosen));
    },

    removeAll(row: ChatRow, send: (id: string) => Promise<unknown>): void {
      for (const member of membersOf(row)) void remove(asNamed(member), send);
    },

    reply(held: ChatRow): void {
      const row = asNamed(held);
      if (isOnWay(row)) return;
      const { id, from, kind, text } = row;
      const preview = kind === 'text' ? text : (QUOTE_LABELS.get(kind) ?? 'Message');
      const name = from === 'me' ? 'You' : adapter.quoteName(row, core.shown.get().head);
      dropTarget();
      change(core, { replyTo: { id, from, name, kind, preview } });
    },

    edit(row: ChatRow): void {
      if (isOnWay(row) || row.from !== 'me' || row.kind !== 'text' || !adapter.edit) return;
      const { editing, replyTo } = core.shown.get();
      if (!editing) core.before = { text: sinceReturned(core), replyTo };
      const left = core.unsaved.get(row.id);
      core.unsaved.delete(row.id);
      isBack = left !== undefined;
      change(core, { replyTo: null, editing: { id: row.id, text: row.text } });
      setField(core, left?.words ?? row.text);
    },

    dropTarget,
    offerUnsaved,
    /** By message: new words that the server doesn't have, as far as this phone knows. */
    unsaved: (): [string, Unsaved][] => [
      ...core.unsaved,
      ...[...underWay].map(([id, text]): [string, Unsaved] => [
        id,
        { text, words: core.edits.get(id)?.text ?? text, isRefused: false },
      ]),
    ],

    /** Those of them that the server is being told. */
    underWay: () => [...underWay.keys()],
    isBack: () => isBack,
    setBack: () => void (isBack = true),

    /** Answers whether a message was being edited: the text then belongs to it. */
    saveEdit(typed: string): boolean {
      const { editing } = core.shown.get();
      if (!editing || !adapter.edit) return false;
      endEdit();
      const text = cutText(written(typed), adapter.rules.textUnits);
      if (text) void save(editing, text);
      return true;
    },
  };

  function dropTarget(): void {
    if (core.shown.get().editing) endEdit();
    else change(core, { replyTo: null });
  }

  /** The field has again what "Edit" put aside. */
  function endEdit(): void {
    const { text = '', replyTo = null } = core.before ?? {};
    core.before = null;
    core.typed = '';
    isBack = false;
    change(core, { replyTo, editing: null });
    fillField(core, text);
  }

  async function save({ id, text: first }: { id: string; text: string }, text: string): Promise<void> {
    // A chat that was left meanwhile may not hold the message yet.
    const before = core.rows.find((row) => row.id === id)?.text ?? first;
    core.unsaved.delete(id);
    if (before === text) return;
    const isUnderWay = core.edits.get(id)?.takenAt === Infinity;
    core.edits.set(id, { text, takenAt: Infinity });
    changeRow(core, id, { text });
    // One change at a time: a slow one must not win over the next.
    if (!isUnderWay) await sendEdits(id, before);
  }

  /** `there`: the text that the server has. */
  async function sendEdits(id: string, there: string): Promise<void> {
    const edit = core.edits.get(id);
    if (!edit) return;
    const isNewest = () => core.edits.get(id) === edit;
    underWay.set(id, there);
    try {
      await insist(async () => adapter.edit?.(id, edit.text), isNewest);
      if (!isNewest()) return await sendEdits(id, edit.text);
      edit.takenAt = Date.now();
      underWay.delete(id);
      noteUnsaved();
      writeCache(core);
    } catch (error) {
      if (!isNewest()) return sendEdits(id, there);
      core.edits.delete(id);
      underWay.delete(id);
      // What the server refused, such as a change to a message that is gone, would be refused again: it may be sent as new.
      const isRefused = !(error instanceof NoAnswer);
      if (!core.hidden.has(id)) core.unsaved.set(id, { text: there, words: edit.text, isRefused });
      changeRow(core, id, { text: there });
      noteUnsaved();
      offerUnsaved();
      if (core.unsaved.has(id)) {
        const what = shorten(gifPreviewText(there), TOLD_UNITS);
        const about = (chat: string) => `Couldn't change “${what}” in your chat with ${chat}`;
        tellAuthor(core, about, () => core.unsaved.has(id));
      } else showToast(errorText(error));
      reload();
    }
  }

  /**
   * New words that the server has after all needn't be sent again. What the phone kept of the chat may have them although
   * the server never got them: until a load has come, the message says what it said before.
   */
  function compareUnsaved(): void {
    const { editing, phase } = core.shown.get();
    const wanted = [...core.unsaved].map(([id, { text, words }]) => ({ id, text, words }));
    if (editing && !core.unsaved.has(editing.id)) wanted.push({ ...editing, words: core.typed });
    for (const { id, text, words } of wanted) {
      const shown = core.rows.find((row) => row.id === id)?.text;
      if (shown !== words || shown === text) continue;
      if (phase !== 'loaded') changeRow(core, id, { text });
      else if (!core.unsaved.delete(id)) endEdit();
    }
  }

  /**
   * The new words of a message that couldn't be changed stand in the field again. If that is in use, they wait for the
   * next opening, which puts aside what was typed.
   */
  function offerUnsaved(isOpening = false): void {
    const { editing, replyTo } = core.shown.get();
    const isInUse = Boolean(core.typed || editing || replyTo);
    for (const [id, { text, words, isRefused }] of core.unsaved) {
      const mayPutAside = isOpening && !editing && !isRefused;
      if (core.opens === 0 || (isInUse && !mayPutAside)) continue;
      core.unsaved.delete(id);
      if (!isRefused) {
        core.before = { text: sinceReturned(core), replyTo };
        isBack = true;
        change(core, { replyTo: null, editing: { id, text } });
      }
      return setField(core, words);
    }
  }
}

/** The server has no name for it yet. */
function isOnWay({ id }: ChatRow): boolean {
  return id.startsWith('tmp');
}

function withoutVanishing({ vanishing: _, ...row }: ChatRow): ChatRow {
  return row;
}
