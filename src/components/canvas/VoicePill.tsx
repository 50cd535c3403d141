import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import type { VoiceLayer } from '#/contract/overlays';
import { BRAND_LINE } from '#/lib/brand';
import { fmtMs } from '#/lib/voice/audio';
import { Icon } from '../icons/Icon';
import { Touchable } from '../Touchable';
import { VoiceBars } from '../voice/VoiceBars';
import { useStoryVoice } from './useStoryVoice';

interface Props {
  durationMs?: number;
  playing?: boolean;
  /** The same seed draws the same bars. */
  seed?: string;
  /** The part that was heard, 0 to 1. Without one all bars are lit. */
  progress?: number;
  /** Without it the button can't be pressed. */
  onToggle?: () => void;
  onSeek?: (fraction: number) => void;
}

/** A voice note as it lies on a story, 236 wide. */
export function VoicePill({
  durationMs = 0,
  playing = false,
  seed = 'voice',
  progress = 1,
  onToggle,
  onSeek,
}: Props) {
  return (
    <View style={styles.card}>
      <LinearGradient
        colors={['rgba(255,138,92,0.32)', 'rgba(255,92,122,0.10)', 'rgba(0,0,0,0)']}
        start={CORNER}
        end={OPPOSITE}
        style={styles.tint}
      />
      <LinearGradient colors={BRAND_LINE} start={CORNER} end={{ x: 1, y: 0 }} style={styles.edge} />
      <View style={styles.top}>
        <LinearGradient colors={BRAND_LINE} start={CORNER} end={OPPOSITE} style={styles.badge}>
          <Icon name="mic" size={10.5} color="#fff" strokeWidth={2.4} />
        </LinearGradient>
        <Text style={styles.label}>VOICE NOTE</Text>
        <Text style={styles.length}>{fmtMs(durationMs)}</Text>
      </View>
      <View style={styles.bottom}>
        <PlayButton size={44} iconSize={18} playing={playing} onPress={onToggle} />
        <VoiceBars
          seed={seed}
          bars={26}
          width={156}
          height={30}
          progress={progress}
          playing={playing}
          onSeek={onSeek}
        />
      </View>
    </View>
  );
}

interface PlayProps {
  size: number;
  iconSize: number;
  playing: boolean;
  onPress?: () => void;
}

export function PlayButton({ size, iconSize, playing, onPress }: PlayProps) {
  return (
    <Touchable
      label={playing ? 'Stop' : 'Play'}
      disabled={!onPress}
      reach={onPress ? 8 : 0}
      onPress={onPress}
    >
      <LinearGradient
        colors={BRAND_LINE}
        start={CORNER}
        end={OPPOSITE}
        style={[styles.centred, { width: size, height: size, borderRadius: size / 2 }]}
      >
        <Icon name={playing ? 'pause' : 'play'} size={iconSize} color="#fff" />
      </LinearGradient>
    </Touchable>
  );
}

interface VoiceOverlayProps {
  layer: VoiceLayer;
  autoPlay: boolean;
  paused: boolean;
}

/** A voice note on a story, together with its sound. */
export function VoiceOverlay({ layer, autoPlay, paused }: VoiceOverlayProps) {
  const { media_id, uri, duration_s, durationMs = 0 } = layer;
  const seconds = duration_s || durationMs / 1000;
  const sound = media_id ? { mediaId: media_id } : { uri };
  const { playing, played, toggle, seek } = useStoryVoice({ ...sound, seconds, autoPlay, paused });
  return (
    <VoicePill
      durationMs={seconds * 1000}
      playing={playing}
      seed={media_id ?? uri ?? 'v'}
      progress={playing ? played : undefined}
      onToggle={toggle}
      onSeek={seek}
    />
  );
}

const CORNER = { x: 0, y: 0 };
const OPPOSITE = { x: 1, y: 1 };

const styles = StyleSheet.create({
  card: {
    width: 236,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.14)',
    backgroundColor: 'rgba(22,20,30,0.9)',
    boxShadow: '0 5px 14px rgba(0,0,0,0.4)',
    overflow: 'hidden',
    // Beside its button and its bars the story beneath takes the touches.
    pointerEvents: 'box-none',
  },
  tint: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  edge: { position: 'absolute', left: 0, right: 0, top: 0, height: 2.5, pointerEvents: 'none' },
  // The border takes one point of each side.
  top: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 11,
    paddingTop: 9,
    pointerEvents: 'none',
  },
  badge: { width: 18, height: 18, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
  label: { flex: 1, color: 'rgba(255,255,255,0.72)', fontSize: 11, fontWeight: '700', letterSpacing: 0.4 },
  length: { color: '#fff', fontSize: 12, fontWeight: '700', fontVariant: ['tabular-nums'] },
  bottom: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 11,
    paddingTop: 8,
    paddingBottom: 11,
    pointerEvents: 'box-none',
  },
  centred: { alignItems: 'center', justifyContent: 'center' },
});
