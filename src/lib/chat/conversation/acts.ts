import type { MessageLikes } from '#/contract/chat';
import { QUOTE_LABELS } from '#/shared/quoteLabels';
import { errorText } from '../../errorText';
import { insist } from '../../insist';
import { showToast } from '../../toastBus';
import { membersOf } from '../albums';
import { NO_LIKES, reactedLikes, toggledLikes } from '../likes';
import { chatList } from '../list/chatList';
import { endAside, putAside } from './aside';
import { change, changeRow, draw, setEdit, setRows, writeCache, type ChatCore } from './core';
import { beginEdit, dropTarget } from './edits';
import type { ChatRow } from './types';

/** A row fades out for so long before it is gone. */
export const VANISH_TOTAL_MS = 440;

const NOT_UNSENT = "Couldn't unsend that message";
const NOT_DELETED = "Couldn't delete that message";

const HELD_MS = { shown: 4_000, answered: 2_500, refused: 1_500 };

/** What the user does with messages that are there. */
export function createActs<Head>(
  core: ChatCore<Head>,
  revoke: (id: string, takeBack: (id: string) => Promise<unknown>) => void,
  reload: () => void,
) {
  const { adapter } = core;

  /** A menu may still hold a message as it was before the server named it. */
  const asNamed = (row: ChatRow) => (isOnWay(row) && core.rows.find(({ _key }) => _key === row.id)) || row;

  /** By message: the likes that the last tap wants, until the server has them, and the requests before that. */
  const taps = new Map<string, { next: MessageLikes; turn: Promise<void> }>();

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
    const { id, client_id, text } = row;
    if (isOnWay(row)) return revoke(id, send);
    if (core.shown.get().editing?.id === id) dropTarget(core);
    changeRow(core, id, { text, vanishing: true });
    setEdit(core, id, null);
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
      dropTarget(core);
      change(core, { replyTo: { id, from, name, kind, preview } });
    },

    edit(row: ChatRow): void {
      if (isOnWay(row) || row.from !== 'me' || row.kind !== 'text' || !adapter.edit) return;
      beginEdit(core, row);
    },
  };
}

/** The server has no name for it yet. */
function isOnWay({ id }: ChatRow): boolean {
  return id.startsWith('tmp');
}

function withoutVanishing({ vanishing: _, ...row }: ChatRow): ChatRow {
  return row;
}
