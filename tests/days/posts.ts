import type { PostKind } from './client';
import { PATIENCE_MS, type Day, type Habit, type Hand } from './world';

/** Something that somebody wants to show to all. */
interface Shared {
  on: Hand;
  place: string;
  kind: PostKind;
  caption: string;
  /**
   * "untold": the app was ended before it told its author whether it is out, and tells that later. "unseen": it may have
   * told it before, while they were in another account.
   */
  wanted: 'public' | 'gone' | 'untold' | 'unseen' | 'unknown';
}

const MOST_TRIES = 5;
const KINDS: PostKind[] = ['moment', 'moment', 'story', 'voice'];
/** What is public. The words of a story stand on its picture. */
const PUBLIC = `SELECT caption FROM moments UNION ALL SELECT caption FROM voice_posts
  UNION ALL SELECT json_extract(overlays, '$[0].text') FROM stories`;

/** People publish Moments, stories and voices, and try again or give up when that fails. */
export function posts({ chance, clock, hands, server, tell }: Day): Habit {
  const all: Shared[] = [];
  /** By phone and account: the one that the app is busy with. */
  const current = new Map<string, Shared>();
  const placeOf = ({ phone, owner }: Hand) => `${phone.name} ${owner.id}`;

  const untoldOf = (hand: Hand) =>
    all.filter(({ place, wanted }) => place === placeOf(hand) && /untold|unseen/.test(wanted));

  function fateOf(place: string, hand: Hand, kind: PostKind): Shared['wanted'] {
    if (place !== placeOf(hand)) return 'unseen';
    return hand.phone.app()?.posts[kind].get()?.done ? 'public' : 'untold';
  }

  function share(hand: Hand): void {
    const app = hand.phone.app();
    if (!app?.session()) return;
    if (current.has(placeOf(hand))) return answer(hand, chance.happens(0.5));
    const kind = chance.pick(KINDS);
    const caption = `${kind} ${all.length} of ${hand.owner.name}`;
    tell(`${hand.phone.name} shares "${caption}"`);
    const shared: Shared = { on: hand, place: placeOf(hand), kind, caption, wanted: 'public' };
    all.push(shared);
    current.set(placeOf(hand), shared);
    app.posts[kind].start(caption);
  }

  /** Looks at what has become of it. */
  function answer(hand: Hand, triesAgain: boolean): void {
    const shared = current.get(placeOf(hand));
    const posting = shared && hand.phone.app()?.posts[shared.kind];
    const job = posting?.get();
    if (!posting || !job || (!job.done && !job.error)) return;
    if (job.done) {
      posting.clear();
      current.delete(placeOf(hand));
    } else if (triesAgain) {
      tell(`${hand.phone.name} tries again to share "${shared.caption}"`);
      posting.retry();
    } else {
      tell(`${hand.phone.name} discards "${shared.caption}"`);
      shared.wanted = 'gone';
      posting.discard();
      current.delete(placeOf(hand));
    }
  }

  return {
    acts: [[2.5, share]],

    disturbed(hand, how) {
      for (const [place, shared] of current) {
        // The page of a voice goes with its account, all others are there again.
        const isLost =
          how === 'ended' || (how === 'switched' && shared.kind === 'voice')
            ? shared.on === hand
            : how === 'left' && place === placeOf(hand);
        if (!isLost) continue;
        if (how === 'ended') shared.wanted = fateOf(place, hand, shared.kind);
        // A later run of the app may still tell of it.
        else shared.wanted = how === 'switched' ? 'unseen' : 'unknown';
        current.delete(place);
      }
      if (how === 'left') for (const shared of untoldOf(hand)) shared.wanted = 'unknown';
    },

    asked(hand, title) {
      const isOut = title === 'Your post got through';
      if (!isOut && title !== "Your post didn't get through") return;
      const untold = untoldOf(hand);
      // The alert doesn't say which one it is about: of several it may be any.
      const fate = isOut ? 'public' : 'gone';
      for (const shared of untold) shared.wanted = untold.length === 1 ? fate : 'unknown';
    },

    async mend() {
      const isBusy = () => hands.some((hand) => current.has(placeOf(hand)));
      for (let tries = 0; isBusy() && tries < MOST_TRIES; tries += 1) {
        for (const hand of hands) answer(hand, true);
        if (isBusy()) await clock.pass(PATIENCE_MS);
      }
    },

    faults() {
      const rows = server.app()!.db.all<{ caption: string }>(PUBLIC);
      return all.flatMap(({ caption, wanted }) => {
        const count = rows.filter((row) => row.caption === caption).length;
        if (wanted === 'gone' && count > 0) return [`"${caption}" was discarded or lost, and is public`];
        if (wanted === 'untold' && count > 0) return [`"${caption}" is public without a word to its author`];
        if (count > 1 || (wanted === 'public' && count === 0))
          return [`"${caption}" is public ${count} times`];
        return [];
      });
    },
  };
}
