import type { ChatRow } from '#/lib/chat/conversation/types';
import { openOn, type Place } from './told';
import { KEPT_MS, type Day, type Disturbance, type Hand } from './world';

/** Words that somebody has typed in a chat, on a line of their own. */
interface Typed {
  on: Hand;
  by: string;
  to: Place;
  text: string;
  /** "unsure": the app was ended before the disk knew of the last change. */
  fate: 'stands' | 'sent' | 'erased' | 'unsure';
  /** Of the last change, in ms. */
  at: number;
}

export type AllTyped = ReturnType<typeof createTyped>;

/** What people type without sending it: it stands in its chat's field until they do, through whatever comes between. */
export function createTyped(day: Omit<Day, 'typed'>) {
  const { chance, clock, server, tell } = day;
  const all: Typed[] = [];
  const typedIn = (hand: Hand, to: Place) =>
    all.filter((each) => each.on === hand && each.by === hand.owner.id && each.to.id === to.id);
  const linesOf = (text: string) => text.split('\n').filter(Boolean);

  /** The words in the field that nobody has sent yet, and what else stands there. */
  function read(hand: Hand) {
    const open = openOn(day, hand);
    if (!open) return null;
    if (open.chat.get().editing) open.chat.dropTarget();
    const lines = linesOf(open.chat.typed());
    const typed = typedIn(hand, open.to).filter(({ text }) => lines.includes(text));
    return { ...open, lines, typed };
  }

  function type(hand: Hand): void {
    const { chat, to, lines } = read(hand) ?? {};
    if (!chat || !to || !lines) return;
    const { name } = hand.owner;
    const whose = to.id === day.group ? `by ${name}` : `${name} to ${to.name}`;
    const text = `${all.length} ${whose}, typed`;
    tell(`${hand.phone.name} types "${text}"`);
    all.push({ on: hand, by: hand.owner.id, to, text, fate: 'stands', at: clock.now() });
    chat.type([...lines, text].join('\n'));
    if (chance.happens(0.6)) leave(hand);
  }

  function erase(hand: Hand): void {
    const { chat, lines, typed = [] } = read(hand) ?? {};
    // What was sent and came back is still wanted.
    const unsent = typed.filter(({ fate }) => fate !== 'sent');
    if (!chat || !lines || unsent.length === 0) return;
    const one = chance.pick(unsent);
    tell(`${hand.phone.name} erases "${one.text}"`);
    Object.assign(one, { fate: 'erased', at: clock.now() });
    chat.type(lines.filter((line) => line !== one.text).join('\n'));
  }

  /** Begins to change a message, and leaves: it stays as it is, and so does what was typed before. */
  function beginChange(hand: Hand, row: ChatRow): void {
    const chat = hand.phone.app()?.openChat()?.chat;
    tell(`${hand.phone.name} begins to change "${row.text}"`);
    chat?.edit(row);
    chat?.type(`${row.text}, begun`);
    leave(hand);
  }

  /** By "Back", or as a banner leads away. */
  function leave({ phone }: Hand): void {
    if (chance.happens(0.3)) phone.app()?.openChat()?.chat.leadAway();
    phone.app()?.closeChat();
  }

  return {
    type,
    erase,
    beginChange,

    /** Takes the words in the open chat's field as sent; answers them. */
    send(hand: Hand): string[] {
      const { typed = [] } = read(hand) ?? {};
      for (const each of typed) Object.assign(each, { fate: 'sent', at: clock.now() });
      return typed.map(({ text }) => text);
    },

    disturbed(hand: Hand, how: Disturbance): void {
      for (const each of all) {
        if (each.on !== hand) continue;
        // They are forgotten with the account.
        if (how === 'left' && each.by === hand.owner.id)
          Object.assign(each, { fate: 'erased', at: clock.now() });
        if (how === 'ended' && clock.now() - each.at < KEPT_MS) each.fate = 'unsure';
      }
    },

    /** In an open chat: words that are gone from the field, or stand there although they shouldn't. */
    findWrong(hand: Hand): string[] {
      const { to, lines } = read(hand) ?? {};
      if (!to || !lines) return [];
      const isSent = (text: string) =>
        server.app()!.db.get('SELECT 1 FROM messages WHERE unsent = 0 AND instr(text, ?)', text) !==
        undefined;
      return typedIn(hand, to).flatMap(({ text, fate }) => {
        const count = lines.filter((line) => line === text).length;
        const where = `in the field of ${hand.phone.name}`;
        if (fate === 'stands' && count !== 1) return [`"${text}" stands ${count} times ${where}`];
        if (fate === 'erased' && count > 0) return [`"${text}" was erased and stands ${where}`];
        return count > 0 && isSent(text) ? [`"${text}" is sent and stands ${where}`] : [];
      });
    },
  };
}
