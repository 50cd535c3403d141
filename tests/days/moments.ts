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
  /** By phone and account: the one that the app is busy with. */
  const current = new Map<string, Shared>();
  const placeOf = ({ phone, owner }: Hand) => `${phone.name} ${owner.id}`;

  function share(hand: Hand): void {
    const app = hand.phone.app();
    if (!app?.session()) return;
    if (current.has(placeOf(hand))) return answer(hand, chance.happens(0.5));
    const shared: Shared = {
      on: hand,
      caption: `Moment ${all.length} of ${hand.owner.name}`,
      wanted: 'public',
    };
    tell(`${hand.phone.name} shares "${shared.caption}"`);
    all.push(shared);
    current.set(placeOf(hand), shared);
    app.shareMoment(shared.caption);
  }

  /** Looks at what has become of it. */
  function answer(hand: Hand, triesAgain: boolean): void {
    const moment = hand.phone.app()?.moment;
    const job = moment?.get();
    const shared = current.get(placeOf(hand));
    if (!moment || !job || !shared || (!job.done && !job.error)) return;
    if (job.done) {
      moment.clear();
      current.delete(placeOf(hand));
    } else if (triesAgain) {
      tell(`${hand.phone.name} tries again to share "${shared.caption}"`);
      moment.retry();
    } else {
      tell(`${hand.phone.name} discards "${shared.caption}"`);
      shared.wanted = 'gone';
      moment.discard();
      current.delete(placeOf(hand));
    }
  }

  return {
    acts: [[2, share]],

    disturbed(hand, how) {
      for (const [place, shared] of current) {
        const isLost = how === 'ended' ? shared.on === hand : how === 'left' && place === placeOf(hand);
        if (!isLost) continue;
        shared.wanted = 'unknown';
        current.delete(place);
      }
    },

    async mend() {
      const isBusy = () => hands.some((hand) => current.has(placeOf(hand)));
      for (let tries = 0; isBusy() && tries < MOST_TRIES; tries += 1) {
        for (const hand of hands) answer(hand, true);
        if (isBusy()) await clock.pass(PATIENCE_MS);
      }
    },

    faults() {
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
