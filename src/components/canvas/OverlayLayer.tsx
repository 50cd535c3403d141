import { StyleSheet, Text } from 'react-native';
import type { MentionLayer, ShareLayer, StoryOverlay } from '#/contract/overlays';
import { memo } from '#/lib/memo';
import type { Box } from '#/lib/stories/records';
import { Touchable } from '../Touchable';
import { PlainLayers } from './PlainLayers';
import { ShareCard } from './ShareCard';
import { VoiceOverlay } from './VoicePill';

interface Props {
  overlays: readonly StoryOverlay[] | null | undefined;
  /** Of the media that the layers belong to. */
  box: Box;
  onPressMention?: (layer: MentionLayer) => void;
  /** "box-none" lets through what no layer takes. */
  pointerEvents?: 'box-none' | 'none';
  /** The story is held or covered: what sounds on it waits. */
  paused?: boolean;
  /** Makes shared posts play; a tap on one hands it over. */
  onShareMenu?: (layer: ShareLayer) => void;
  onHold?: (held: boolean) => void;
}

/** All that lies over a story's photo or video, the same in a box of any size. */
export const OverlayLayer = memo(function OverlayLayer(props: Props) {
  const { overlays, box, pointerEvents, paused = false, onPressMention, onShareMenu, onHold } = props;
  const first = overlays?.find(({ type }) => type === 'voice');

  function draw(layer: StoryOverlay) {
    if (layer.type === 'voice')
      return <VoiceOverlay layer={layer} autoPlay={layer === first} paused={paused} />;
    if (layer.type === 'share')
      return <ShareCard layer={layer} live={onShareMenu && { paused, onMenu: onShareMenu, onHold }} />;
    if (layer.type !== 'mention') return null;
    return (
      <Touchable onPress={() => onPressMention?.(layer)} style={styles.mention}>
        <Text allowFontScaling={false} style={styles.name}>
          @{layer.username}
        </Text>
      </Touchable>
    );
  }
  return <PlainLayers overlays={overlays} box={box} pointerEvents={pointerEvents} draw={draw} />;
});

const styles = StyleSheet.create({
  mention: {
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 8,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  name: { color: '#fff', fontSize: 20, fontWeight: '800' },
});
