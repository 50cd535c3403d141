import { useEffect, useMemo, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { chatScene } from '#/lib/chatScenes/build';
import type { StageSize } from '#/lib/chatScenes/keyframes';
import { memo } from '#/lib/memo';
import { activity, onActivity } from '#/platform/appState';
import { createClock } from '#/platform/keyframes';
import { SvgPicture } from '#/platform/picture';
import { SceneSprite } from './SceneSprite';
import { useStaged } from './useStaged';

interface Props {
  id: string | null | undefined;
  /** One moment of the scene, without any motion. */
  still?: boolean;
  /** Stops where it is, while its screen is hidden. */
  hold?: boolean;
  /** Brings the pieces a few at a time, so that the screen around them isn't held up. */
  stage?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A chat's animated background: a still picture, and sprites that follow one clock for each of their layers. */
export const ChatScene = memo(function ChatScene({
  id,
  still = false,
  hold = false,
  stage = false,
  style,
}: Props) {
  const scene = chatScene(id);
  const [size, setSize] = useState<StageSize | null>(null);
  const inFront = useInFront();
  const clocks = useMemo(
    () => scene?.layers.map(({ dur }) => createClock({ duration: dur, endless: true })) ?? [],
    [scene],
  );
  const count = scene?.pieces.length ?? 0;
  const shown = useStaged(count, stage && !still, size && scene);

  const runs = !still && !hold && inFront && size !== null;
  useEffect(() => {
    if (!runs) return;
    clocks.forEach((clock) => clock.start());
    return () => clocks.forEach((clock) => clock.stop());
    // A new size moves all pieces, and they set out again together.
  }, [runs, clocks, size]);

  if (!scene) return null;
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setSize((before) => grown(before, { w: layout.width, h: layout.height }));
  return (
    <View
      pointerEvents="none"
      onLayout={measure}
      style={[styles.stage, { backgroundColor: scene.paper }, style]}
    >
      <View
        renderToHardwareTextureAndroid
        style={size ? [styles.corner, { width: size.w, height: size.h }] : StyleSheet.absoluteFill}
      >
        <SvgPicture xml={scene.bg} />
      </View>
      {size &&
        scene.pieces
          .slice(0, shown)
          .map((piece) => (
            <SceneSprite
              key={piece.key}
              layer={scene.layers[piece.layer]!}
              piece={piece}
              clock={clocks[piece.layer]!}
              size={size}
              still={still}
            />
          ))}
    </View>
  );
});

/** The keyboard makes the view lower and a rounding makes it narrower; the scene stands still through both. */
function grown(before: StageSize | null, now: StageSize): StageSize | null {
  if (now.w <= 0 || now.h <= 0) return before;
  if (before && Math.abs(now.w - before.w) <= 1 && now.h - before.h <= 1) return before;
  return { w: now.w, h: Math.max(now.h, before?.h ?? 0) };
}

function useInFront(): boolean {
  const [now, setNow] = useState(activity);
  useEffect(() => onActivity(setNow), []);
  return now !== 'background';
}

const styles = StyleSheet.create({
  stage: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  corner: { position: 'absolute', left: 0, top: 0 },
});
