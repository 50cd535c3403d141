import { useEffect, useState } from 'react';
import { StyleSheet, View, type GestureResponderEvent } from 'react-native';
import { memo } from '#/lib/memo';
import { steppable } from '#/platform/keys';
import { useWidth } from './useWidth';

interface Props {
  /** Heights of the bars, 0 to 1. */
  shape: readonly number[];
  progress?: number;
  height?: number;
  playing?: boolean;
  onSeek?: (fraction: number) => void;
  rest?: string;
}

const FIRST = [255, 177, 61] as const;
const LAST = [255, 106, 26] as const;
const WOBBLE_MS = 90;
/** Of a step by keys. */
const STEP = 0.1;

/** The bars of a take that was just recorded. */
export const TakeWave = memo(function TakeWave({
  shape,
  progress = 0,
  height = 30,
  playing = false,
  onSeek,
  rest = 'rgba(255,255,255,0.3)',
}: Props) {
  const [width, onLayout] = useWidth();
  const [beat, setBeat] = useState(0);
  useEffect(() => {
    if (!playing) return;
    const timer = setInterval(() => setBeat((count) => count + 1), WOBBLE_MS);
    return () => clearInterval(timer);
  }, [playing]);

  const played = Math.round(progress * shape.length);
  const seek = ({ nativeEvent }: GestureResponderEvent) => {
    if (width > 0) onSeek?.(Math.min(1, Math.max(0, nativeEvent.locationX / width)));
  };
  const touches = onSeek && {
    accessibilityRole: 'adjustable' as const,
    accessibilityLabel: 'Position',
    'aria-valuemin': 0,
    'aria-valuemax': 100,
    'aria-valuenow': Math.round(progress * 100),
    ...steppable((by) => onSeek(Math.min(1, Math.max(0, progress + by * STEP)))),
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderGrant: seek,
    onResponderMove: seek,
  };
  return (
    <View
      onLayout={onLayout}
      pointerEvents={onSeek ? 'auto' : 'none'}
      style={[styles.row, { height }]}
      {...touches}
    >
      {shape.map((bar, index) => {
        const isPlayed = index < played;
        const wobble = playing && isPlayed ? 0.55 + 0.45 * Math.abs(Math.sin(0.85 * beat + 0.7 * index)) : 1;
        const look = {
          height: Math.max(3, bar * height * wobble),
          backgroundColor: isPlayed ? grade(index / Math.max(1, shape.length - 1)) : rest,
        };
        // The row itself is the touch target: positions count from its left edge.
        return <View key={index} pointerEvents="none" style={[styles.bar, look]} />;
      })}
    </View>
  );
});

function grade(part: number): string {
  return `rgb(${FIRST.map((from, index) => Math.round(from + ((LAST[index] ?? from) - from) * part)).join(',')})`;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 2, alignSelf: 'stretch' },
  bar: { flex: 1, borderRadius: 2 },
});
