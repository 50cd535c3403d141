import { type ReactNode, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { type LayoutRectangle, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { noteScene } from '#/art/notes/catalogue';
import { haze } from '#/art/notes/haze';
import { CH, CW, type NoteSprite } from '#/art/notes/types';
import { LOW_END } from '#/lib/device';
import { memo } from '#/lib/memo';
import { clipped } from '#/platform/clip';
import { type Clock, createClock, KeyframeView } from '#/platform/keyframes';
import { SvgPicture, warmSvg } from '#/platform/picture';
import { idlePose, idleTable, playTable, sideOf } from './pieceTable';
import { wordsWidth } from './wordsWidth';

const IDLE_MS = 2800;
const NO_SCENE = '#222';

interface Props {
  sceneId: string | null | undefined;
  width: number;
  /** A change plays the scene again. */
  playKey?: unknown;
  /** Shows the end of the play. */
  still?: boolean;
  radius?: number;
  style?: StyleProp<ViewStyle>;
  /** Stands in the card's middle. */
  children?: ReactNode;
  /** What it says, where it is words: their lines spare the figures. */
  text?: string;
  /** It takes all the width there is. */
  wide?: boolean;
}

/** A note's scene: it plays once when it is shown, and holds its last picture. */
export const NoteCard = memo(function NoteCard({
  sceneId,
  width,
  playKey = 0,
  still = false,
  radius = 24,
  style,
  children,
  text,
  wide = false,
}: Props) {
  const scene = noteScene(sceneId);
  const k = width / CW;
  const play = useMemo(() => createClock({ duration: scene?.dur ?? 1 }), [scene]);
  const [idle] = useState(() => createClock({ duration: IDLE_MS, endless: true }));
  // Before the first picture: a card at rest never shows its beginning.
  useLayoutEffect(() => {
    if (still) play.finish();
    else play.start();
    return play.stop;
  }, [play, playKey, still]);
  useEffect(() => {
    if (still || LOW_END) return;
    idle.start();
    return idle.stop;
  }, [idle, still]);

  const [words, setWords] = useState<LayoutRectangle>();
  const inset = 22 * k + 8;
  const most = width - 2 * inset;
  const maxWidth = scene?.aisle && text ? Math.min(most, wordsWidth(text, k)) : most;
  const box = { width, height: Math.round(CH * k), borderRadius: radius };
  return (
    <View testID="note card" style={[styles.card, { backgroundColor: scene?.paper ?? NO_SCENE }, box, style]}>
      <NoteBg sceneId={sceneId} />
      {scene && children !== undefined && words && (
        <View style={[styles.haze, around(words)]}>
          <SvgPicture xml={haze(scene.paper)} />
        </View>
      )}
      {scene?.sprites.map((sprite, index) => (
        <Piece key={`${scene.id}_${index}`} sprite={sprite} k={k} play={play} idle={idle} />
      ))}
      {children !== undefined && (
        <View style={[styles.middle, { paddingHorizontal: inset }]}>
          <View
            onLayout={({ nativeEvent }) => setWords(nativeEvent.layout)}
            style={wide ? styles.wide : [styles.words, { maxWidth }]}
          >
            {children}
          </View>
        </View>
      )}
    </View>
  );
});

/** The haze reaches beyond the words. */
function around({ x, y, width, height }: LayoutRectangle): ViewStyle {
  return { left: x - width * 0.2, top: y - height * 0.4, width: width * 1.4, height: height * 1.8 };
}

/** The paper and the picture behind a scene, over all of its parent. */
export const NoteBg = memo(function NoteBg({
  sceneId,
  style,
}: {
  sceneId: string | null | undefined;
  style?: StyleProp<ViewStyle>;
}) {
  const scene = noteScene(sceneId);
  return (
    <View style={[styles.ground, scene && { backgroundColor: scene.paper }, style]}>
      {scene && <SvgPicture xml={scene.bg} />}
    </View>
  );
});

/** Makes a scene's background ready to be drawn at once. */
export function warmNoteBg(sceneId: string | null | undefined): void {
  const scene = noteScene(sceneId);
  if (scene) warmSvg(scene.bg);
}

interface PieceProps {
  sprite: NoteSprite;
  k: number;
  play: Clock;
  idle: Clock;
}

/** One sprite. Its endless motion goes on within the frame that its play moves. */
const Piece = memo(function Piece({ sprite, k, play, idle }: PieceProps) {
  const side = sideOf(sprite, k);
  const table = useMemo(() => playTable(sprite, k), [sprite, k]);
  const picture = <SvgPicture xml={sprite.xml} width={side} height={side} />;
  return (
    <KeyframeView clock={play} table={table} style={[styles.piece, { width: side, height: side }]}>
      {sprite.idle ? (
        <Idling motion={sprite.idle} k={k} clock={idle}>
          {picture}
        </Idling>
      ) : (
        picture
      )}
    </KeyframeView>
  );
});

interface IdlingProps {
  motion: NonNullable<NoteSprite['idle']>;
  k: number;
  clock: Clock;
  children: ReactNode;
}

function Idling({ motion, k, clock, children }: IdlingProps) {
  const table = useMemo(() => (LOW_END ? null : idleTable(motion, k)), [motion, k]);
  const pose = useMemo(() => idlePose(motion, k), [motion, k]);
  if (!table) return <KeyframeView pose={pose}>{children}</KeyframeView>;
  return (
    <KeyframeView clock={clock} table={table}>
      {children}
    </KeyframeView>
  );
}

const styles = StyleSheet.create({
  card: clipped,
  ground: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  piece: { position: 'absolute', left: 0, top: 0 },
  words: { alignItems: 'center' },
  wide: { alignSelf: 'stretch' },
  haze: { position: 'absolute', pointerEvents: 'none' },
  middle: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
