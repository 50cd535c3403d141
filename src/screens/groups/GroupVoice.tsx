import { StyleSheet, Text, View } from 'react-native';
import { GatedPress } from '#/components/chat/MessageTouch';
import { soundOf } from '#/components/chat/soundOf';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Wave } from '#/components/voice/Wave';
import { BRAND_B } from '#/lib/brand';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { hashStr } from '#/lib/seeded';
import { fmtMs } from '#/lib/voice/audio';
import { useRowState, type RowPlayer } from '#/lib/voice/rowPlayer';
import { useFileAddress } from '#/platform/files';

interface Props {
  row: ChatRow;
  own: boolean;
  player: RowPlayer;
}

export function GroupVoice({ row, own, player }: Props) {
  const theme = useTheme();
  const { playing, played } = useRowState(player, row._key);
  const localUri = useFileAddress(row.localUri ?? null) ?? undefined;
  const ground = own ? '#fff' : theme.text;
  return (
    <View style={styles.row}>
      <GatedPress
        label={playing ? 'Stop' : 'Play voice message'}
        reach={6}
        onPress={() => player.toggle(row._key, () => soundOf({ ...row, localUri }))}
        style={[styles.button, { backgroundColor: ground }]}
      >
        <Icon name={playing ? 'pause' : 'play'} size={12} {...solid(own ? BRAND_B : theme.bg)} />
      </GatedPress>
      <View style={styles.wave}>
        <Wave
          seed={hashStr(row._key)}
          bars={18}
          height={24}
          progress={playing ? played : 0}
          playing={playing}
          durationSec={row.duration_s || 1}
          playedColor={own ? '#fff' : theme.text}
          restColor={own ? 'rgba(255,255,255,0.4)' : theme.hairline}
        />
      </View>
      <Text style={[styles.time, { color: own ? '#fff' : theme.text2 }]}>
        {fmtMs((row.duration_s || 0) * 1000)}
      </Text>
    </View>
  );
}

const solid = (color: string) => ({ color, fill: color, strokeWidth: 0 });

const styles = StyleSheet.create({
  row: { width: 190, flexDirection: 'row', alignItems: 'center', gap: 9 },
  button: { width: 30, height: 30, borderRadius: 15, alignItems: 'center', justifyContent: 'center' },
  wave: { flex: 1 },
  time: { fontSize: 11, fontVariant: ['tabular-nums'] },
});
