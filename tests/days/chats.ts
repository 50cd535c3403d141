import type { ChatRow } from '#/lib/chat/conversation/types';
import { reactions } from './reactions';
import { KEPT_MS, LOOK_MS, PATIENCE_MS, type Day, type Habit, type Hand } from './world';
import type { Account } from './yesterday';

/** A text that somebody has written, and what they want of it. */
interface Word {
  by: Account;
  /** The phone it was written on. */
  on: Hand;
  to: Account;
  /** As it was written, and after each change. */
  texts: string[];
  isGone: boolean;
  /** When its author last did something with it, in ms. */
  touchedAt: number;
  /** Its author was told that something went wrong, or closed the app too soon: they will look again. */
  isDoubtful: boolean;
  /** Its author has cleared the chat since, and can't look again. */
  isOutOfSight: boolean;
  /** It was marked as not sent for a while, and so may have lost its place. */
  hasWaited: boolean;
  /** The app was ended before the disk had it. */
  mayBeLost: boolean;
}

/** By disturbance: what was done up to so many ms before it may not have reached the server. */
const DOUBTFUL_MS = { told: 60_000, ended: 30_000, switched: 0, left: 30_000 };
const WAITING_MS = 30_000;
/** In which all texts go out that somebody writes on a day. */
const MOST_TEXTS_MS = 90_000;

/** People write to each other, react, change what they wrote, and take it back. */
export function chats(day: Day): Habit {
  const { chance, clock, people, hands, server, tell, typed } = day;
  const words: Word[] = [];
  const marks = reactions(day);

  function talk(hand: Hand): void {
    const { phone, owner } = hand;
    const peer = chance.pick(people.filter(({ id }) => id !== owner.id));
    const chat = phone.app()?.talkTo(peer);
    if (!chat) return;
    tell(`${phone.name} opens the chat with ${peer.name}`);
    chat.subscribe(() => {
      for (const { state, text } of chat.get().rows) {
        if (state !== 'failed') continue;
        for (const word of words) if (word.on === hand && word.texts.includes(text)) word.hasWaited = true;
      }
    });
  }

  function write(hand: Hand): void {
    const open = hand.phone.app()?.openChat();
    if (!open) return;
    // A change that failed may have come back into the field.
    open.chat.dropTarget();
    const text = typed.send(hand).join('\n') || `${words.length} ${hand.owner.name} to ${open.peer.name}`;
    tell(`${hand.phone.name} writes "${text}"`);
    words.push({
      by: hand.owner,
      on: hand,
      to: open.peer,
      texts: [text],
      isGone: false,
      touchedAt: clock.now(),
      isDoubtful: false,
      isOutOfSight: false,
      hasWaited: false,
      mayBeLost: false,
    });
    open.chat.send(text, chance.happens(0.5));
  }

  /** An own text in the open chat whose author still wants it. */
  function findOwn(hand: Hand): { row: ChatRow; word: Word } | undefined {
    const found = rowsOf(hand).flatMap((row) => {
      const word = words.find(
        ({ on, by, texts, isGone }) =>
          on === hand && by.id === hand.owner.id && !isGone && texts.at(-1) === row.text,
      );
      return word && !row.vanishing ? [{ row, word }] : [];
    });
    return found.length > 0 ? chance.pick(found.slice(-4)) : undefined;
  }

  function edit(hand: Hand): void {
    const found = findOwn(hand);
    if (!found || found.row.state) return;
    const { row, word } = found;
    if (chance.happens(0.2)) return typed.beginChange(hand, row);
    // In every line: new words that are refused stand in the field, where none may look like what was typed before.
    const text = word.texts[0]!.replace(/$/gm, ` (${word.texts.length + 1})`);
    tell(`${hand.phone.name} changes "${row.text}" to "${text}"`);
    word.texts.push(text);
    word.touchedAt = clock.now();
    change(hand, row, text);
  }

  function takeBack(hand: Hand): void {
    const found = findOwn(hand);
    if (!found) return;
    const { row, word } = found;
    tell(`${hand.phone.name} takes back "${row.text}"${row.state ? ` (${row.state})` : ''}`);
    word.isGone = true;
    word.touchedAt = clock.now();
    hand.phone.app()?.openChat()?.chat.unsend(row);
  }

  function clear({ phone, owner }: Hand): void {
    const peer = chance.pick(people.filter(({ id }) => id !== owner.id));
    if (!phone.app()?.clearChat(peer)) return;
    tell(`${phone.name} clears the chat with ${peer.name}`);
    for (const word of words) {
      if (word.by.id === owner.id && word.to.id === peer.id) word.isOutOfSight = true;
    }
  }

  function leave({ phone }: Hand): void {
    if (!phone.app()?.openChat()) return;
    tell(`${phone.name} leaves the chat`);
    phone.app()?.closeChat();
  }

  /** Each phone opens one chat after another. */
  async function forEachChat(look: (hand: Hand, peer: Account) => void): Promise<void> {
    for (let step = 1; step < people.length; step += 1) {
      const peerOf = ({ owner }: Hand) => {
        const place = people.findIndex(({ id }) => id === owner.id);
        return people[(place + step) % people.length]!;
      };
      for (const hand of hands) hand.phone.app()?.talkTo(peerOf(hand));
      await clock.pass(LOOK_MS);
      for (const hand of hands) look(hand, peerOf(hand));
    }
    for (const { phone } of hands) phone.app()?.closeChat();
  }

  /** The texts that the server shows to one person of two, oldest first; `isWhole`: with those they cleared away. */
  function storedFor(one: Account, other: Account, isWhole = false): string[] {
    const sql = `SELECT text FROM messages JOIN thread_sides ON thread_id = chat_id
      WHERE user_id = ? AND peer_id = ? AND kind = 'text' AND unsent = 0${isWhole ? '' : ' AND messages.created_at > cleared_before'} ORDER BY created_at`;
    return server
      .app()!
      .db.all<{ text: string }>(sql, one.id, other.id)
      .map(({ text }) => text);
  }

  /** What was written is there once, at the person it was meant for; what was taken back is nowhere. */
  function findLost(): string[] {
    const pairs = people.flatMap((one, place) =>
      people.slice(place + 1).map((other) => [one, other] as const),
    );
    const all = pairs.flatMap(([one, other]) =>
      storedFor(one, other, true).map((text) => ({ text, ids: [one.id, other.id] })),
    );
    return words.flatMap(({ texts, isGone, by, to, touchedAt, isDoubtful, isOutOfSight, mayBeLost }) => {
      const wanted = texts.at(-1)!;
      const places = all.filter(({ text }) => texts.includes(text));
      const [place] = places;
      if (isDoubtful && isOutOfSight && places.length < 2) return [];
      if (isGone) return place ? [`"${wanted}" was taken back and is still there`] : [];
      if (!place && mayBeLost) return [];
      if (!place && day.parted.since(by.id, to.id, touchedAt)) return [];
      if (!place || places.length > 1) return [`"${wanted}" is there ${places.length} times`];
      if (!place.ids.includes(by.id) || !place.ids.includes(to.id))
        return [`"${wanted}" is in somebody else's chat`];
      return place.text === wanted ? [] : [`"${wanted}" stands as "${place.text}"`];
    });
  }

  /** What went out without a hitch stands in the order in which it was written. */
  function findMoved(): string[] {
    const authors = hands.flatMap((hand) => people.map((owner) => ({ hand, owner })));
    return authors.flatMap(({ hand, owner }) =>
      people.flatMap((peer) => {
        const numbers = storedFor(owner, peer, true)
          .map((text) =>
            words.findIndex(
              ({ on, by, texts, hasWaited }) =>
                on === hand && by.id === owner.id && !hasWaited && texts.includes(text),
            ),
          )
          .filter((number) => number >= 0);
        const early = numbers.find((number, place) => number < (numbers[place - 1] ?? -1));
        return early === undefined ? [] : [`"${words[early]!.texts[0]}" stands after a later text`];
      }),
    );
  }

  return {
    acts: [
      [14, write],
      [5, talk],
      [3, edit],
      [3, typed.type],
      [0.5, typed.erase],
      [3, takeBack],
      [3, marks.react],
      [1, leave],
      [0.5, clear],
    ],

    disturbed(hand, how) {
      marks.disturbed(hand, how);
      typed.disturbed(hand, how);
      for (const word of words) {
        const age = clock.now() - word.touchedAt;
        // What was begun in the phone's other account goes on, and ends or fails with the app.
        const isOwn = word.by.id === hand.owner.id || how === 'told' || how === 'ended';
        if (word.on !== hand || !isOwn) continue;
        if (how === 'left') word.isOutOfSight = true;
        if (how === 'ended' && age < KEPT_MS)
          word.mayBeLost ||= !hand.phone.hasKept(word.texts[0]!.split('\n', 1)[0]!);
        if (age < DOUBTFUL_MS[how] || (how === 'left' && word.hasWaited)) word.isDoubtful = true;
        if (how !== 'told' && age < WAITING_MS) word.hasWaited = true;
      }
    },

    told(hand, text) {
      // Whoever reads later what couldn't be changed looks again, too.
      for (const word of words)
        if (word.on === hand && word.texts.some((each) => text.includes(`“${each}”`))) word.isDoubtful = true;
    },

    async mend() {
      // What a block held up goes on once its author looks into the chat.
      const isOpen = ({ isDoubtful, by, to, touchedAt }: Word) =>
        isDoubtful || day.parted.since(by.id, to.id, touchedAt);
      if (!words.some(isOpen) && !marks.isAnyOpen()) return;
      await forEachChat((hand, peer) => {
        marks.tryAgain(hand);
        for (const { on, by, to, texts, isGone, isDoubtful } of words) {
          const row = rowsOf(hand).find(({ text }) => texts.includes(text));
          const wanted = texts.at(-1)!;
          if (on !== hand || by.id !== hand.owner.id || to.id !== peer.id || !isDoubtful || !row || row.state)
            continue;
          if (!isGone && row.text === wanted) continue;
          tell(`${hand.phone.name} tries again with "${row.text}"`);
          if (isGone) hand.phone.app()?.openChat()?.chat.unsend(row);
          else change(hand, row, wanted);
        }
      });
      // Texts that waited go out one every three seconds.
      const end = clock.now() + MOST_TEXTS_MS;
      do await clock.pass(PATIENCE_MS);
      while (clock.now() < end && hands.some(({ phone }) => phone.app()?.isSending()));
    },

    faults: () => [...findLost(), ...findMoved(), ...marks.faults()],

    async look() {
      const faults: string[] = [];
      await forEachChat((hand, peer) => {
        faults.push(...marks.findWrong(hand), ...typed.findWrong(hand));
        const shown = rowsOf(hand).flatMap(({ kind, text, state }) =>
          kind === 'text' ? [state ? `${text} [${state}]` : text] : [],
        );
        const stored = storedFor(hand.owner, peer);
        if (shown.join('\n') === stored.join('\n')) return;
        const lacks = stored.filter((text) => !shown.includes(text));
        const has = shown.filter((text) => !stored.includes(text));
        const how =
          lacks.length + has.length > 0 ? `lacks [${lacks.join()}], has [${has.join()}]` : 'misorders it';
        faults.push(`${hand.phone.name} shows its chat with ${peer.name} wrongly: ${how}`);
      });
      // Every chat has been opened, so nothing may count as unread.
      await clock.pass(2 * LOOK_MS);
      for (const { phone } of hands) {
        const unread =
          phone
            .app()
            ?.list()
            ?.chats.filter((row) => row.unread > 0) ?? [];
        for (const { user } of unread)
          faults.push(`${phone.name} marks its chat with ${user.username} as unread`);
      }
      return faults;
    },
  };
}

const rowsOf = (hand: Hand) => hand.phone.app()?.openChat()?.chat.get().rows ?? [];

function change(hand: Hand, row: ChatRow, text: string): void {
  const chat = hand.phone.app()?.openChat()?.chat;
  chat?.edit(row);
  chat?.send(text);
}
