import { PATIENCE_MS, type Day, type Habit, type Hand } from './world';

/** A picture that somebody wants to show to all. */
interface Shared {
  on: Hand;
  caption: string;
  /** "unknown": the app was ended before it told its author whether it is out. */
  wanted: 'public' | 'gone' | 'unknown';
}

const MOST_TRIES = 5;

/** People publish Moments, and try again or give up when that fails. */
export function moments({ chance, clock, hands, server, tell }: Day): Habit {
  const all: Shared[] = [];
  /** Of each phone: the one that its app is busy with. */
  const current = new Map<Hand, Shared>();

  function share(hand: Hand): void {
    const app = hand.phone.app();
    if (!app?.session()) return;
    if (current.has(hand)) return answer(hand, chance.happens(0.5));
    const shared: Shared = {
      on: hand,
      caption: `Moment ${all.length} of ${hand.owner.name}`,
      wanted: 'public',
    };
    tell(`${hand.phone.name} shares "${shared.caption}"`);
    all.push(shared);
    current.set(hand, shared);
    app.shareMoment(shared.caption);
  }

  /** Looks at what has become of it. */
  function answer(hand: Hand, triesAgain: boolean): void {
    const moment = hand.phone.app()?.moment;
    const job = moment?.get();
    const shared = current.get(hand);
    if (!moment || !job || !shared || (!job.done && !job.error)) return;
    if (job.done) {
      moment.clear();
      current.delete(hand);
    } else if (triesAgain) {
      tell(`${hand.phone.name} tries again to share "${shared.caption}"`);
      moment.retry();
    } else {
      tell(`${hand.phone.name} discards "${shared.caption}"`);
      shared.wanted = 'gone';
      moment.discard();
      current.delete(hand);
    }
  }

  return {
    acts: [[2, share]],

    disturbed(hand, isEnded) {
      const shared = current.get(hand);
      if (!isEnded || !shared) return;
      shared.wanted = 'unknown';
      current.delete(hand);
    },

    async mend() {
      for (let tries = 0; current.size > 0 && tries < MOST_TRIES; tries += 1) {
        for (const hand of hands) answer(hand, true);
        if (current.size > 0) await clock.pass(PATIENCE_MS);
      }
    },

    async faults() {
      const rows = server.app()!.db.all<{ caption: string }>('SELECT caption FROM moments');
      return all.flatMap(({ caption, wanted }) => {
        const count = rows.filter((row) => row.caption === caption).length;
        if (wanted === 'gone' && count > 0) return [`"${caption}" was discarded and is public`];
        if (count > 1 || (wanted === 'public' && count === 0))
          return [`"${caption}" is public ${count} times`];
        return [];
      });
    },
  };
}
