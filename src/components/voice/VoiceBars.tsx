import { useEffect, useMemo, useRef, useState } from 'react';
import { type GestureResponderEvent, Pressable } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { buildBars, hashStr } from '#/lib/seeded';
import { steppable } from '#/platform/keys';
import { Reach } from '../Reach';
import { barPaths } from './barPaths';
import { useWidth } from './useWidth';

interface Props {
  seed?: unknown;
  bars?: number;
  height?: number;
  /** Without one the row fills the space it is given. */
  width?: number;
  progress?: number;
  playing?: boolean;
  played?: string;
  rest?: string;
  onSeek?: (fraction: number) => void;
  /** The share of each bar's slot that its line takes. */
  barGap?: number;
}

/** Above and below the row, where it is tapped as well. */
const ROOM = { top: 12, bottom: 12 };
const WOBBLE_MS = 70;
/** Of a step by keys. */
const STEP = 0.1;

/** A short row of seeded bars that is tapped to seek. */
export function VoiceBars({
  seed = 'v',
  bars = 28,
  height = 24,
  width,
  progress = 0,
  playing = false,
  played = '#fff',
  rest = 'rgba(255,255,255,0.45)',
  onSeek,
  barGap = 0.42,
}: Props) {
  const heights = useMemo(() => buildBars(hashStr(String(seed)), bars), [seed, bars]);
  const [measured, onLayout] = useWidth();
  const [phase, setPhase] = useState(0);
  /** Where in the row a phone's finger came down. */
  const touchedAt = useRef(0);
  useEffect(() => {
    if (!playing) return;
    const timer = setInterval(() => setPhase((before) => before + 0.55), WOBBLE_MS);
    return () => clearInterval(timer);
  }, [playing]);

  const full = width ?? measured;
  function press({ nativeEvent }: GestureResponderEvent) {
    // A browser's touch has a place on the screen, where a story may show the row larger or turned; its click has one here.
    const { offsetX = touchedAt.current } = (nativeEvent ?? {}) as { offsetX?: number };
    if (full > 0) onSeek?.(Math.min(1, Math.max(0, offsetX / full)));
  }
  const line = Math.max(1.6, (full / bars) * barGap);
  const wobble = (bar: number, index: number) =>
    playing ? 0.62 + 0.38 * Math.sin(phase + 0.9 * index + 4 * bar) : 1;
  const paths = barPaths({
    heights,
    width: full,
    height,
    line,
    progress,
    length: (bar, index) => Math.max(line, bar * height * wobble(bar, index)),
  });
  return (
    <Pressable
      accessible={!!onSeek}
      accessibilityRole={onSeek && 'adjustable'}
      accessibilityLabel={onSeek && 'Position'}
      {...(onSeek && {
        'aria-valuemin': 0,
        'aria-valuemax': 100,
        'aria-valuenow': Math.round(progress * 100),
        ...steppable((by) => onSeek(Math.min(1, Math.max(0, progress + by * STEP)))),
      })}
      disabled={!onSeek}
      hitSlop={{ ...ROOM, left: 4, right: 4 }}
      onLayout={onLayout}
      onPressIn={({ nativeEvent }) => {
        touchedAt.current = nativeEvent.locationX ?? 0;
      }}
      onPress={press}
      style={width === undefined ? { height, alignSelf: 'stretch' } : { height, width }}
    >
      {/* As wide as the row: places count from its left edge. */}
      {onSeek && <Reach around={ROOM} />}
      {full > 0 && (
        <Svg width={full} height={height} pointerEvents="none">
          <Path d={paths.rest} stroke={rest} strokeWidth={line} strokeLinecap="round" />
          <Path d={paths.played} stroke={played} strokeWidth={line} strokeLinecap="round" />
        </Svg>
      )}
    </Pressable>
  );
}
