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

export function LayerPicture({ layer, box }: { layer: PictureLayer; box: Box }) {
  if (layer.type === 'text') return <Words layer={layer} box={box} />;
  if (layer.type === 'sticker') return <Text style={styles.emoji}>{layer.emoji}</Text>;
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

function Words({ layer, box }: { layer: TextLayer; box: Box }) {
  const { text, color, font, align, bg } = layer;
  // The shadow keeps its softness in a box of any size.
  const soft = 1 / layerFactor(box);
  const shadow = {
    textShadowColor: 'rgba(0,0,0,0.45)',
    textShadowRadius: 5 * soft,
    textShadowOffset: { width: 0, height: soft },
  };
  const look = { color: color || '#fff', textAlign: align || 'center' };
  return (
    <View style={[styles.words, bg ? [styles.ground, { backgroundColor: bg }] : null]}>
      <Text style={[styles.text, fontStyle(font), look, !bg && shadow]}>{text || ' '}</Text>
    </View>
  );
}

const GIF_WIDTH = 150;

const styles = StyleSheet.create({
  words: { maxWidth: OVERLAY_REF_WIDTH * 0.9 },
  ground: { paddingHorizontal: 10, paddingVertical: 4, borderRadius: 8, overflow: 'hidden' },
  text: { fontSize: 30 },
  emoji: { fontSize: 54 },
  awaited: { backgroundColor: '#8e8e93' },
});
