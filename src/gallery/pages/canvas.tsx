import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import { OverlayLayer } from '#/components/canvas/OverlayLayer';
import type { ShareLayer, StoryOverlay } from '#/contract/overlays';
import { bgStops } from '#/lib/storyBackgrounds';
import { PHOTO } from '../photo';
import type { GalleryPage } from '../types';

const LONG = 'A walk along the river before the rain came down on everybody';

export const LAYERS: StoryOverlay[] = [
  { type: 'text', text: LONG, color: '#ffffff', font: 'classic', align: 'center', bg: null, y: 0.12 },
  { type: 'text', text: 'Left edge', color: '#ffffff', font: 'serif', align: 'center', bg: '#ff2d4b', x: 0 },
  {
    type: 'text',
    text: 'Script',
    color: '#ffd23d',
    font: 'script',
    align: 'center',
    bg: null,
    x: 0.8,
    y: 0.3,
  },
  { type: 'sticker', emoji: '🌈', x: 0.8, y: 0.52, scale: 1.6, rotate: 20 },
  { type: 'gif', url: PHOTO, ar: 0.75, x: 0.3, y: 0.36, rotate: -12 },
  { type: 'voice', media_id: 'none', duration_s: 65, y: 0.7 },
  {
    type: 'draw',
    strokes: [
      {
        brush: 'marker',
        color: '#37d67a',
        width: 22,
        pts: Array.from({ length: 30 }, (_, at) => [at / 29, 0.86 + 0.04 * Math.sin(at / 2)]),
      },
    ],
  },
];

const author = { username: 'mae', name: 'Mae', avatar_kind: 'builtin', avatar_ref: 'v10' } as const;
const shared = { type: 'share', post_id: 'none', media_id: '', caption: LONG, ...author } as const;
const voice: ShareLayer = { ...shared, kind: 'voice', audio_id: '', duration_s: 83 };
const moment: ShareLayer = {
  ...shared,
  kind: 'moment',
  media_kind: 'video',
  poster_id: null,
  aspect: 3,
  edit: null,
};

function Story({ width, overlays }: { width: number; overlays: StoryOverlay[] }) {
  const box = { w: width, h: width * 1.5 };
  return (
    <View testID={`story ${width}`} style={[styles.box, { width: box.w, height: box.h }]}>
      <LinearGradient colors={bgStops('dusk')} end={{ x: 1, y: 1 }} style={StyleSheet.absoluteFill} />
      <OverlayLayer overlays={overlays} box={box} />
    </View>
  );
}

export const page: GalleryPage = {
  title: 'canvas',
  items: [
    ...[120, 320, 390, 430].map((width) => ({
      name: `${width} wide`,
      draw: () => <Story width={width} overlays={LAYERS} />,
    })),
    { name: 'a shared voice post', draw: () => <Story width={300} overlays={[voice]} /> },
    { name: 'a shared Moment', draw: () => <Story width={300} overlays={[moment]} /> },
  ],
};

const styles = StyleSheet.create({ box: { overflow: 'hidden', alignSelf: 'flex-start' } });
