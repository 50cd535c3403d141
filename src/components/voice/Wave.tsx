import { useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useTheme } from '../theme';
import { memo } from '#/lib/memo';
import { buildBars, hashStr } from '#/lib/seeded';
import { barPaths } from './barPaths';
import { useWidth } from './useWidth';

interface Props {
  /** The same seed always gives the same shape. */
  seed?: unknown;
  bars?: number;
  height?: number;
  /** Played fraction, 0 to 1. */
  progress?: number;
  playing?: boolean;
  /** Moves the played part on between two progress reports. */
  durationSec?: number;
  playedColor?: string;
  restColor?: string;
}

const MAX_AHEAD_S = 0.4;
const SMALL_STEP_BACK_S = 0.45;

/** The waveform of a recorded voice. */
export const Wave = memo(function Wave({
  seed = 1,
  bars = 54,
  height = 40,
  progress = 0,
  playing = false,
  durationSec = 12,
  playedColor,
  restColor,
}: Props) {
  const theme = useTheme();
  const [heights] = useState(() => buildBars(typeof seed === 'number' ? seed : hashStr(String(seed)), bars));
  const [width, onLayout] = useWidth(`wave ${bars} ${height}`);
  const shown = useShownProgress({ progress, playing, durationSec, bars });
  const line = Math.max(1.5, (width / bars) * 0.42);
  const paths = useMemo(
    () =>
      barPaths({
        heights,
        width,
        height,
        line,
        progress: shown,
        length: (bar) => Math.max(2, bar * height * 0.9),
      }),
    [heights, width, height, line, shown],
  );
  return (
    <View pointerEvents="none" onLayout={onLayout} style={{ height, alignSelf: 'stretch' }}>
      {width > 0 && (
        <Svg width={width} height={height}>
          <Path
            d={paths.rest}
            stroke={restColor ?? theme.hairline}
            strokeWidth={line}
            strokeLinecap="round"
          />
          <Path
            d={paths.played}
            stroke={playedColor ?? theme.text}
            strokeWidth={line}
            strokeLinecap="round"
          />
        </Svg>
      )}
    </View>
  );
});

type Playing = Required<Pick<Props, 'progress' | 'playing' | 'durationSec' | 'bars'>>;

/** Moves in whole bars, so a voice of any length draws at most once for each. */
function useShownProgress({ progress, playing, durationSec, bars }: Playing): number {
  const inBars = (fraction: number) => Math.round(Math.min(1, Math.max(0, fraction || 0)) * bars) / bars;
  const [shown, setShown] = useState(() => inBars(progress));
  const anchor = useRef({ progress, at: 0, moves: false, playing: false });

  useEffect(() => {
    const before = anchor.current;
    const starts = playing && !before.playing;
    const moves = playing && !starts && (before.moves || progress !== before.progress);
    anchor.current = { progress, at: Date.now(), moves, playing };
  }, [progress, playing]);

  useEffect(() => {
    if (!playing || !durationSec) return;
    let frame = requestAnimationFrame(function follow() {
      const { progress: from, at, moves } = anchor.current;
      if (moves) {
        const elapsed = Math.min(MAX_AHEAD_S, (Date.now() - at) / 1000);
        const target = inBars(from + elapsed / durationSec);
        // A report that lands just behind what is shown doesn't pull the bars back; a seek does.
        setShown((now) => (target < now && now - target <= SMALL_STEP_BACK_S / durationSec ? now : target));
      }
      frame = requestAnimationFrame(follow);
    });
    return () => cancelAnimationFrame(frame);
    // eslint-disable-next-line react-hooks/exhaustive-deps -- `inBars` follows from `bars`
  }, [playing, durationSec, bars]);

  const still = inBars(progress);
  if (!playing && shown !== still) setShown(still);
  return playing ? shown : still;
}
