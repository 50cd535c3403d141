import type { ChatRow, DirectChat } from '#/lib/chat/conversation/types';
import { HEART } from '#/lib/chat/likes';
import type { Day, Disturbance, Hand } from './world';

/** What somebody wants below a message; null for nothing. */
interface Wish {
  on: Hand;
  by: string;
  /** With whom the chat is. */
  peer: string;
  messageId: string;
  emoji: string | null;
  /** When they tapped last, in ms. */
  at: number;
  /** The app was ended before it was done: they will look again. */
  isDoubtful: boolean;
}

const PATHS = ['/dm/like', '/dm/react'];
const EMOJIS = [HEART, '😂', '🔥'];
const UNDER_WAY_MS = 30_000;

/** Hearts and other reactions in chats. */
export function reactions({ chance, clock, network, parted, server, tell }: Day) {
  const wishes = new Map<string, Wish>();
  const keyOf = (hand: Hand, row: ChatRow) => `${hand.owner.id} ${row.id}`;
  const mineOf = ({ likes }: ChatRow) => likes?.mine_emoji ?? (likes?.mine ? HEART : null);
  /** Whether the server may lack the last tap: the app gives up after a few tries, and the row shows that. */
  const isOpen = ({ on, by, peer, at, isDoubtful }: Wish) =>
    isDoubtful ||
    parted.since(by, peer, at) ||
    PATHS.some((path) => network.failedAt(on.phone.name, path) >= at);

  function tap(chat: DirectChat, row: ChatRow, emoji: string): void {
    if (emoji === HEART) chat.toggleLike(row);
    else chat.react(row, emoji);
  }

  function react(hand: Hand): void {
    const { chat, peer } = hand.phone.app()?.openChat() ?? {};
    const rows = chat?.get().rows.filter(({ state, vanishing }) => !state && !vanishing) ?? [];
    if (!chat || !peer || rows.length === 0) return;
    const row = chance.pick(rows.slice(-3));
    const emoji = chance.pick(EMOJIS);
    const key = keyOf(hand, row);
    // Two phones of one person don't react to the same message: there would be no last word.
    if ((wishes.get(key)?.on ?? hand) !== hand) return;
    const wanted = mineOf(row) === emoji || (emoji === HEART && row.likes?.mine) ? null : emoji;
    tell(`${hand.phone.name} ${wanted ? `gives ${wanted} to` : 'takes a reaction back from'} "${row.text}"`);
    const wish = { on: hand, by: hand.owner.id, peer: peer.id, messageId: row.id, emoji: wanted };
    wishes.set(key, { ...wish, at: clock.now(), isDoubtful: false });
    tap(chat, row, emoji);
  }

  /** null where there is none. */
  const stored = (messageId: string, by: string) =>
    server.app()!.db.get<{
      emoji: string;
    }>('SELECT emoji FROM message_likes WHERE message_id = ? AND account_id = ?', messageId, by)?.emoji ??
    null;

  return {
    react,
    isAnyOpen: () => [...wishes.values()].some(isOpen),

    disturbed(hand: Hand, how: Disturbance): void {
      if (how === 'told') return;
      for (const wish of wishes.values()) {
        if (wish.on === hand && clock.now() - wish.at < UNDER_WAY_MS) wish.isDoubtful = true;
      }
    },

    /** In an open chat: what isn't as they want it is tapped again. */
    tryAgain(hand: Hand): void {
      const chat = hand.phone.app()?.openChat()?.chat;
      for (const row of chat?.get().rows ?? []) {
        const wish = wishes.get(keyOf(hand, row));
        if (!chat || !wish || wish.on !== hand || !isOpen(wish)) continue;
        Object.assign(wish, { at: clock.now(), isDoubtful: false });
        const now = mineOf(row);
        if (now === wish.emoji) continue;
        tell(`${hand.phone.name} reacts to "${row.text}" again`);
        chat.react(row, wish.emoji);
      }
    },

    faults: () =>
      [...wishes.values()].flatMap((wish) => {
        const { messageId, by, on, emoji } = wish;
        const sql = 'SELECT text FROM messages WHERE id = ? AND unsent = 0';
        const message = server.app()!.db.get<{ text: string }>(sql, messageId);
        const there = stored(messageId, by);
        if (!message || isOpen(wish) || there === emoji) return [];
        return [`"${message.text}" has ${there} from ${on.phone.name}, who wants ${emoji}`];
      }),

    /** Of an open chat: rows that show other reactions than the server has. */
    findWrong(hand: Hand): string[] {
      const sql = 'SELECT count(*) AS count FROM message_likes WHERE message_id = ?';
      const rows = hand.phone.app()?.openChat()?.chat.get().rows ?? [];
      return rows.flatMap((row) => {
        const count = server.app()!.db.get<{ count: number }>(sql, row.id)?.count ?? 0;
        const shown = `${mineOf(row)} of ${row.likes?.count ?? 0}`;
        const right = `${stored(row.id, hand.owner.id)} of ${count}`;
        return shown === right ? [] : [`${hand.phone.name} shows ${shown} below "${row.text}", not ${right}`];
      });
    },
  };
}
