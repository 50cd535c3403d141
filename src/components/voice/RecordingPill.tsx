import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { BRAND_A } from '#/lib/brand';
import { useStore } from '#/lib/store';
import { fmtMs } from '#/lib/voice/audio';
import type { TakeEngine } from '#/lib/voice/take';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';
import { LiveDot, LiveVoiceWave } from './LiveVoiceWave';

interface Props {
  engine: TakeEngine;
  /** Of the wave. */
  height?: number;
  style?: StyleProp<ViewStyle>;
}

/** A recording that runs, between the buttons that throw it away and send it: its level and its time. */
export function RecordingPill({ engine, height = 26, style }: Props) {
  const theme = useTheme();
  const level = useAnimatedValue(0);
  const { phase, seconds } = useStore(engine.state);
  return (
    <View style={[styles.pill, { backgroundColor: theme.fill, borderColor: theme.hairline }, style]}>
      <LiveDot amp={level} size={7} />
      <LiveVoiceWave
        recorder={engine.recorder}
        active={phase === 'recording'}
        amp={level}
        onLevel={engine.addLevel}
        color={BRAND_A}
        height={height}
      />
      <Text style={[styles.time, { color: theme.text }]}>{fmtMs(seconds * 1000)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 8,
    paddingRight: 12,
    paddingVertical: 6,
    borderRadius: 999,
    borderWidth: StyleSheet.hairlineWidth,
  },
  time: {
    minWidth: 34,
    fontSize: 13,
    fontWeight: '600',
    fontVariant: ['tabular-nums'],
    textAlign: 'right',
  },
});
