import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import type { KeptPiece } from '#/contract/overlays';
import { memo } from '#/lib/memo';
import { guarded } from '#/lib/guarded';
import type { VideoPlayer } from '#/platform/video';
import { toPosition, toTime } from './keptTime';
import { MomentScrubber } from '../scrubber/MomentScrubber';
import { TimeText, type TimeHandle } from '../scrubber/TimeText';

interface Props {
  player: VideoPlayer;
  /** null: the video isn't cut. */
  segs: readonly KeptPiece[] | null;
  /** Seconds that the kept pieces play for. */
  total: number;
  seed: string;
}

const COARSE_S = 0.3;

/** Plays and seeks the video as it will be posted. */
export const FinalScrubber = memo(function FinalScrubber({ player, segs, total, seed }: Props) {
  const theme = useTheme();
  const progress = useAnimatedValue(0);
  const [playing, setPlaying] = useState(true);
  const label = useRef<TimeHandle>(null);
  const scrub = useRef<{ resume: boolean } | null>(null);

  const follow = useEffectEvent((time: number) => {
    if (scrub.current) return;
    const position = toPosition(segs, time);
    progress.setValue(total > 0 ? Math.min(1, position / total) : 0);
    label.current?.set(position);
  });
  useEffect(() => {
    const stops: (() => void)[] = [];
    guarded(() => {
      setPlaying(player.playing);
      stops.push(player.on('timeUpdate', ({ currentTime }) => follow(currentTime)));
      stops.push(player.on('playingChange', ({ isPlaying }) => setPlaying(isPlaying)));
    });
    return () => stops.forEach(guarded);
  }, [player]);

  function seek(fraction: number, tolerance: number) {
    const target = Math.max(0, Math.min(total, fraction * total));
    guarded(() => {
      player.seekTolerance = tolerance;
      player.currentTime = toTime(segs, target);
    });
    label.current?.set(target);
  }
  function start(fraction: number) {
    const held = { resume: true };
    scrub.current = held;
    guarded(() => {
      held.resume = player.playing;
      player.pause();
    });
    seek(fraction, COARSE_S);
  }
  function end(fraction: number) {
    const resume = scrub.current?.resume;
    seek(fraction, 0);
    scrub.current = null;
    if (resume) guarded(() => player.play());
  }

  return (
    <View style={[styles.bar, { backgroundColor: theme.fill }]}>
      <IconButton
        icon={playing ? 'pause' : 'play'}
        label={playing ? 'Pause' : 'Play'}
        size={40}
        iconSize={20}
        ground={theme.bg}
        onPress={() => guarded(() => (player.playing ? player.pause() : player.play()))}
      />
      <View style={styles.track}>
        <MomentScrubber
          seed={seed}
          duration={total}
          progress={progress}
          light={!theme.isDark}
          onScrubStart={start}
          onScrub={(fraction) => seek(fraction, COARSE_S)}
          onScrubEnd={end}
        />
      </View>
      <View style={styles.times}>
        <TimeText ref={label} style={[styles.time, { color: theme.text }]} />
        <TimeText key={total} initial={total} style={[styles.time, { color: theme.text2 }]} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    marginHorizontal: 16,
    marginTop: 12,
    paddingHorizontal: 8,
    borderRadius: 28,
  },
  track: { flex: 1 },
  times: { minWidth: 38, alignItems: 'flex-end', marginRight: 6 },
  time: { fontSize: 12, lineHeight: 16, fontWeight: '600' },
});
