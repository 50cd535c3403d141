import { StyleSheet, Text, View } from 'react-native';
import type { PostView } from '#/api/postView';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { Wave } from '#/components/voice/Wave';
import { preloadUri } from '#/lib/voice/audio';
import { clockText } from '#/lib/clockText';
import { useStore } from '#/lib/store';
import { mediaUrl } from '#/media';
import { SeekArea } from '#/components/voice/SeekArea';
import type { CardPlayback } from './cardPlayback';

/** The only part of a card that draws again while it plays. */
export function PlayerRow({ post, playback }: { post: PostView; playback: CardPlayback }) {
  const { mediaId, durationSec } = post;
  const theme = useTheme();
  const { playing, played, left } = useStore(playback.state);
  const names = post.people.length > 0 ? post.people : [post.authorName || post.handle];
  const isSilent = !mediaId;
  const toggle = () => (playing ? playback.pause() : playback.start());

  return (
    <View style={styles.row}>
      <Touchable
        label={playing ? 'Pause' : 'Play'}
        disabled={isSilent}
        onPressIn={() => !playing && preloadUri(mediaUrl(mediaId))}
        onPress={toggle}
        style={[styles.play, { backgroundColor: theme.text }, isSilent && styles.disabled]}
      >
        <View style={styles.icon}>
          <Icon name={playing ? 'pause' : 'play'} size={20} color={theme.bg} fill={theme.bg} />
        </View>
      </Touchable>
      <SeekArea
        played={played}
        durationSec={durationSec}
        disabled={isSilent}
        onSeek={playback.seek}
        onToggle={toggle}
        style={styles.wave}
      >
        <Wave
          seed={`${names.join('')}${durationSec}`}
          bars={54}
          height={40}
          progress={played}
          playing={playing}
          durationSec={durationSec}
        />
      </SeekArea>
      <Text style={[styles.time, { color: theme.text2 }]}>{clockText(playing ? left : durationSec)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 14, marginTop: 12 },
  play: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.35 },
  // In a browser a touch on the picture of a disabled button would reach nobody, not even the card.
  icon: { pointerEvents: 'none' },
  wave: { flex: 1 },
  time: { fontSize: 13, fontWeight: '600', fontVariant: ['tabular-nums'], minWidth: 32, textAlign: 'right' },
});
