import { PATIENCE_MS, type Day, type Habit, type Hand } from './world';
import type { Account } from './yesterday';

/** When a block may have stood between two people last: what they sent each other then may have been refused. */
export type Parted = ReturnType<typeof createParted>;

export function createParted() {
  const until = new Map<string, number>();
  const keyOf = (one: string, other: string) => [one, other].sort().join(' ');
  return {
    set: (one: string, other: string, to: number) => void until.set(keyOf(one, other), to),
    /** Whether a block may have stood between them at that time, in ms, or later. */
    since: (one: string, other: string, from: number) => (until.get(keyOf(one, other)) ?? -Infinity) >= from,
  };
}

interface Block {
  by: Account;
  of: Account;
  isOn: boolean;
  /** For the server's answer: meanwhile the button takes no press. */
  isWaiting: boolean;
  /** The app was ended meanwhile: its request may arrive after those of the person's other phone. */
  mayCome: boolean;
}

const MOST_TRIES = 5;

/** People block each other, and make up again by the evening. */
export function blocks({ chance, clock, hands, parted, people, server, tell }: Day): Habit {
  const all = new Map<string, Block>();

  function press(hand: Hand): void {
    if (!hand.phone.app()?.session()) return;
    const of = chance.pick(people.filter(({ id }) => id !== hand.owner.id));
    const key = `${hand.owner.id} ${of.id}`;
    const block = all.get(key) ?? { by: hand.owner, of, isOn: false, isWaiting: false, mayCome: false };
    all.set(key, block);
    if (!block.isWaiting) change(hand, block, !block.isOn);
  }

  function change(hand: Hand, block: Block, isOn: boolean): void {
    const { by, of } = block;
    tell(`${hand.phone.name} ${isOn ? 'blocks' : 'unblocks'} ${of.name}`);
    block.isWaiting = true;
    // Until there is an answer the block may stand.
    block.isOn = true;
    parted.set(by.id, of.id, Infinity);
    hand.phone
      .app()!
      .block(of, isOn)
      .then(
        () => {
          block.isOn = isOn || block.mayCome;
          const isOver = [...all.values()].every((each) => !each.isOn || each.by !== of || each.of !== by);
          if (!block.isOn && isOver) parted.set(by.id, of.id, clock.now());
        },
        (error: Error) => tell(`${hand.phone.name} can't do that: ${error.message}`),
      )
      .finally(() => (block.isWaiting = false));
  }

  return {
    acts: [[0.5, press]],

    disturbed(hand, how) {
      if (how !== 'ended') return;
      for (const block of all.values()) {
        if (block.by.id !== hand.owner.id) continue;
        block.mayCome ||= block.isWaiting;
        block.isWaiting = false;
      }
    },

    async clearWay() {
      for (let tries = 0; tries < MOST_TRIES; tries += 1) {
        const standing = [...all.values()].filter(({ isOn }) => isOn);
        if (standing.length === 0) return;
        for (const block of standing) {
          const hand = hands.find(({ owner, phone }) => owner.id === block.by.id && phone.app()?.session());
          if (!hand) continue;
          block.mayCome = false;
          change(hand, block, false);
        }
        await clock.pass(PATIENCE_MS);
      }
    },

    faults: () =>
      server
        .app()!
        .db.all<{ blocker_id: string }>('SELECT blocker_id FROM blocks')
        .map(
          ({ blocker_id: id }) => `a block by ${people.find((each) => each.id === id)?.name} still stands`,
        ),
  };
}
