import { StyleSheet, View } from 'react-native';
import { GatedPress, useMessageLongPress } from '#/components/chat/MessageTouch';
import { soundOf } from '#/components/chat/soundOf';
import { Icon } from '#/components/icons/Icon';
import { SeekArea } from '#/components/voice/SeekArea';
import { Wave } from '#/components/voice/Wave';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { hashStr } from '#/lib/seeded';
import { useRowState, type RowPlayer } from '#/lib/voice/rowPlayer';
import { useFileAddress } from '#/platform/files';

interface Props {
  row: ChatRow;
  player: RowPlayer;
  /** Shapes the waveform, which stays the same for a voice wherever it is shown. */
  seed: string;
  seconds: number;
  bars: number;
  height: number;
  button: { size: number; icon: number; ground?: string; color: string };
  /** The waveform's colours, where it shouldn't have its usual ones. */
  colors?: { played: string; rest: string };
}

/** The button and the waveform of a voice among the messages. */
export function VoicePlayer({ row, player, seed, seconds, bars, height, button, colors }: Props) {
  const { playing, played } = useRowState(player, row._key);
  const longPress = useMessageLongPress();
  const localUri = useFileAddress(row.localUri ?? null) ?? undefined;
  const find = () => soundOf({ ...row, localUri });
  const toggle = () => player.toggle(row._key, find);
  const { size, icon, ground, color } = button;
  return (
    <>
      <GatedPress
        label={playing ? 'Stop' : 'Play voice message'}
        reach={4}
        onPress={toggle}
        style={[
          styles.button,
          { width: size, height: size, borderRadius: size / 2, backgroundColor: ground },
        ]}
      >
        <Icon name={playing ? 'pause' : 'play'} size={icon} color={color} fill={color} strokeWidth={0} />
      </GatedPress>
      <View style={styles.wave}>
        <SeekArea
          played={played}
          durationSec={seconds}
          onSeek={(fraction) => player.seek(row._key, find, fraction)}
          onToggle={toggle}
          onLongPress={longPress}
        >
          <Wave
            seed={hashStr(seed)}
            bars={bars}
            height={height}
            progress={played}
            playing={playing}
            durationSec={seconds || 1}
            playedColor={colors?.played}
            restColor={colors?.rest}
          />
        </SeekArea>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  button: { alignItems: 'center', justifyContent: 'center' },
  wave: { flex: 1, minWidth: 0 },
});
