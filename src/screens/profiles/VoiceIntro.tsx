import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { Wave } from '#/components/voice/Wave';
import { clockText } from '#/lib/clockText';
import { useStore } from '#/lib/store';
import { preloadUri } from '#/lib/voice/audio';
import { useClip } from '#/lib/voice/useClip';
import { mediaUrl } from '#/media';

interface Props {
  name: string;
  mediaId: string;
  seconds: number;
}

/** How somebody introduces themselves. */
export function VoiceIntro({ name, mediaId, seconds }: Props) {
  const theme = useTheme();
  const clip = useClip({ mediaId, seconds });
  const { playing, played } = useStore(clip.state);
  // So that the first tap is heard at once.
  useEffect(() => void preloadUri(mediaUrl(mediaId)), [mediaId]);
  return (
    <Touchable
      label={playing ? 'Stop voice intro' : 'Play voice intro'}
      onPress={clip.toggle}
      style={[styles.row, { backgroundColor: theme.card }]}
    >
      <View style={[styles.disc, { backgroundColor: theme.text }]}>
        <Icon name={playing ? 'pause' : 'play'} size={13} color={theme.bg} fill={theme.bg} />
      </View>
      <View style={styles.wave}>
        <Wave
          key={name}
          seed={`intro${name}`}
          bars={34}
          height={18}
          playing={playing}
          progress={played}
          durationSec={seconds}
          playedColor={theme.text2}
          restColor={theme.text3}
        />
      </View>
      <Text style={[styles.length, { color: theme.text2 }]}>{clockText(seconds)}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    borderRadius: 22,
    paddingHorizontal: 8,
    marginHorizontal: 16,
    marginTop: 12,
  },
  disc: { width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  wave: { flex: 1 },
  length: { fontSize: 12.5, fontVariant: ['tabular-nums'], marginRight: 6 },
});
