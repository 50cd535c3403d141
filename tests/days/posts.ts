import type { PostKind } from './client';
import { KEPT_MS, PATIENCE_MS, type Day, type Habit, type Hand } from './world';

/** Something that somebody wants to show to all. */
interface Shared {
  on: Hand;
  place: string;
  kind: PostKind;
  caption: string;
  /** In ms. */
  at: number;
  /**
   * "untold": the app was ended before it told its author whether it is out, and tells that later. "unseen": it may have
   * told it before, while they were in another account. "kept": the same of a voice, which goes on if its author wants it.
   * "alone": a voice that goes on without its page.
   */
  wanted: 'public' | 'gone' | 'untold' | 'unseen' | 'kept' | 'alone' | 'unknown';
  job?: { isGone?: boolean } | null;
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
    all.filter(({ place, wanted }) => place === placeOf(hand) && /untold|unseen|kept|alone/.test(wanted));

  /** When the app ends. */
  function fateOf(shared: Shared, hand: Hand): Shared['wanted'] {
    const { place, kind } = shared;
    if (place !== placeOf(hand)) return 'unseen';
    if (hand.phone.app()?.posts[kind].get()?.done) return 'public';
    return kind === 'voice' && isKept(shared) ? 'kept' : 'untold';
  }

  const isKept = ({ on, at, caption }: Shared) => clock.now() - at >= KEPT_MS || on.phone.hasKept(caption);

  function share(hand: Hand): void {
    const app = hand.phone.app();
    if (!app?.session()) return;
    if (current.has(placeOf(hand))) return answer(hand, chance.happens(0.5));
    const kind = chance.pick(KINDS);
    const caption = `${kind} ${all.length} of ${hand.owner.name}`;
    tell(`${hand.phone.name} shares "${caption}"`);
    const shared: Shared = {
      on: hand,
      place: placeOf(hand),
      kind,
      caption,
      at: clock.now(),
      wanted: 'public',
    };
    all.push(shared);
    current.set(placeOf(hand), shared);
    app.posts[kind].start(caption);
    shared.job = app.posts[kind].get();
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

  /** Answers on Home that a voice is to be sent again. */
  function shareAgain(hand: Hand): boolean {
    if (!hand.phone.app()?.shareVoicesAgain()) return false;
    tell(`${hand.phone.name} wants voices shared again`);
    for (const shared of untoldOf(hand)) if (shared.wanted === 'kept') shared.wanted = 'alone';
    return true;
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
        if (how === 'ended') shared.wanted = fateOf(shared, hand);
        // A later run of the app may still tell of it.
        else shared.wanted = how === 'switched' ? 'alone' : 'unknown';
        current.delete(place);
      }
      if (how === 'ended') {
        for (const shared of all)
          if (shared.on === hand && shared.wanted === 'alone' && !isKept(shared)) shared.wanted = 'unknown';
      }
      if (how === 'left') for (const shared of untoldOf(hand)) shared.wanted = 'unknown';
    },

    asked(hand, title) {
      const isOut = title === 'Your post got through';
      if (!isOut && title !== "Your post didn't get through") return;
      const untold = untoldOf(hand);
      // The alert doesn't say which one it is about: of several it may be any.
      const fate = isOut ? 'public' : 'gone';
      for (const shared of untold) {
        if (shared.wanted === 'alone') continue;
        // What is lost of a voice is asked.
        if (shared.wanted === 'kept') shared.wanted = isOut ? 'alone' : 'kept';
        else shared.wanted = untold.length === 1 ? fate : 'unknown';
      }
    },

    async mend() {
      for (let tries = 0; tries < MOST_TRIES; tries += 1) {
        const again = hands.filter(shareAgain);
        for (const hand of hands) answer(hand, true);
        if (again.length === 0 && !hands.some((hand) => current.has(placeOf(hand)))) break;
        await clock.pass(PATIENCE_MS);
      }
    },

    faults() {
      const rows = server.app()!.db.all<{ caption: string }>(PUBLIC);
      return all.flatMap(({ caption, wanted, job }) => {
        const count = rows.filter((row) => row.caption === caption).length;
        const isGone = wanted === 'gone' || (wanted === 'alone' && job?.isGone);
        if (isGone && count > 0) return [`"${caption}" was discarded or lost, and is public`];
        if (/untold|kept/.test(wanted) && count > 0)
          return [`"${caption}" is public without a word to its author`];
        if (count > 1 || (/public|alone|kept/.test(wanted) && !isGone && count === 0))
          return [`"${caption}" is public ${count} times`];
        return [];
      });
    },
  };
}
