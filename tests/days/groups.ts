import { findUntold, type SentOff } from './told';
import { KEPT_MS, LOOK_MS, PATIENCE_MS, type Day, type Habit, type Hand } from './world';
import { GROUP_NAME } from './yesterday';

/** A text in the group, and what its author wants of it. */
interface Line extends SentOff {
  text: string;
  /** What it said before it came back to the field and was corrected there. */
  before: string[];
  isGone: boolean;
  /** When its author last did something with it, in ms. */
  touchedAt: number;
  /** It came back to the field for a while, and so may have lost its place. */
  hasWaited: boolean;
  /** Its account has left the phone before it was done, or the app was ended before the disk knew of it. */
  isUnsure: boolean;
}

const UNDER_WAY_MS = 30_000;
const MOST_TRIES = 5;

/** All write into one group, send again what comes back to the field, as it was or corrected, and take texts back. */
export function groups(day: Day): Habit {
  const { chance, clock, hands, group, network, server, tell, typed: unsent } = day;
  const lines: Line[] = [];
  const chatOf = ({ phone }: Hand) => phone.app()?.openGroup() ?? null;
  const isOf = ({ on, by }: Line, hand: Hand) => on === hand && by === hand.owner.id;

  function open(hand: Hand): void {
    const chat = hand.phone.app()?.talkIn(group);
    chat?.subscribe(() => {
      const { text } = chat.get().field;
      for (const line of lines)
        if (line.on === hand && text.split('\n').includes(line.text)) line.hasWaited = true;
    });
  }

  function write(hand: Hand): void {
    const chat = chatOf(hand);
    if (!chat) {
      tell(`${hand.phone.name} opens the group`);
      return open(hand);
    }
    if (chat.typed()) return chance.happens(0.4) ? correct(hand) : again(hand);
    const text = `Line ${lines.length} by ${hand.owner.name}`;
    tell(`${hand.phone.name} writes "${text}"`);
    add(hand, text);
    chat.send(text);
  }

  function add(hand: Hand, text: string): void {
    const line = { by: hand.owner.id, on: hand, to: { id: group, name: GROUP_NAME }, text };
    const now = clock.now();
    lines.push({
      ...line,
      sentAt: now,
      touchedAt: now,
      isSeen: false,
      before: [],
      isGone: false,
      hasWaited: false,
      isUnsure: false,
    });
  }

  /** Texts that failed stand in the field, and not only what was typed there. */
  function isBack(hand: Hand): boolean {
    const typed = chatOf(hand)?.typed().split('\n') ?? [];
    return lines.some((line) => isOf(line, hand) && typed.includes(line.text));
  }

  /** Sends what stands in the field as it is. */
  function again(hand: Hand): void {
    const chat = chatOf(hand);
    const typed = chat?.typed();
    if (!chat || !typed) return;
    tell(`${hand.phone.name} sends "${typed.replaceAll('\n', '", "')}" again`);
    const now = clock.now();
    for (const line of lines)
      if (isOf(line, hand) && typed.includes(line.text))
        Object.assign(line, { sentAt: now, touchedAt: now, isSeen: false });
    for (const text of unsent.send(hand)) if (!lines.some((line) => line.text === text)) add(hand, text);
    chat.send(typed);
  }

  /** The newest of what came back gets other words. */
  function correct(hand: Hand): void {
    const chat = chatOf(hand);
    const typed = chat?.typed() ?? '';
    const line = lines.find((each) => isOf(each, hand) && typed.split('\n').at(-1) === each.text);
    if (!line) return;
    const text = chance.happens(0.5) ? `${line.text}, or so` : `Well: ${line.text}`;
    tell(`${hand.phone.name} corrects "${line.text}" to "${text}"`);
    chat?.type(typed.slice(0, typed.length - line.text.length) + text);
    line.before.push(line.text);
    line.text = text;
    again(hand);
  }

  function takeBack(hand: Hand): void {
    const chat = chatOf(hand);
    const rows = chat?.get().rows ?? [];
    const own = lines.filter((line) => isOf(line, hand) && !line.isGone);
    const found = own.slice(-3).flatMap((line) => {
      const row = rows.find(({ text, vanishing }) => text === line.text && !vanishing);
      return row ? [{ line, row }] : [];
    });
    if (!chat || found.length === 0) return;
    const { line, row } = chance.pick(found);
    tell(`${hand.phone.name} takes back "${line.text}"${row.state ? ` (${row.state})` : ''}`);
    Object.assign(line, { isGone: true, touchedAt: clock.now() });
    chat.unsend(row);
  }

  const stored = () =>
    server
      .app()!
      .db.all<{ text: string }>(
        "SELECT text FROM messages WHERE chat_id = ? AND kind = 'text' AND unsent = 0 ORDER BY created_at",
        group,
      )
      .map(({ text }) => text);

  async function openAll(): Promise<void> {
    hands.forEach(open);
    await clock.pass(LOOK_MS);
  }
  const closeAll = () => hands.forEach(({ phone }) => phone.app()?.closeChat());

  return {
    acts: [
      [4, write],
      [1, takeBack],
    ],

    disturbed(hand, how) {
      if (how === 'told') return;
      // What came back to the field goes with the account.
      if (how === 'left') for (const line of lines) if (isOf(line, hand)) line.isUnsure ||= isUnderWay(line);
      for (const line of lines) {
        if (line.on === hand && how === 'ended') line.isSeen = true;
        if (line.on !== hand || clock.now() - line.touchedAt > UNDER_WAY_MS) continue;
        line.hasWaited = true;
        if (how === 'ended' && clock.now() - line.touchedAt < KEPT_MS)
          line.isUnsure ||= line.isGone || !hand.phone.hasKept(line.text);
      }
    },

    looks(hand) {
      const typed = chatOf(hand)?.typed().split('\n') ?? [];
      for (const line of lines) if (isOf(line, hand) && typed.includes(line.text)) line.isSeen = true;
    },

    findUntold(hand) {
      const there = new Set(stored().flatMap((text) => text.split('\n')));
      return lines
        .filter((line) => isOf(line, hand) && !line.isGone && !line.isUnsure && !there.has(line.text))
        .flatMap((line) => findUntold(day, line.text, line));
    },

    async mend() {
      for (let tries = 0; tries < MOST_TRIES; tries += 1) {
        await openAll();
        const isOver = hands.every((hand) => !isBack(hand) && !takesAgain(hand));
        hands.filter(isBack).forEach(again);
        if (isOver) break;
        await clock.pass(PATIENCE_MS);
      }
      closeAll();
    },

    faults() {
      const all = stored().flatMap((text) => text.split('\n'));
      return lines
        .flatMap(({ text, before, isGone, isUnsure }) => {
          const count = all.filter((each) => each === text).length;
          if (isUnsure && count < 2) return [];
          const old = before.find((each) => all.includes(each));
          if (old) return [`"${old}" was corrected to "${text}" and is still there`];
          if (isGone && count > 0) return [`"${text}" was taken back and is still there`];
          return isGone || count === 1 ? [] : [`"${text}" is there ${count} times`];
        })
        .concat(findMoved(all));
    },

    async look() {
      await openAll();
      await clock.pass(LOOK_MS);
      const right = stored().join();
      const faults = hands.flatMap((hand) => {
        const rows = chatOf(hand)?.get().rows ?? [];
        const shown = rows.filter(({ kind }) => kind === 'text').map(({ text, state = '' }) => text + state);
        return shown.join() === right
          ? []
          : [`${hand.phone.name} shows [${shown.join()}] in the group, not [${right}]`];
      });
      for (const hand of hands) faults.push(...unsent.findWrong(hand));
      closeAll();
      return faults;
    },
  };

  /** What its author has done last may never reach the server. Only a text that was taken back surely goes. */
  function isUnderWay({ on, touchedAt, hasWaited, isGone }: Line): boolean {
    if (hasWaited) return true;
    return isGone
      ? network.failedAt(on.phone.name, '/groups/unsend') >= touchedAt
      : clock.now() - touchedAt < UNDER_WAY_MS;
  }

  /** Takes texts back once more that the app shows again, as it gives up after a few tries. */
  function takesAgain(hand: Hand): boolean {
    const chat = chatOf(hand);
    const rows = (chat?.get().rows ?? []).filter((row) => {
      const line = lines.find((each) => isOf(each, hand) && each.isGone && each.text === row.text);
      return line && !row.vanishing && network.failedAt(hand.phone.name, '/groups/unsend') >= line.touchedAt;
    });
    for (const row of rows) chat?.unsend(row);
    return rows.length > 0;
  }

  /** What went out without a hitch stands in the order in which it was written. */
  function findMoved(all: string[]): string[] {
    return hands.flatMap((hand) => {
      const numbers = all
        .map((text) => lines.findIndex((line) => line.on === hand && !line.hasWaited && line.text === text))
        .filter((number) => number >= 0);
      const early = numbers.find((number, place) => number < (numbers[place - 1] ?? -1));
      return early === undefined ? [] : [`"${lines[early]!.text}" stands after a later text`];
    });
  }
}
