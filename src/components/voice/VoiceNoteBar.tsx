import { useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { fmtMs, playUri, type PlaybackEvent, type PlaybackHandle } from '#/lib/voice/audio';
import { Icon } from '../icons/Icon';
import { Reach } from '../Reach';
import type { ThemePalette } from '../theme';
import { VoiceBars } from './VoiceBars';

interface Props {
  uri?: string | null;
  durationSec?: number;
  seed?: unknown;
  t: ThemePalette;
  width?: number;
  onPlayingChange?: (playing: boolean) => void;
}

/** Around the button, where it takes touches as well. */
const ROOM = 6;
const START_GUARD_MS = 1_200;
const SEEK_GUARD_MS = 800;
const GUARD_REACH_S = 0.4;

/** The compact player of a short voice. Any other sound of the app ends it. */
export function VoiceNoteBar({ uri, durationSec = 0, seed, t, width = 210, onPlayingChange }: Props) {
  const [playing, setPlaying] = useState(false);
  const [position, setPosition] = useState(0);
  const [known, setKnown] = useState(durationSec);
  const [given, setGiven] = useState(durationSec);
  if (given !== durationSec) {
    setGiven(durationSec);
    setKnown(durationSec);
  }
  const handle = useRef<PlaybackHandle | null>(null);
  /** Counts the starts: what an older one still tells, or brings, is none of ours. */
  const run = useRef(0);
  /** Until the player has arrived there, or the time is over, its positions aren't shown. */
  const guard = useRef<{ at: number; until: number } | null>(null);

  useEffect(
    () => () => {
      run.current += 1;
      const left = handle.current;
      handle.current = null;
      queueMicrotask(() => void left?.stop());
    },
    [],
  );

  function show(next: boolean) {
    setPlaying(next);
    onPlayingChange?.(next);
  }

  function rest() {
    handle.current = null;
    guard.current = null;
    setPosition(0);
    show(false);
  }

  async function start(from: number) {
    if (!uri) return;
    run.current += 1;
    const mine = run.current;
    setPosition(from);
    guard.current = from > 0 ? waitFor(from, START_GUARD_MS) : null;
    show(true);
    const begun = await playUri(uri, (event) => mine === run.current && follow(event), { startAt: from });
    if (mine !== run.current) void begun.stop();
    else if (begun.inert) rest();
    else handle.current = begun;
  }

  function follow({ interrupted, didJustFinish, duration, currentTime }: PlaybackEvent) {
    if (interrupted || didJustFinish) {
      run.current += 1;
      return rest();
    }
    if (duration) setKnown(duration);
    const now = currentTime ?? 0;
    const waits = guard.current;
    if (waits && Math.abs(now - waits.at) > GUARD_REACH_S && Date.now() < waits.until) return;
    guard.current = null;
    setPosition(now);
  }

  function toggle() {
    if (!playing) return void start(0);
    run.current += 1;
    const stopped = handle.current;
    rest();
    void stopped?.stop();
  }

  function seek(fraction: number) {
    const target = fraction * known;
    if (!playing || !handle.current) return void start(target);
    guard.current = waitFor(target, SEEK_GUARD_MS);
    handle.current.seekTo(target);
    setPosition(target);
  }

  const left = Math.max(0, Math.round(known - position));
  return (
    <View style={[styles.bar, { backgroundColor: t.fill }]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={playing ? 'Stop' : 'Play voice'}
        hitSlop={ROOM}
        onPress={toggle}
        style={[styles.button, { backgroundColor: t.primary }]}
      >
        <Reach around={ROOM} />
        <Icon name={playing ? 'pause' : 'play'} size={12} color="#fff" fill="#fff" strokeWidth={0} />
      </Pressable>
      <VoiceBars
        seed={seed ?? 'v'}
        bars={30}
        height={24}
        width={width - 110 > 60 ? width - 110 : 100}
        progress={known > 0 ? Math.min(1, position / known) : 0}
        playing={playing}
        played={t.primary}
        rest={t.isDark ? 'rgba(255,255,255,0.28)' : 'rgba(0,0,0,0.22)'}
        onSeek={seek}
      />
      <Text style={[styles.time, { color: t.text2 }]}>{fmtMs((playing ? left : durationSec) * 1000)}</Text>
    </View>
  );
}

function waitFor(at: number, ms: number) {
  return { at, until: Date.now() + ms };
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
  button: { width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  time: { fontSize: 12, fontWeight: '600', fontVariant: ['tabular-nums'], minWidth: 32, textAlign: 'right' },
});
