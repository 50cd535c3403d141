import { guarded } from '../guarded';
import type { ClipPool, Grant } from './clipPool';

export interface ClipDrive {
  setPaused: (paused: boolean) => void;
  setMuted: (muted: boolean) => void;
  stop: () => void;
}

interface Options extends Grant {
  pool: ClipPool;
  address: string;
  paused: boolean;
  muted: boolean;
  /** The player has this video now, and was told to play it unless it is paused. */
  onStart: () => void;
  onTime: (seconds: number, duration: number) => void;
  onDone: () => void;
}

const SECOND_CHANCE_MS = 250;
const REDRAW_MS = 80;
const WATCH_MS = 400;
const WATCHES = 14;
const TICK_S = 0.1;

/** Plays one video on a borrowed player, which may hold another card's between any two of its events. */
export function driveClip({ pool, player, ready, address, ...owner }: Options): ClipDrive {
  let { paused, muted } = owner;
  let started = false;
  let watches = 0;
  let lastTime: number | null = null;
  const holds = () => pool.holds(player, address);

  const stops = [
    player.on('sourceChange', () => start()),
    player.on('statusChange', ({ status }) => {
      if (!started || status !== 'readyToPlay' || !holds()) return;
      if (paused) redraw();
      else if (!player.held) guarded(() => player.play());
    }),
    player.on('timeUpdate', ({ currentTime }) => {
      if (started && holds() && !paused) owner.onTime(currentTime, player.duration);
    }),
    player.on('playToEnd', () => started && holds() && owner.onDone()),
  ];
  const secondChance = setTimeout(() => start(), SECOND_CHANCE_MS);
  let redrawing: ReturnType<typeof setTimeout> | undefined;
  // A player that was handed over may stall without a word. One that a call has silenced is left alone.
  const watching = setInterval(() => {
    watches += 1;
    if (watches === WATCHES) clearInterval(watching);
    if (!started || paused || !holds() || player.held) return;
    const time = player.currentTime;
    if (time === lastTime || !player.playing) guarded(() => player.play());
    lastTime = time;
  }, WATCH_MS);
  guarded(() => {
    player.timeUpdateInterval = TICK_S;
  });
  if (ready) start();

  function start(): void {
    if (started || !holds()) return;
    started = true;
    guarded(() => {
      player.muted = muted;
      if (!paused) player.play();
    });
    redrawing = setTimeout(redraw, REDRAW_MS);
    owner.onStart();
  }

  /** A seek to where it stands makes a resting player draw its picture in the card that has it now. */
  function redraw(): void {
    if (!paused || !holds() || player.status !== 'readyToPlay') return;
    guarded(() => {
      player.currentTime = Math.max(0, player.currentTime);
    });
  }

  return {
    setPaused(next) {
      if (next === paused) return;
      paused = next;
      if (started && holds()) guarded(() => (paused ? player.pause() : player.play()));
    },
    setMuted(next) {
      if (next === muted) return;
      muted = next;
      if (!started || !holds()) return;
      guarded(() => {
        player.muted = muted;
      });
    },
    stop() {
      stops.forEach((stop) => stop());
      clearTimeout(secondChance);
      clearTimeout(redrawing);
      clearInterval(watching);
      if (started && holds()) guarded(() => player.pause());
      started = false;
    },
  };
}
