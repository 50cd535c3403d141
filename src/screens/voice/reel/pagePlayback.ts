import type { PostView } from '#/api/postView';
import { audioAvailable, isWarm, playUri, type PlaybackEvent, type PlaybackHandle } from '#/lib/voice/audio';
import { createStore, type Store } from '#/lib/store';
import { mediaUrl } from '#/media';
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

/** Plays the voice of one page for as long as the page should be heard. */
export interface PagePlayback {
  time: TimeStore;
  playing: Store<boolean>;
  holding: Store<boolean>;
  update: (page: PageState) => void;
  seek: (fraction: number) => void;
  /** Silent until the finger leaves, then on from the same place. */
  hold: () => void;
  release: () => void;
  setRate: (rate: number) => void;
  stop: () => void;
  /** The page is gone for good, or until its next update. */
  leave: () => void;
}

/** A page that is only passed by starts nothing. */
const START_MS = 140;
const REPEAT_MS = 60;
const WATCH_MS = 1400;
/** The watch gives up at this one. */
const LAST_TICK = 5;

export function createPagePlayback(first: PageState): PagePlayback {
  let page: PageState = { ...first, shouldPlay: false };
  const time = makeTime(first.post.durationSec);
  const playing = createStore(false);
  const holding = createStore(false);
  let handle: PlaybackHandle | null = null;
  /** Raised at each start and stop: what an older one still reports counts for nothing. */
  let generation = 0;
  let starting = false;
  let rate = 1;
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
      const plays = canPlay();
      if (plays !== (before.shouldPlay && !!before.post.mediaId)) (plays ? enter : leave)();
      else if (before.commentsOpen && !next.commentsOpen && plays && !playing.get()) void start();
    },
    seek(fraction) {
      if (!page.post.mediaId) return;
      const part = Math.min(1, Math.max(0, fraction));
      const duration = page.post.durationSec || 0;
      const target = part * duration;
      if (!playing.get() || !handle) return void start(target);
      handle.seekTo(target);
      time.set({ progress: part, remaining: Math.max(0, Math.round(duration - target)), cur: target });
    },
    hold() {
      holding.set(true);
      heldAt = time.get().progress * (page.post.durationSec || 0);
      if (playing.get()) stop();
    },
    release() {
      if (!holding.get()) return;
      holding.set(false);
      void start(heldAt);
    },
    setRate(next) {
      rate = next;
      handle?.setRate(next);
    },
    stop,
    leave() {
      page = { ...page, shouldPlay: false };
      leave();
    },
  };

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
      if (playing.get() || holding.get() || starting || page.commentsOpen) return;
      ticks += 1;
      if (ticks >= LAST_TICK) clearInterval(watching);
      else void start();
    }, WATCH_MS);
  }

  function leave(): void {
    clearTimeout(entering);
    clearInterval(watching);
    stop();
  }

  function stop(): void {
    generation += 1;
    starting = false;
    const stopped = handle;
    handle = null;
    stopped?.stop().catch(() => undefined);
    playing.set(false);
  }

  async function start(from = 0): Promise<void> {
    // A finger may let go of a page that is no longer on show.
    if (!canPlay()) return;
    const { mediaId, durationSec } = page.post;
    const duration = durationSec || 0;
    time.set({
      progress: duration > 0 ? from / duration : 0,
      remaining: Math.max(0, duration - from),
      cur: from,
    });
    playing.set(true);
    generation += 1;
    const mine = generation;
    starting = true;
    const started = await playUri(mediaUrl(mediaId), (event) => mine === generation && follow(event), {
      rate,
      startAt: from,
      owner: 'feed',
      loop: () => !page.onFinished,
    });
    if (mine !== generation) return void started.stop().catch(() => undefined);
    starting = false;
    // Refused or overtaken; where there is no sound at all, trying again would not help.
    if (started.blocked || (started.inert && audioAvailable())) playing.set(false);
    else handle = started;
  }

  function follow(event: PlaybackEvent): void {
    const length = page.post.durationSec || 0;
    if (event.didLoop) {
      page.onListen(1);
      time.set({ progress: 0, remaining: length, cur: 0 });
    } else if (event.didJustFinish || event.interrupted) end(!!event.didJustFinish);
    else {
      const duration = event.duration || length;
      const position = event.currentTime || 0;
      if (duration > 0) page.onListen(position / duration);
      time.set({
        progress: duration > 0 ? position / duration : 0,
        remaining: Math.max(0, Math.round(duration - position)),
        cur: position,
      });
    }
  }

  function end(finished: boolean): void {
    if (finished) page.onListen(1);
    playing.set(false);
    time.set({ progress: finished ? 1 : 0, remaining: page.post.durationSec || 0, cur: 0 });
    handle = null;
    if (!finished) return;
    if (page.onFinished) {
      // The next page needs a moment to come, and must not hear this one begin again.
      watch();
      return page.onFinished(page.post.id);
    }
    const mine = generation;
    setTimeout(() => {
      if (mine === generation && !page.commentsOpen) void start();
    }, REPEAT_MS);
  }
}
