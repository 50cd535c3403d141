/*
 * Shows the chosen clip's volume or speed and lets one slider change either. The clip comes from
 * the trimmer's state and is translated into a stop number; the slider's answer is translated back
 * and given to `setVolume` or `setSpeed`, which changes the state and so draws the panel again.
 * Only the choice between the two tabs is kept here.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useStore } from '#/lib/store';
import { GlassSlider } from './GlassSlider';
import { SILENT, type Trimmer } from './trimmer';

/**
 * The slider's stops are places in this list, so their spacing on the track says nothing about the
 * factor. The list must rise, because `nearest` settles ties by order.
 */
const SPEEDS = [0.25, 0.5, 0.75, 1, 1.25, 1.5, 2, 2.5, 3, 4];
const PER_FACTOR = 20;
/**
 * Stops are twentieths of the factor: 40 stops reach 2, or 200%, and stop 20 is the unchanged
 * 100%. Stop 12 gives 0.6, shown as 60%.
 */
const SOUND = { steps: 40, restIndex: 20, ticks: [0, 10, 20, 30, 40] };
/**
 * Has to change along with `SPEEDS`: 9 is its last place and 3 the place of 1×. The dots stand at
 * 0.25×, 1×, 2×, 3× and 4×.
 */
const SPEED = { steps: 9, restIndex: 3, ticks: [0, 3, 6, 8, 9] };

/** The volume or the speed of the chosen clip. */
export function Panel({ trimmer }: { trimmer: Trimmer }) {
  const theme = useTheme();
  const [mode, setMode] = useState<'Sound' | 'Speed'>('Sound');
  const { vol, speed } = useStore(trimmer.state, ({ clips, index }) => clips[index] ?? clips[0]!);
  const isSound = mode === 'Sound';
  const isMuted = vol <= SILENT;
  const isPlain = Math.abs(speed - 1) <= SILENT;
  const volume = isMuted ? 'Muted' : `${Math.round(vol * 100)}%`;
  // The clip's real speed, also when it is not one of the stops: at 1.3 the text says 1.3× while
  // the knob stands at 1.25×.
  const value = isSound ? volume : `${speed}×`;
  // `remember` runs once as a touch starts, and the setters do not call it, so a whole drag is
  // taken back by one undo.
  return (
    <View style={[styles.panel, { backgroundColor: theme.card }]}>
      <View style={styles.row}>
        <View accessibilityRole="tablist" style={[styles.modes, { backgroundColor: theme.fill }]}>
          {(['Sound', 'Speed'] as const).map((name) => (
            <Touchable
              key={name}
              accessibilityRole="tab"
              aria-selected={name === mode}
              reach={{ top: 6, bottom: 6 }}
              onPress={() => setMode(name)}
              style={[styles.mode, name === mode && { backgroundColor: theme.text }]}
            >
              <Text style={[styles.modeText, { color: name === mode ? theme.bg : theme.text2 }]}>{name}</Text>
            </Touchable>
          ))}
        </View>
        <Text style={[styles.value, { color: theme.text }]}>{value}</Text>
        <View style={styles.side}>
          {isSound ? (
            <IconButton
              icon={isMuted ? 'volume-off' : 'volume'}
              label={isMuted ? 'Unmute the clip' : 'Mute the clip'}
              size={38}
              iconSize={19}
              reach={4}
              color={isMuted ? '#ffffff' : theme.text}
              ground={isMuted ? '#ff6b81' : theme.fill}
              onPress={trimmer.toggleMute}
            />
          ) : (
            <Touchable
              label="Normal speed"
              disabled={isPlain}
              reach={4}
              onPress={trimmer.resetSpeed}
              style={[styles.plain, { backgroundColor: theme.fill, opacity: isPlain ? 0.4 : 1 }]}
            >
              <Text style={[styles.modeText, { color: theme.text }]}>1×</Text>
            </Touchable>
          )}
        </View>
      </View>
      <GlassSlider
        label={isSound ? 'Volume' : 'Speed'}
        valueText={value}
        {...(isSound ? SOUND : SPEED)}
        index={isSound ? Math.round(vol * PER_FACTOR) : nearest(speed)}
        onStart={trimmer.remember}
        onIndex={(at) => (isSound ? trimmer.setVolume(at / PER_FACTOR) : trimmer.setSpeed(SPEEDS[at]!))}
      />
    </View>
  );
}

/** The lower one when two are as near. */
function nearest(speed: number): number {
  // 1.75 is 0.25 away from both 1.5 and 2; `indexOf` finds the first, so the answer is place 5,
  // which is 1.5.
  const far = SPEEDS.map((stop) => Math.abs(stop - speed));
  return far.indexOf(Math.min(...far));
}

const styles = StyleSheet.create({
  panel: { gap: 8, padding: 12, borderRadius: 20 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  modes: { flexDirection: 'row', padding: 3, borderRadius: 17 },
  mode: { height: 28, justifyContent: 'center', paddingHorizontal: 12, borderRadius: 14 },
  modeText: { fontSize: 13, fontWeight: '700' },
  value: { flexGrow: 1, fontSize: 17, fontWeight: '800', textAlign: 'center', fontVariant: ['tabular-nums'] },
  // As wide as the switch, where there is room, so that the value stands in the middle.
  side: { width: 140, flexShrink: 1, alignItems: 'flex-end' },
  plain: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
});
