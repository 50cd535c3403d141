import { useEffect, useEffectEvent } from 'react';
import type { StoredPiece } from '#/contract/overlays';
import type { VideoPlayer } from '#/platform/video';
import { guarded } from '../guarded';

const INTERVAL_S = 0.08;
/** A seek may land this much before a piece. */
const EARLY_S = 0.05;
/** A piece is left this much before its end, as the next report comes after it. */
const LEAVE_S = 0.06;

type Driven = Pick<VideoPlayer, 'currentTime' | 'playing' | 'volume' | 'playbackRate'>;

/** Makes a player play only these pieces, each with its volume and speed, over and over. */
export function useSegmentLoop(
  player: VideoPlayer | null,
  pieces: readonly StoredPiece[] | null,
  isHeld?: () => boolean,
): void {
  const moved = useEffectEvent((time: number) => {
    if (player && !isHeld?.()) guarded(() => keepInside(player, pieces, time));
  });
  const ended = useEffectEvent(() => {
    guarded(() => {
      if (!player) return;
      player.currentTime = pieces?.[0]?.[0] ?? 0;
      player.play();
    });
  });
  useEffect(() => {
    if (!player) return undefined;
    const stops: (() => void)[] = [];
    guarded(() => {
      player.timeUpdateInterval = INTERVAL_S;
      stops.push(player.on('timeUpdate', ({ currentTime }) => moved(currentTime)));
      stops.push(player.on('playToEnd', () => ended()));
    });
    return () => stops.forEach(guarded);
  }, [player]);
}

/** One step of the loop: the player has reached `time`. */
export function keepInside(player: Driven, pieces: readonly StoredPiece[] | null, time: number): void {
  if (!player.playing) return;
  if (!pieces?.length) {
    // Pieces that were there before may have left theirs.
    setLook(player, 1, 1);
    return;
  }
  const piece = pieces.find(([start, end]) => start - EARLY_S <= time && time < end - LEAVE_S);
  if (piece) setLook(player, piece[2] ?? 1, piece[3] ?? 1);
  else player.currentTime = (pieces.find(([start]) => start > time) ?? pieces[0]!)[0];
}

function setLook(player: Driven, vol: number, speed: number): void {
  const volume = Math.max(0, Math.min(1, vol));
  const rate = speed > 0 ? speed : 1;
  if (player.volume !== volume) player.volume = volume;
  if (player.playbackRate !== rate) player.playbackRate = rate;
}
