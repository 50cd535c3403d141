import { StyleSheet, Text, View } from 'react-native';
import { useStore } from '#/lib/store';
import { fmtMs } from '#/lib/voice/audio';
import { useClip } from '#/lib/voice/useClip';
import type { ThemePalette } from '../theme';
import { useOnSwitch } from '../useOnSwitch';
import { VoiceBars } from './VoiceBars';
import { IconButton } from '../IconButton';

interface Props {
  uri?: string | null;
  durationSec?: number;
  seed?: unknown;
  t: ThemePalette;
  width?: number;
  onPlayingChange?: (playing: boolean) => void;
}

/** The compact player of a short voice. Any other sound of the app ends it. */
export function VoiceNoteBar({ uri, durationSec = 0, seed, t, width = 210, onPlayingChange }: Props) {
  const clip = useClip({ uri, seconds: durationSec });
  const { playing, played, left } = useStore(clip.state);
  useOnSwitch(playing, () => onPlayingChange?.(playing));
  return (
    <View style={[styles.bar, { backgroundColor: t.fill }]}>
      <IconButton
        icon={playing ? 'pause' : 'play'}
        label={playing ? 'Stop' : 'Play voice'}
        size={28}
        iconSize={12}
        color="#fff"
        fill="#fff"
        strokeWidth={0}
        ground={t.primary}
        reach={6}
        onPress={clip.toggle}
      />
      <VoiceBars
        seed={seed ?? 'v'}
        bars={30}
        height={24}
        width={width - 110 > 60 ? width - 110 : 100}
        progress={played}
        playing={playing}
        played={t.primary}
        rest={t.isDark ? 'rgba(255,255,255,0.28)' : 'rgba(0,0,0,0.22)'}
        onSeek={clip.seek}
      />
      <Text style={[styles.time, { color: t.text2 }]}>{fmtMs((playing ? left : durationSec) * 1000)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 10,
    borderRadius: 18,
    paddingVertical: 7,
    paddingLeft: 8,
    paddingRight: 12,
  },
  time: { fontSize: 12, fontWeight: '600', fontVariant: ['tabular-nums'], minWidth: 32, textAlign: 'right' },
});
