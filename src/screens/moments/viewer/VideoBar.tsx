import { StyleSheet, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { useTheme } from '#/components/theme';
import type { MomentPost } from '#/contract/moments';
import { MomentScrubber } from '../scrubber/MomentScrubber';
import { TimeText } from '../scrubber/TimeText';
import type { useMomentVideo } from './useMomentVideo';

interface Props {
  post: MomentPost;
  video: ReturnType<typeof useMomentVideo>;
  onToggle: () => void;
  startAt?: number;
  /** Absent: the sound has its switch elsewhere. */
  sound?: { muted: boolean; onMute: () => void };
  /** On the page's ground in the light theme, else on a dark one. */
  onPage?: boolean;
}

const DISC = 34;

/** Plays, pauses and seeks a Moment's video. */
export function VideoBar({ post, video, onToggle, startAt = 0, sound, onPage = false }: Props) {
  const theme = useTheme();
  const { holdLabel, progress, scrubber, paused } = video;
  const light = onPage && !theme.isDark;
  const color = light ? theme.text : '#ffffff';
  const ground = light ? theme.fill : 'rgba(255,255,255,0.14)';
  const disc = { size: DISC, color, ground, reach: 5 };
  return (
    <View>
      <View style={styles.row}>
        <IconButton
          {...disc}
          icon={paused ? 'play' : 'pause'}
          label={paused ? 'Play' : 'Pause'}
          iconSize={15}
          fill={color}
          onPress={onToggle}
        />
        <View style={styles.scrubber}>
          <MomentScrubber
            seed={post.id}
            duration={post.duration_s || 0}
            progress={progress}
            light={light}
            {...scrubber}
          />
        </View>
        {sound && (
          <IconButton
            {...disc}
            icon={sound.muted ? 'volume-off' : 'volume'}
            label={sound.muted ? 'Turn the sound on' : 'Turn the sound off'}
            iconSize={17}
            strokeWidth={2}
            onPress={sound.onMute}
          />
        )}
      </View>
      <View style={[styles.times, sound && styles.inset]}>
        <TimeText ref={holdLabel} initial={startAt} style={[styles.time, { color, opacity: 0.85 }]} />
        <TimeText initial={post.duration_s || 0} style={[styles.time, { color, opacity: 0.55 }]} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  scrubber: { flex: 1 },
  times: { flexDirection: 'row', justifyContent: 'space-between', marginLeft: 44, marginTop: -8 },
  inset: { marginRight: 44 },
  time: { fontSize: 11.5, fontWeight: '600' },
});
