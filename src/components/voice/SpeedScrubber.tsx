import { useState } from 'react';
import { StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import type { ThemePalette } from '../theme';
import { steppable } from '#/platform/keys';
import { OWN_TOUCHES } from '#/platform/ownTouches';

export const SPEED_MIN = 1;
export const SPEED_MAX = 3;
const STEP = 0.05;

interface Props {
  value: number;
  onChange: (speed: number) => void;
  t: ThemePalette;
  color?: string;
}

/** Chooses a playback speed; a touch that doesn't move changes nothing. */
export function SpeedScrubber({ value, onChange, t, color = t.primary }: Props) {
  const [track, setTrack] = useState({ width: 240 });
  const [startX, setStartX] = useState(0);
  const share = (value - SPEED_MIN) / (SPEED_MAX - SPEED_MIN);

  function grab({ nativeEvent }: GestureResponderEvent) {
    setStartX(nativeEvent.pageX - nativeEvent.locationX);
    // Keeps the menu's own scrolling from taking a finger that strays up or down.
    return true;
  }
  function move({ nativeEvent }: GestureResponderEvent) {
    const x = Math.min(1, Math.max(0, (nativeEvent.pageX - startX) / Math.max(1, track.width)));
    const speed = SPEED_MIN + (SPEED_MAX - SPEED_MIN) * x;
    onChange(Math.round(Math.round(speed / STEP) * STEP * 100) / 100);
  }
  function stepBy(steps: number) {
    const next = Math.round((value + steps * 5 * STEP) * 100) / 100;
    onChange(Math.min(SPEED_MAX, Math.max(SPEED_MIN, next)));
  }

  return (
    <View>
      <View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel="Playback speed"
        aria-valuemin={SPEED_MIN * 100}
        aria-valuemax={SPEED_MAX * 100}
        aria-valuenow={Math.round(value * 100)}
        aria-valuetext={speedLabel(value)}
        {...steppable(stepBy)}
        onLayout={({ nativeEvent }) => setTrack({ width: nativeEvent.layout.width })}
        onStartShouldSetResponder={() => true}
        onMoveShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={grab}
        onResponderMove={move}
        style={[styles.track, OWN_TOUCHES]}
      >
        <View style={[styles.bar, { backgroundColor: t.hairline }]}>
          <View style={[styles.fill, { width: `${share * 100}%`, backgroundColor: color }]} />
        </View>
        <View style={[styles.knob, { left: share * track.width - 10, backgroundColor: color }]} />
      </View>
      <View style={styles.ends}>
        <Text style={[styles.end, { color: t.text2 }]}>{speedLabel(SPEED_MIN)}</Text>
        <Text style={[styles.end, { color: t.text2 }]}>{speedLabel(SPEED_MAX)}</Text>
      </View>
    </View>
  );
}

/** 1.5 is "1.5x". */
export function speedLabel(speed: number): string {
  return `${Math.round(speed * 100) / 100}x`;
}

const styles = StyleSheet.create({
  track: { height: 32, justifyContent: 'center' },
  bar: { height: 4, borderRadius: 2, overflow: 'hidden', pointerEvents: 'none' },
  fill: { height: 4 },
  knob: { position: 'absolute', width: 20, height: 20, borderRadius: 10, pointerEvents: 'none' },
  ends: { flexDirection: 'row', justifyContent: 'space-between' },
  end: { fontSize: 12, fontWeight: '600' },
});
