/*
 * Plays one seeded day against a server and the phones of an evening, and gathers what went wrong.
 * `spendDay` ties clock, network, phones and habits together; `beBusy` then picks acts by weight
 * while lines, server and apps fail. Afterwards `mendLines` repairs everything, the habits wait
 * for what is unsent, retry, and compare. All waiting goes through the one clock, and all chance
 * through the seeded source, so the order of draws is part of what makes a day repeatable.
 */
import { accounts } from './accounts';
import { blocks, createParted } from './blocks';
import { createChance } from './chance';
import { chats } from './chats';
import { createClock } from './clock';
import { comments } from './comments';
import { names } from './names';
import { createNetwork, FAIR } from './network';
import { files } from './files';
import type { Programs } from './parts';
import { createPhone, newKept } from './phone';
import { groups } from './groups';
import { posts } from './posts';
import { createServer } from './server';
import { createTyped } from './typed';
import { PATIENCE_MS, type Day, type Disturbance, type Habit, type Hand, type Toast } from './world';
import { restore, type Evening } from './yesterday';

export interface Outcome {
  /** What isn't as it must be; empty after a good day. */
  faults: string[];
  /** All that happened, a line each. */
  log: string[];
}

const HABITS = [accounts, names, blocks, chats, groups, files, posts, comments];

/** How often the system ends the app right after its user has done something, as a share of all times. */
const ENDS = 0.015;
/**
 * The range of the delay between an act and the end of the app, so that it can fall into the
 * middle of a request.
 */
const ENDS_MS = [0, 1_500] as const;
const BUSY_MS = 60_000;
/** What isn't sent by then never will be. */
const MOST_PATIENCE_MS = 120_000;

/** One day of four people: the same one for the same seed. */
export async function spendDay(programs: Programs, evening: Evening, seed: number): Promise<Outcome> {
  // Twelve hours after the evening.
  const clock = createClock(evening.at + 12 * 3_600_000);
  const begunAt = clock.now();
  const log: string[] = [];
  const tell = (text: string) => {
    // Seconds since the start, to the millisecond: 61,234 ms becomes "  61.234".
    log.push(`${((clock.now() - begunAt) / 1000).toFixed(3).padStart(8)}  ${text}`);
  };
  const chance = createChance(`day ${seed}`);
  const server = createServer(programs, clock, chance.for('server'), evening.folder);
  const network = createNetwork(clock, server, chance.for('network'), tell);
  // Empty at first, because the phones' callbacks need the variable before the habits can be begun
  // with the finished day.
  let habits: Habit[] = [];
  let hasSwitched = false;
  const toasts: Toast[] = [];
  const disturb = (hand: Hand, how: Disturbance) => {
    // Stays true once set; `inEachAccount` then does its work a second time.
    hasSwitched ||= how === 'switched' || how === 'left';
    for (const habit of habits) habit.disturbed?.(hand, how);
  };
  // The callbacks name `phone` and `hand`, which are assigned only after `createPhone` returns, so
  // it must not call them while it runs.
  const hands = evening.phones.map(({ name, owner, kept }): Hand => {
    const phone = createPhone(name, newKept(kept), {
      programs,
      clock,
      network,
      chance: chance.for(name),
      tell,
      words: {
        toast(text) {
          tell(`${name} is told: ${text}`);
          toasts.push({ on: name, by: hand.owner.id, text, at: clock.now() });
          disturb(hand, 'told');
          for (const habit of habits) habit.told?.(hand, text);
        },
        alert(title, buttons) {
          // The user agrees to what is destructive; without such a button the first one is
          // pressed, 700 ms later.
          const answer = buttons.find(({ style }) => style === 'destructive') ?? buttons[0];
          tell(`${name} is asked: ${title}, and answers: ${answer?.text}`);
          for (const habit of habits) habit.asked?.(hand, title);
          clock.own().setTimeout(() => answer?.onPress?.(), 700);
        },
        drawn() {
          if (phone.isShown()) for (const habit of habits) habit.looks?.(hand);
        },
      },
      onKill: () => disturb(hand, 'ended'),
    });
    const hand: Hand = {
      phone,
      // Without a session, or with an account that isn't among the evening's people, the last
      // known user remains the owner. Habits can thus still tell whose things they are when the
      // app has ended.
      get owner() {
        const id = phone.app()?.session()?.user.user_id;
        return (user = evening.people.find((each) => each.id === id) ?? user);
      },
      nextAt: begunAt + chance.between(0, 3_000),
    };
    let user = owner;
    return hand;
  });
  const ground = {
    chance,
    clock,
    server,
    network,
    people: evening.people,
    moments: evening.moments,
    group: evening.group,
    parted: createParted(),
    hands,
    toasts,
    tell,
    disturb,
  };
  // `createTyped` needs the rest of the day, so that is put together first.
  const day: Day = { ...ground, typed: createTyped(ground) };
  habits = HABITS.map((begin) => begin(day));

  restore(evening);
  server.start();
  const faults: string[] = [];
  // An exception becomes a fault of its own, so that the log up to then is still returned and the
  // phones and the server are still stopped.
  try {
    await live();
  } catch (error) {
    faults.push(`the day broke off: ${error instanceof Error ? error.stack : String(error)}`);
  }
  for (const { phone } of hands) phone.kill();
  server.stop();
  return { faults, log };

  async function live(): Promise<void> {
    await beBusy(day, [...habits.flatMap(({ acts }) => acts), [1, loseNetwork], [1, closeApp]]);
    mendLines(day);
    await inEachAccount(async () => {
      await untilAllIsSent(day, habits);
      // Asked before `mend`, whose retries would hide failures that nobody was told about.
      for (const hand of hands) faults.push(...habits.flatMap((habit) => habit.findUntold?.(hand) ?? []));
      for (const habit of habits) await habit.mend?.();
    });
    faults.push(...habits.flatMap((habit) => habit.faults?.() ?? []));
    await inEachAccount(async () => {
      for (const habit of habits) faults.push(...((await habit.look?.()) ?? []));
    });
  }

  /** Who has used several accounts on a phone looks into each. */
  async function inEachAccount(work: () => Promise<void>): Promise<void> {
    await work();
    // Needed only if somebody changed accounts. The work then runs again for all hands, with those
    // that have another account switched to it.
    if (!hasSwitched) return;
    for (const { phone, owner } of hands) {
      const accounts = phone.app()?.accounts() ?? [];
      const other = accounts.find(({ user }) => user.user_id !== owner.id);
      if (other) phone.app()?.switchTo(other);
    }
    await clock.pass(PATIENCE_MS);
    await work();
  }

  function loseNetwork({ phone }: Hand): void {
    // One outage at a time: otherwise the timer of the first would end the second too early.
    if (!phone.isOnline()) return;
    const ms = chance.between(500, 20_000);
    tell(`${phone.name} has no network for ${ms} ms`);
    phone.setOnline(false);
    // Timers of their own, which no ending of an app silences.
    clock.own().setTimeout(() => phone.setOnline(true), ms);
  }

  /** Other apps come before it, and the system may end it then. */
  function closeApp(hand: Hand): void {
    const { phone } = hand;
    phone.show(false);
    const isEnded = chance.happens(0.6);
    tell(`${phone.name} leaves the app${isEnded ? ', which the system ends' : ''}`);
    const ms = chance.between(300, 5_000);
    // Spares an app that is shown again by then.
    if (isEnded) clock.own().setTimeout(() => phone.isShown() || phone.kill(), ms);
    // At least 10 ms after the possible end, so that the user comes back to an app that is either
    // gone or still hidden.
    hand.nextAt = clock.now() + ms + chance.between(10, 8_000);
  }
}

async function beBusy(day: Day, acts: Habit['acts']): Promise<void> {
  const { chance, clock, network, hands, server, tell } = day;
  const shares = acts.reduce((sum, [share]) => sum + share, 0);
  const end = clock.now() + BUSY_MS;
  let weatherUntil = 0;
  // May lie beyond the end of the busy time, and then the server doesn't stop at all.
  let restartAt = clock.now() + chance.between(5_000, BUSY_MS * 2);
  for (;;) {
    // The hand whose moment comes first; with equal moments, the one earlier in the list.
    const hand = hands.reduce((first, each) => (each.nextAt < first.nextAt ? each : first));
    // Lets the rest pass too, so that the busy time has its full length.
    if (hand.nextAt > end) return clock.pass(end - clock.now());
    await clock.pass(hand.nextAt - clock.now());
    if (clock.now() >= weatherUntil) {
      weatherUntil = clock.now() + chance.between(4_000, 25_000);
      // Each kind of trouble is absent in about six of ten weathers, and otherwise has a share
      // below 0.3.
      const share = () => (chance.happens(0.4) ? chance.next() * 0.3 : 0);
      network.setWeather({ lost: share(), unanswered: share(), doubled: share(), late: share() });
    }
    if (clock.now() >= restartAt) {
      tell(server.isUp() ? 'the server stops' : 'the server starts again');
      // Asks `isUp` before the change: a running server gets the length of its pause, a stopped
      // one a full BUSY_MS. As that reaches past the end, this loop stops the server once at most.
      restartAt = clock.now() + (server.isUp() ? chance.between(200, 9_000) : BUSY_MS);
      if (server.isUp()) server.stop();
      else server.start();
    }
    // Set before the act, because `closeApp` and `endSoon` put a later moment in its place.
    hand.nextAt = clock.now() + chance.between(200, 3_000);
    if (!hand.phone.app()) {
      tell(`${hand.phone.name} opens the app`);
      hand.phone.start();
    } else if (hand.phone.isShown()) {
      let share = chance.next() * shares;
      // Takes off weights until the draw falls below zero. With weights 3 and 1.5, a draw of 3.2
      // leaves 0.2, then -1.3: the second act. The draw must be less than the sum, or nothing is
      // found.
      const [, act] = acts.find(([part]) => (share -= part) < 0)!;
      act(hand);
      if (chance.happens(ENDS)) endSoon(day, hand, end);
    } else {
      tell(`${hand.phone.name} is back`);
      hand.phone.show(true);
    }
  }
}

/** Whatever the app is busy with then. */
function endSoon({ chance, clock, tell }: Day, hand: Hand, latest: number): void {
  const { phone } = hand;
  const run = phone.app();
  const ms = chance.between(...ENDS_MS);
  clock.own().setTimeout(() => {
    // Only the run that was going on is ended, not one started since, and none once the busy time
    // is over.
    if (phone.app() !== run || clock.now() > latest) return;
    tell(`${phone.name} has its app ended by the system`);
    phone.kill();
  }, ms);
  // The user keeps still until after the end, so that no further act gets in between.
  hand.nextAt = clock.now() + ms + chance.between(10, 5_000);
}

/** All lines are good again, and everybody looks into the app. */
function mendLines({ network, hands, server, tell }: Day): void {
  tell('all lines are mended');
  network.setWeather(FAIR);
  if (!server.isUp()) server.start();
  for (const { phone } of hands) {
    phone.setOnline(true);
    if (!phone.app()) phone.start();
    phone.show(true);
  }
}

async function untilAllIsSent({ clock, network, hands }: Day, habits: Habit[]): Promise<void> {
  const end = clock.now() + MOST_PATIENCE_MS;
  // Both are needed: the network can be quiet while an app still waits to try again.
  const isBusy = () => !network.isQuiet() || hands.some(({ phone }) => phone.app()?.isSending());
  await clock.pass(PATIENCE_MS);
  for (const habit of habits) await habit.clearWay?.();
  // Running out of time is no fault here; what is missing shows in the habits' own checks.
  while (isBusy() && clock.now() < end) await clock.pass(PATIENCE_MS);
}
