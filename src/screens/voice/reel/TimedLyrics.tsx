import { LyricsStage, type LyricsProps } from './LyricsStage';
import { type TimeStore, useTime } from './timeStore';

/** The lyrics follow the voice by themselves, so the page around them isn't drawn again. */
export function TimedLyrics({ time, ...rest }: Omit<LyricsProps, 'curTimeSec'> & { time: TimeStore }) {
  return <LyricsStage {...rest} curTimeSec={useTime(time).cur} />;
}
