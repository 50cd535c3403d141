import type { PostView } from '#/api/postView';
import { createStore, type Store } from '#/lib/store';
import { audioAvailable, isWarm } from '#/lib/voice/audio';
import { createClip, type ClipSound } from '#/lib/voice/clip';
import { mediaUrl } from '#/media';
import { activity } from '#/platform/appState';
import { makeTime, type TimeStore } from './timeStore';

/** What the page around a voice is like at the moment. */
export interface PageState {
  post: PostView;
  /** On show, uncovered, and nobody records. */
  shouldPlay: boolean;
  commentsOpen: boolean;
  /** Takes over at the end of the voice; without it the voice repeats. */
  onFinished?: (postId: string) => void;
  /** The part that was heard, for the listening reports. */
  onListen: (fraction: number) => void;
}

/** "phone": it has given the sound to a call or another app. */
export type Holder = 'finger' | 'key' | 'phone';

/** Plays the voice of one page for as long as the page should be heard. */
export interface PagePlayback {
  time: TimeStore;
  playing: Store<boolean>;
  /** What holds the voice, if anything does. */
  holding: Store<Holder | null>;
  update: (page: PageState) => void;
  seek: (fraction: number) => void;
  /** Silent until the finger leaves, then on from the same place. */
  hold: () => void;
  release: () => void;
  /** A key holds the voice until the next press, or until the page is left. */
  toggleHold: () => void;
  setRate: (rate: number) => void;
  stop: () => void;
  /** The page is gone for good, or until its next update. */
  leave: () => void;
}

/** A page that is only passed by starts nothing. */
const START_MS = 140;
const REPEAT_MS = 60;
const WATCH_MS = 1400;
/** The tick at which the watch gives up. */
const LAST_TICK = 5;

export function createPagePlayback(first: PageState): PagePlayback {
  let page: PageState = { ...first, shouldPlay: false };
  const time = makeTime(first.post.durationSec);
  const playing = createStore(false);
  const holding = createStore<Holder | null>(null);
  const clip = createClip(soundOf(first.post), {
    owner: 'feed',
    loop: () => !page.onFinished && isInFront(),
    onHeard: (fraction) => page.onListen(fraction),
    onEnd,
  });
  clip.state.subscribe(() => {
    const { playing: isPlaying, held, played, left, position } = clip.state.get();
    if (held) {
      heldAt = position;
      holding.set('phone');
    } else if (holding.get() === 'phone') holding.set(null);
    playing.set(isPlaying);
    time.set({ progress: played, remaining: left, cur: position });
  });
  let heldAt = 0;
  let entering: ReturnType<typeof setTimeout> | undefined;
  let watching: ReturnType<typeof setInterval> | undefined;
  let ticks = 0;

  return {
    time,
    playing,
    holding,
    update(next) {
      const before = page;
      page = next;
      clip.load(soundOf(next.post));
      const plays = canPlay();
      if (plays !== (before.shouldPlay && !!before.post.mediaId)) (plays ? enter : leave)();
      else if (before.commentsOpen && !next.commentsOpen && plays && !playing.get()) void start();
    },
    seek(fraction) {
      if (!canPlay()) return;
      // Words are timed by the length in the post, from which the player's own may differ.
      const progress = Math.min(1, Math.max(0, fraction));
      const second = progress * (page.post.durationSec || 0);
      if (!holding.get() || holding.get() === 'phone') return clip.seekTo(second);
      heldAt = second;
      time.set({ progress, cur: second });
    },
    hold: () => hold('finger'),
    release,
    toggleHold() {
      if (holding.get()) release();
      else if (canPlay()) hold('key');
    },
    setRate: clip.setRate,
    stop,
    leave() {
      page = { ...page, shouldPlay: false };
      leave();
    },
  };

  function hold(by: Holder): void {
    // A second hold keeps the place that was chosen during the first.
    if (!holding.get()) heldAt = clip.state.get().position;
    holding.set(by);
    stop();
  }

  function release(): void {
    if (!holding.get()) return;
    holding.set(null);
    void start(heldAt);
  }

  function canPlay(): boolean {
    return page.shouldPlay && !!page.post.mediaId;
  }

  function enter(): void {
    entering = setTimeout(() => void start(), isWarm(mediaUrl(page.post.mediaId)) ? 0 : START_MS);
    ticks = 0;
    watch();
  }

  function watch(): void {
    clearInterval(watching);
    watching = setInterval(() => {
      if (!isInFront()) ticks = 0;
      if (!isInFront() || playing.get() || holding.get() || page.commentsOpen) return;
      ticks += 1;
      if (ticks >= LAST_TICK) clearInterval(watching);
      else void start();
    }, WATCH_MS);
  }

  function leave(): void {
    clearTimeout(entering);
    clearInterval(watching);
    stop();
    if (holding.get() === 'key') holding.set(null);
  }

  function stop(): void {
    void clip.pause();
    playing.set(false);
  }

  async function start(from = 0): Promise<void> {
    // A finger may let go of a page that is no longer on show.
    if (!canPlay() || holding.get()) return;
    // Where there is no sound at all, trying again would not help: the page looks as if it played.
    if ((await clip.start(from)) === 'refused' && !audioAvailable()) playing.set(true);
  }

  function onEnd(): void {
    time.set({ progress: 1 });
    if (page.onFinished) {
      // The next page needs a moment to come, and must not hear this one begin again.
      watch();
      return page.onFinished(page.post.id);
    }
    if (!isInFront()) return watch();
    entering = setTimeout(() => {
      if (!playing.get() && !holding.get() && !page.commentsOpen) void start();
    }, REPEAT_MS);
  }
}

/** A browser plays on in a tab that was left: no voice begins there again by itself. */
const isInFront = () => activity() === 'active';

function soundOf({ mediaId, durationSec }: PostView): ClipSound {
  return { mediaId, seconds: durationSec };
}
