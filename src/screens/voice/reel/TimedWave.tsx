import { type GestureResponderEvent, StyleSheet, Text, View } from 'react-native';
import { Wave } from '#/components/voice/Wave';
import { clockText } from '#/lib/clockText';
import { SeekArea } from '#/components/voice/SeekArea';
import { speedLabel } from '#/components/voice/SpeedScrubber';
import { type TimeStore, useTime } from './timeStore';
import { controlMark } from './useReelPaging';

interface Props {
  time: TimeStore;
  seed: number;
  durationSec: number;
  playing: boolean;
  /** What the listener does to let a held voice go on. */
  held: string | false;
  speed: number;
  ink: string;
  rest: string;
  dim: string;
  disabled: boolean;
  /** `seek` goes to the tapped place. */
  onTap: (event: GestureResponderEvent, seek: () => void) => void;
  onSeek: (fraction: number) => void;
  /** Holds the voice, or lets it go on. */
  onToggle: () => void;
}

/** The waveform, and under it the time that has passed and what is left. */
export function TimedWave(props: Props) {
  const { time, seed, durationSec, playing, held, speed, ink, rest, dim, disabled } = props;
  const { progress, remaining, cur } = useTime(time);
  const left = `-${clockText(playing ? remaining : durationSec)}`;
  const rate = speed === 1 ? '' : `  ·  ${speedLabel(speed)}`;
  return (
    <View {...controlMark('wave')}>
      <SeekArea
        played={progress}
        durationSec={durationSec}
        disabled={disabled}
        hitSlop={{ top: 10, bottom: 10 }}
        onTap={props.onTap}
        onSeek={props.onSeek}
        onToggle={props.onToggle}
      >
        <Wave
          seed={seed}
          bars={58}
          height={78}
          progress={progress}
          playing={playing}
          durationSec={durationSec}
          playedColor={ink}
          restColor={rest}
        />
      </SeekArea>
      <View style={styles.times}>
        <Text style={[styles.time, { color: dim }]}>{clockText(cur)}</Text>
        {/* A held page is darker, and what the listener is told to do must stand out from it. */}
        <Text style={[styles.time, { color: held ? ink : dim }]}>
          {held ? `Paused — ${held} to continue` : left + rate}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  times: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 4 },
  time: { fontSize: 12, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
