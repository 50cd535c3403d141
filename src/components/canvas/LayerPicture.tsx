import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { GifLayer, StickerLayer, StoryOverlay, TextLayer } from '#/contract/overlays';
import { gifAddress, layerFactor, OVERLAY_REF_WIDTH, type Box } from '#/lib/stories/records';
import { fontStyle } from '#/lib/stories/storyFonts';
import { FastImage } from '../media/FastImage';

/** Layers that are nothing but a picture. */
export type PictureLayer = TextLayer | StickerLayer | GifLayer;

export function isPicture(layer: StoryOverlay): layer is PictureLayer {
  return layer.type === 'text' || layer.type === 'sticker' || layer.type === 'gif';
}

interface Props<Layer> {
  layer: Layer;
  box: Box;
  /** While it is made: the ground is as large as the words need, and their size is told. */
  onSize?: (size: Required<Pick<TextLayer, 'w' | 'h'>>) => void;
}

export function LayerPicture({ layer, ...props }: Props<PictureLayer>) {
  if (layer.type === 'text') return <Words layer={layer} {...props} />;
  if (layer.type === 'sticker') {
    return (
      <Text allowFontScaling={false} style={styles.emoji}>
        {layer.emoji}
      </Text>
    );
  }
  return <Gif layer={layer} />;
}

/** Covers what it lies on before it has come, too. */
function Gif({ layer: { url, ar } }: { layer: GifLayer }) {
  const [isThere, setThere] = useState(false);
  return (
    <FastImage
      source={{ uri: gifAddress(url) }}
      resizeMode="contain"
      onLoad={() => setThere(true)}
      style={[{ width: GIF_WIDTH, height: GIF_WIDTH * (ar || 1) }, !isThere && styles.awaited]}
    />
  );
}

/** Letters are narrower on some devices than on others: the ground still covers what it covered for its author. */
function Words({ layer, box, onSize }: Props<TextLayer>) {
  const { text, color, font, align, bg, w = 0, h = 0 } = layer;
  // The shadow keeps its softness in a box of any size.
  const soft = 1 / layerFactor(box);
  const shadow = {
    textShadowColor: 'rgba(0,0,0,0.45)',
    textShadowRadius: 5 * soft,
    textShadowOffset: { width: 0, height: soft },
  };
  const look = { color: color || '#fff', textAlign: align || 'center' };
  return (
    <View
      style={[
        styles.words,
        bg ? [styles.ground, { backgroundColor: bg }] : null,
        bg && !onSize ? { minWidth: w + 2 * BESIDE, minHeight: h + 2 * ABOVE } : null,
      ]}
    >
      <Text
        allowFontScaling={false}
        onLayout={
          onSize &&
          (({ nativeEvent: { layout } }) => onSize({ w: ceil(layout.width), h: ceil(layout.height) }))
        }
        style={[styles.text, fontStyle(font), look, !bg && shadow]}
      >
        {text || ' '}
      </Text>
    </View>
  );
}

const { ceil } = Math;
/** From the words to the edges of their ground. */
const BESIDE = 10;
const ABOVE = 4;
const GIF_WIDTH = 150;

const styles = StyleSheet.create({
  words: { maxWidth: OVERLAY_REF_WIDTH * 0.9, justifyContent: 'center' },
  ground: { paddingHorizontal: BESIDE, paddingVertical: ABOVE, borderRadius: 8, overflow: 'hidden' },
  text: { fontSize: 30 },
  emoji: { fontSize: 54 },
  awaited: { backgroundColor: '#8e8e93' },
});
