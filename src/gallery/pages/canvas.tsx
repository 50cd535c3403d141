/*
 * Lays the same story layers out at several widths, both as viewers see them and as the editor
 * draws them, so that differences in placing stand out. Story sizes the box and picks OverlayLayer
 * or the editor's Layers. Two further items open full-screen editors: one frames a picture for a
 * Moment and keeps the result, the other starts a story from a shared post. The last ones show a
 * small tile, a voice layer and a shared Moment on their own.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { OverlayLayer } from '#/components/canvas/OverlayLayer';
import { AppModal } from '#/components/overlay/AppModal';
import { useTheme } from '#/components/theme';
import type { ShareLayer, StoryOverlay } from '#/contract/overlays';
import { createStore } from '#/lib/store';
import { createLayerEditor } from '#/lib/stories/layerEditor';
import type { Box } from '#/lib/stories/records';
import { bgStops } from '#/lib/stories/storyBackgrounds';
import { createLiveStroke } from '#/screens/stories/editor/drawing';
import type { MomentLook } from '#/screens/stories/editor/editorAsset';
import { Layers } from '#/screens/stories/editor/Layers';
import { StoryEditor } from '#/screens/stories/editor/StoryEditor';
import type { Hands } from '#/screens/stories/editor/useHands';
import { StoryCreator } from '#/screens/stories/StoryCreator';
import { BothThemes } from '../BothThemes';
import { Opens } from '../Opens';
import { PHOTO } from '../photo';
import type { GalleryPage } from '../types';

/**
 * Long enough to need wrapping; it serves as a text layer and as the caption of the shared cards.
 */
const LONG = 'A walk along the river before the rain came down on everybody';

/**
 * Positions are shares of the box, so one list fits every width. The drawn line has 30 points: x
 * runs from 0 / 29 = 0 to 29 / 29 = 1, and y waves around 0.86 by at most 0.04, so between 0.82
 * and 0.9.
 */
const LAYERS: StoryOverlay[] = [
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
  { type: 'gif', url: '/gifs/v1/gifs/files/sun-still.gif', ar: 1, x: 0.3, y: 0.36, rotate: -12 },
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

/**
 * `as const` keeps the literal types here and below; widened to string, values such as 'builtin'
 * and 'share' would no longer fit the layer types.
 */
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

interface StoryProps {
  width: number;
  overlays: StoryOverlay[];
  /** As its author sees it. */
  made?: boolean;
}

/**
 * The box is always half as tall again as it is wide: 320 gives 480, 430 gives 645 and the tile of
 * 120 gives 180. Both branches get that same box, which is what makes them comparable.
 */
function Story({ width, overlays, made = false }: StoryProps) {
  const box = { w: width, h: width * 1.5 };
  return (
    <View testID={`${made ? 'made' : 'seen'} ${width}`} style={[styles.box, { width: box.w, height: box.h }]}>
      <LinearGradient colors={bgStops('dusk')} end={{ x: 1, y: 1 }} style={StyleSheet.absoluteFill} />
      {made ? <Made overlays={overlays} box={box} /> : <OverlayLayer overlays={overlays} box={box} />}
    </View>
  );
}

/**
 * The editor, the live stroke and the stores are made once per mount by the lazy initialiser. Made
 * on each render, they would lose their contents; the price is that a later change of `overlays`
 * isn't picked up.
 */
function Made({ overlays, box }: { overlays: StoryOverlay[]; box: Box }) {
  const [parts] = useState(() => ({
    editor: createLayerEditor(overlays),
    stroke: createLiveStroke(),
    inHand: createStore<Hands['nudge'] | null>(null),
    writtenAt: { current: null },
  }));
  return <Layers {...parts} box={box} playing={null} onRequestEdit={nothing} onDelete={nothing} />;
}

/** Opens again as it was left. */
function Look() {
  const { text2 } = useTheme();
  // Null until an edit is finished. Done stores the look and closes, while cancel just closes, so
  // the last finished look survives and is given back as `initial`. The aspect of 0.75 is that of
  // the picture itself, 300 / 400.
  const [look, setLook] = useState<MomentLook | null>(null);
  return (
    <>
      <Opens label="A Moment’s look">
        {(open, close) => (
          <AppModal visible={open} statusBarTranslucent>
            <StoryEditor
              asset={{ uri: PHOTO, kind: 'image', width: 300, height: 400 }}
              moment={{ aspect: 0.75, initial: look }}
              onCancel={close}
              onDone={(done) => {
                setLook(done);
                close();
              }}
            />
          </AppModal>
        )}
      </Opens>
      <Text testID="look" style={{ color: text2 }}>
        {JSON.stringify(look)}
      </Text>
    </>
  );
}

/**
 * Declared below the components that use it, which works because they read it when rendered, after
 * the whole module has run.
 */
const nothing = () => undefined;
/**
 * Read while `page` is being built, so this list and `pictures` must stay above it.
 */
const widths = [320, 390, 430];
/** Without voice notes: one that is still on the phone has other bars. */
const pictures = [...LAYERS.filter(({ type }) => type !== 'voice'), { ...voice, y: 0.7, scale: 0.8 }];

/**
 * The first entries come from two modes times three widths: 'on show' at 320, 390 and 430, then
 * 'in its editor' at the same three.
 */
export const page: GalleryPage = {
  title: 'canvas',
  items: [
    ...[false, true].flatMap((made) =>
      widths.map((width) => ({
        name: `${made ? 'in its editor' : 'on show'}, ${width} wide`,
        draw: () => <Story width={width} overlays={pictures} made={made} />,
      })),
    ),
    {
      name: 'a Moment is framed',
      draw: () => (
        <BothThemes>
          <Look />
        </BothThemes>
      ),
    },
    {
      name: 'a shared post becomes a story',
      // Takes `type` off each layer, because the creator is given the card without it; `kind`
      // stays and tells the two apart, as key and in the label.
      draw: () =>
        [voice, moment].map(({ type, ...card }) => (
          <Opens key={card.kind} label={`Share a ${card.kind}`}>
            {(open, close) => (
              <AppModal visible={open} statusBarTranslucent>
                <StoryCreator open shareCard={card} token="" onClose={close} onPostingStart={nothing} />
              </AppModal>
            )}
          </Opens>
        )),
    },
    { name: 'a tile', draw: () => <Story width={120} overlays={LAYERS} /> },
    { name: 'a voice', draw: () => <Story width={300} overlays={LAYERS} /> },
    { name: 'a shared Moment', draw: () => <Story width={300} overlays={[moment]} /> },
  ],
};

/**
 * Clipping matters because some layers sit at or near the edge, such as the text at x 0. The
 * negative margin moves the box 16 outwards, past the side where its neighbours start.
 */
const styles = StyleSheet.create({
  box: { overflow: 'hidden', alignSelf: 'flex-start', marginHorizontal: -16 },
});
