import type { ChatRow } from '#/lib/chat/conversation/types';
import { createChance, type Chance } from './chance';
import { createClock, type Clock } from './clock';
import { createNetwork, FAIR, type Network } from './network';
import type { Programs } from './parts';
import { createPhone, type Phone } from './phone';
import { createServer, type DayServer } from './server';
import type { Account, Evening } from './yesterday';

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
  /** It was marked as not sent for a while, and so may have lost its place. */
  hasWaited: boolean;
}

/** A phone and who holds it. */
interface Hand {
  phone: Phone;
  owner: Account;
  /** The next time that they do something, in ms. */
  nextAt: number;
}

interface Day {
  chance: Chance;
  clock: Clock;
  server: DayServer;
  network: Network;
  people: Account[];
  hands: Hand[];
  words: Word[];
  tell(text: string): void;
}

export interface Outcome {
  /** What isn't as it must be; empty after a good day. */
  faults: string[];
  /** All that happened, a line each. */
  log: string[];
}

const BUSY_MS = 60_000;
/** Longer than anything waits before it tries again. */
const PATIENCE_MS = 12_000;
/** What isn't sent by then never will be. */
const MOST_PATIENCE_MS = 120_000;
/** An opened chat has loaded by then. */
const LOOK_MS = 1_500;

type Act = (day: Day, hand: Hand) => void;

/** What people do, and how often one thing as against another. */
const ACTS: [share: number, act: Act][] = [
  [14, write],
  [5, talk],
  [3, edit],
  [3, takeBack],
  [1, leaveChat],
  [1, loseNetwork],
  [1, closeApp],
];
const SHARES = ACTS.reduce((sum, [share]) => sum + share, 0);

/** One day of four people: the same one for the same seed. */
export async function spendDay(programs: Programs, evening: Evening, seed: number): Promise<Outcome> {
  const clock = createClock(evening.at + 12 * 3_600_000);
  const begunAt = clock.now();
  const log: string[] = [];
  const tell = (text: string) => {
    log.push(`${((clock.now() - begunAt) / 1000).toFixed(3).padStart(8)}  ${text}`);
  };
  const chance = createChance(`day ${seed}`);
  const server = createServer(programs, clock, chance.for('server'), evening.folder, evening.server);
  const network = createNetwork(clock, server, chance.for('network'), tell);
  const words: Word[] = [];
  const hands = evening.phones.map(({ name, owner, kept }): Hand => {
    const doubt = (ms: number) => {
      for (const word of words) {
        if (word.on === hand && clock.now() - word.touchedAt < ms) word.isDoubtful = true;
      }
    };
    const own = { texts: new Map(kept.texts), secrets: new Map(kept.secrets) };
    const phone = createPhone(name, own, {
      programs,
      clock,
      network,
      chance: chance.for(name),
      tell,
      words: {
        toast(text) {
          tell(`${name} is told: ${text}`);
          doubt(60_000);
        },
        alert: (title) => tell(`${name} is asked: ${title}`),
      },
      onKill() {
        doubt(10_000);
        for (const word of words)
          if (word.on === hand && clock.now() - word.touchedAt < 30_000) word.hasWaited = true;
      },
    });
    const hand = { phone, owner, nextAt: begunAt + chance.between(0, 3_000) };
    return hand;
  });
  const day: Day = { chance, clock, server, network, people: evening.people, hands, words, tell };

  server.start();
  await beBusy(day);
  await mendLines(day);
  const faults = [...findLost(day), ...(await lookAtPhones(day))];
  for (const { phone } of hands) phone.kill();
  server.stop();
  return { faults, log };
}

async function beBusy(day: Day): Promise<void> {
  const { chance, clock, network, hands, server, tell } = day;
  const end = clock.now() + BUSY_MS;
  let weatherUntil = 0;
  let restartAt = clock.now() + chance.between(5_000, BUSY_MS * 2);
  for (;;) {
    const hand = hands.reduce((first, each) => (each.nextAt < first.nextAt ? each : first));
    if (hand.nextAt > end) break;
    await clock.pass(hand.nextAt - clock.now());
    if (clock.now() >= weatherUntil) {
      weatherUntil = clock.now() + chance.between(4_000, 25_000);
      const share = () => (chance.happens(0.4) ? chance.next() * 0.3 : 0);
      network.setWeather({ lost: share(), unanswered: share(), doubled: share(), late: share() });
    }
    if (clock.now() >= restartAt) {
      tell(server.isUp() ? 'the server stops' : 'the server starts again');
      restartAt = clock.now() + (server.isUp() ? chance.between(200, 9_000) : BUSY_MS);
      if (server.isUp()) server.stop();
      else server.start();
    }
    hand.nextAt = clock.now() + chance.between(200, 3_000);
    if (!hand.phone.app()) {
      tell(`${hand.phone.name} opens the app`);
      hand.phone.start();
    } else if (hand.phone.isShown()) {
      let share = chance.next() * SHARES;
      const [, act] = ACTS.find(([part]) => (share -= part) < 0)!;
      act(day, hand);
    } else {
      tell(`${hand.phone.name} is back`);
      hand.phone.show(true);
    }
  }
}

function write({ chance, words, tell, clock }: Day, hand: Hand): void {
  const open = hand.phone.app()?.openChat();
  if (!open) return;
  const text = `${words.length} ${hand.owner.name} to ${open.peer.name}`;
  tell(`${hand.phone.name} writes "${text}"`);
  words.push({
    by: hand.owner,
    on: hand,
    to: open.peer,
    texts: [text],
    isGone: false,
    touchedAt: clock.now(),
    isDoubtful: false,
    hasWaited: false,
  });
  open.chat.send(text, chance.happens(0.5));
}

function talk({ chance, people, words, tell }: Day, hand: Hand): void {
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

/** An own text in the open chat whose author still wants it. */
function findOwn({ chance, words }: Day, hand: Hand): { row: ChatRow; word: Word } | undefined {
  const rows = hand.phone.app()?.openChat()?.chat.get().rows ?? [];
  const found = rows.flatMap((row) => {
    const word = words.find(({ on, texts, isGone }) => on === hand && !isGone && texts.at(-1) === row.text);
    return word && !row.vanishing ? [{ row, word }] : [];
  });
  return found.length > 0 ? chance.pick(found.slice(-4)) : undefined;
}

function edit(day: Day, hand: Hand): void {
  const found = findOwn(day, hand);
  if (!found || found.row.state) return;
  const { row, word } = found;
  const text = `${word.texts[0]} (${word.texts.length + 1})`;
  day.tell(`${hand.phone.name} changes "${row.text}" to "${text}"`);
  word.texts.push(text);
  word.touchedAt = day.clock.now();
  change(hand, row, text);
}

function change(hand: Hand, row: ChatRow, text: string): void {
  const { chat } = hand.phone.app()!.openChat()!;
  chat.edit(row);
  chat.send(text);
}

function takeBack(day: Day, hand: Hand): void {
  const found = findOwn(day, hand);
  if (!found) return;
  day.tell(
    `${hand.phone.name} takes back "${found.row.text}"${found.row.state ? ` (${found.row.state})` : ''}`,
  );
  found.word.isGone = true;
  found.word.touchedAt = day.clock.now();
  hand.phone.app()!.openChat()!.chat.unsend(found.row);
}

function leaveChat({ tell }: Day, { phone }: Hand): void {
  if (!phone.app()?.openChat()) return;
  tell(`${phone.name} leaves the chat`);
  phone.app()?.closeChat();
}

function loseNetwork({ chance, clock, tell }: Day, { phone }: Hand): void {
  if (!phone.isOnline()) return;
  const ms = chance.between(500, 20_000);
  tell(`${phone.name} has no network for ${ms} ms`);
  phone.setOnline(false);
  clock.own().setTimeout(() => phone.setOnline(true), ms);
}

/** Other apps come before it, and the system may end it then. */
function closeApp({ chance, clock, tell }: Day, hand: Hand): void {
  const { phone } = hand;
  phone.show(false);
  const isEnded = chance.happens(0.6);
  tell(`${phone.name} leaves the app${isEnded ? ', which the system ends' : ''}`);
  const ms = chance.between(300, 5_000);
  if (isEnded) clock.own().setTimeout(() => phone.isShown() || phone.kill(), ms);
  hand.nextAt = clock.now() + ms + chance.between(10, 8_000);
}

/** All lines are good again, everybody looks into the app, and whoever was told of a failure tries again. */
async function mendLines(day: Day): Promise<void> {
  const { clock, network, hands, server, tell } = day;
  tell('--- all lines are mended');
  network.setWeather(FAIR);
  if (!server.isUp()) server.start();
  for (const { phone } of hands) {
    phone.setOnline(true);
    if (!phone.app()) phone.start();
    phone.show(true);
  }
  const end = clock.now() + MOST_PATIENCE_MS;
  const isBusy = () => !network.isQuiet() || hands.some(({ phone }) => phone.app()?.hasUnsent());
  do await clock.pass(PATIENCE_MS);
  while (isBusy() && clock.now() < end);
  if (day.words.every(({ isDoubtful }) => !isDoubtful)) return;
  await forEachChat(day, (hand, peer) => {
    for (const word of day.words) {
      if (word.on !== hand || word.to.id !== peer.id || !word.isDoubtful) continue;
      const row = rowsOf(hand).find(({ text }) => word.texts.includes(text));
      if (!row || row.state) continue;
      if (word.isGone) hand.phone.app()!.openChat()!.chat.unsend(row);
      else if (row.text !== word.texts.at(-1)) change(hand, row, word.texts.at(-1)!);
      else continue;
      tell(`${hand.phone.name} tries again with "${row.text}"`);
    }
  });
  await clock.pass(PATIENCE_MS);
}

/** Each phone opens one chat after another. */
async function forEachChat(
  { people, hands, clock }: Day,
  look: (hand: Hand, peer: Account) => void,
): Promise<void> {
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

const rowsOf = (hand: Hand) => hand.phone.app()?.openChat()?.chat.get().rows ?? [];

interface Stored {
  text: string;
  sender_id: string;
  peer_id: string;
}

/** The texts that the server has for two people, oldest first. */
function storedFor({ server }: Day, one: Account, other: Account): Stored[] {
  return server.app()!.db.all<Stored>(
    `SELECT text, sender_id FROM messages
     JOIN thread_sides ON thread_id = chat_id AND user_id = ? AND peer_id = ?
     WHERE kind = 'text' AND unsent = 0 ORDER BY created_at`,
    one.id,
    other.id,
  );
}

/** What was written is there once, at the person it was meant for and in its order; what was taken back is nowhere. */
function findLost(day: Day): string[] {
  const faults: string[] = [];
  for (const word of day.words) {
    const places = day.people.flatMap((one, place) =>
      day.people.slice(place + 1).flatMap((other) =>
        storedFor(day, one, other)
          .filter(({ text }) => word.texts.includes(text))
          .map(({ text }) => ({
            text,
            isRight: [one.id, other.id].includes(word.to.id) && [one.id, other.id].includes(word.by.id),
          })),
      ),
    );
    const wanted = word.texts.at(-1)!;
    if (word.isGone && places.length > 0) faults.push(`"${wanted}" was taken back and is still there`);
    if (word.isGone) continue;
    if (places.length !== 1) faults.push(`"${wanted}" is there ${places.length} times`);
    if (places.some(({ isRight }) => !isRight)) faults.push(`"${wanted}" is in somebody else's chat`);
    if (places.some(({ text }) => text !== wanted)) faults.push(`"${wanted}" stands as "${places[0]!.text}"`);
  }
  for (const hand of day.hands) {
    for (const peer of day.people) {
      const places = storedFor(day, hand.owner, peer).flatMap(({ text }) => {
        const number = day.words.findIndex(
          ({ on, texts, hasWaited }) => on === hand && !hasWaited && texts.includes(text),
        );
        return number < 0 ? [] : [number];
      });
      const early = places.findIndex((number, place) => number < (places[place - 1] ?? -1));
      if (early > 0) faults.push(`"${day.words[places[early]!]!.texts[0]}" stands after a later text`);
    }
  }
  return faults;
}

/** Everybody sees what the server has, and nothing waits to be read once it was seen. */
async function lookAtPhones(day: Day): Promise<string[]> {
  const faults: string[] = [];
  await forEachChat(day, (hand, peer) => {
    const { phone, owner } = hand;
    const shown = rowsOf(hand).map(({ text, state }) => (state ? `${text} [${state}]` : text));
    const stored = storedFor(day, owner, peer).map(({ text }) => text);
    if (shown.join('\n') !== stored.join('\n')) {
      const lacks = stored.filter((text) => !shown.includes(text));
      const has = shown.filter((text) => !stored.includes(text));
      faults.push(
        `${phone.name} shows its chat with ${peer.name} wrongly: ` +
          (lacks.length + has.length > 0
            ? `lacks [${lacks.join()}], has [${has.join()}]`
            : 'in another order'),
      );
    }
  });
  await day.clock.pass(2 * LOOK_MS);
  for (const { phone } of day.hands) {
    const rows = [...(phone.app()?.list()?.chats ?? [])].filter(({ unread }) => unread > 0);
    for (const { user } of rows) faults.push(`${phone.name} marks its chat with ${user.username} as unread`);
  }
  return faults;
}
