import { StyleSheet, Text, View, type Animated } from 'react-native';
import { Icon, type IconName } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { LiveDot, LiveVoiceWave } from '#/components/voice/LiveVoiceWave';
import { TakeWave } from '#/components/voice/TakeWave';
import { BRAND_A } from '#/lib/brand';
import { clockText } from '#/lib/clockText';
import { shapeFromLevels } from '#/lib/voice/levelMeter';
import { useStore } from '#/lib/store';
import { isRecording, type TakeEngine, type TakeState } from '#/lib/voice/take';
import { hideKeyboard } from '#/platform/keyboard';
import { Orb, type OrbFace } from './Orb';
import { Touchable } from '#/components/Touchable';

const RECORDING_COLOR = '#ff3b4f';
const FLAT = shapeFromLevels([]);

interface Props {
  engine: TakeEngine;
  sending: boolean;
  /** Called right before the present take, if there is one, is dropped. */
  onGiveUp: () => void;
}

/** Where the post's voice is recorded and listened to. */
export function RecordBlock({ engine, sending, onGiveUp }: Props) {
  const theme = useTheme();
  const level = useAnimatedValue(0);
  const now = useStore(engine.state);
  const playing = useStore(engine.preview.state, (preview) => preview.playing);
  const hasTake = now.take !== null;
  const recording = isRecording(now);
  const record = () => {
    hideKeyboard();
    onGiveUp();
    void engine.start();
  };
  const remove = () => {
    onGiveUp();
    engine.discard();
  };
  return (
    <View style={styles.block}>
      <Status now={now} playing={playing} level={level} />
      <Text style={[styles.timer, { color: theme.text }]}>{clockText(now.seconds)}</Text>
      <View style={styles.wave}>
        {recording ? (
          <LiveVoiceWave
            recorder={engine.recorder}
            active={now.phase === 'recording'}
            color={BRAND_A}
            height={64}
            barW={3.5}
            gap={3}
            fadeTo={theme.bg}
            amp={level}
            onLevel={engine.addLevel}
          />
        ) : (
          <Preview engine={engine} now={now} seekable={hasTake && !sending} />
        )}
      </View>
      <View style={styles.buttons}>
        {hasTake ? (
          <SmallBtn icon="trash" label="Delete" disabled={sending} onPress={remove} />
        ) : (
          <View style={styles.small} />
        )}
        <Orb
          face={faceOf(now, playing)}
          level={level}
          disabled={sending}
          onPress={recording ? () => void engine.stop() : hasTake ? engine.togglePreview : record}
        />
        {hasTake ? (
          <SmallBtn icon="mic" label="Redo" disabled={sending} onPress={record} />
        ) : (
          <View style={styles.small} />
        )}
      </View>
      <Text style={[styles.note, { color: theme.text3 }]}>
        {recording ? 'Tap to stop' : hasTake ? 'Listen back before you share' : 'Up to 30 minutes'}
      </Text>
    </View>
  );
}

function Status({ now, playing, level }: { now: TakeState; playing: boolean; level: Animated.Value }) {
  const theme = useTheme();
  if (isRecording(now)) {
    return (
      <View style={styles.status}>
        <LiveDot amp={level} color={RECORDING_COLOR} />
        <Text style={[styles.label, { color: RECORDING_COLOR }]}>Recording</Text>
      </View>
    );
  }
  const label = playing ? 'Playing' : now.take ? 'Your take' : 'Tap to record';
  return (
    <View style={styles.status}>
      <Text style={[styles.label, { color: theme.text2 }]}>{label}</Text>
    </View>
  );
}

interface PreviewProps {
  engine: TakeEngine;
  now: TakeState;
  seekable: boolean;
}

/** Follows the playback by itself, so that nothing around it draws again. */
function Preview({ engine: { preview }, now: { shape, take }, seekable }: PreviewProps) {
  const theme = useTheme();
  const { played, playing } = useStore(preview.state);
  return (
    <TakeWave
      shape={shape ?? FLAT}
      height={56}
      progress={played}
      playing={playing}
      onSeek={seekable ? preview.seek : undefined}
      rest={take ? theme.text3 : theme.hairline}
    />
  );
}

interface SmallBtnProps {
  icon: IconName;
  label: string;
  disabled: boolean;
  onPress: () => void;
}

function SmallBtn({ icon, label, disabled, onPress }: SmallBtnProps) {
  const theme = useTheme();
  return (
    <Touchable disabled={disabled} onPress={onPress} style={[styles.small, disabled && styles.dim]}>
      <View style={[styles.smallDisc, { backgroundColor: theme.fill }]}>
        <Icon name={icon} size={20} color={theme.text} strokeWidth={1.8} />
      </View>
      <Text style={[styles.smallLabel, { color: theme.text2 }]}>{label}</Text>
    </Touchable>
  );
}

function faceOf(now: TakeState, playing: boolean): OrbFace {
  if (isRecording(now)) return 'stop';
  if (!now.take) return 'record';
  return playing ? 'pause' : 'play';
}

const styles = StyleSheet.create({
  block: { alignItems: 'center', paddingTop: 20, paddingBottom: 24 },
  status: { flexDirection: 'row', alignItems: 'center', gap: 4, height: 20 },
  label: { fontSize: 12, fontWeight: '700', letterSpacing: 1.2, textTransform: 'uppercase' },
  timer: { fontSize: 56, lineHeight: 68, fontWeight: '200', fontVariant: ['tabular-nums'] },
  wave: { alignSelf: 'stretch', justifyContent: 'center', height: 64, marginTop: 8, marginHorizontal: 24 },
  buttons: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  // The discs stand level with the orb, their labels below.
  small: { width: 72, alignItems: 'center', gap: 6, paddingTop: 21 },
  smallDisc: { width: 46, height: 46, borderRadius: 23, alignItems: 'center', justifyContent: 'center' },
  smallLabel: { fontSize: 12, fontWeight: '600' },
  dim: { opacity: 0.5 },
  note: { fontSize: 13 },
});
