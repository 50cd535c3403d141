/*
 * Draws one piece of a chat scene as a square picture inside a view that either holds a fixed pose
 * or follows its layer's clock.
 */
import { StyleSheet } from 'react-native';
import { pieceKeyframes, pieceSide, type StageSize, stillPose } from '#/lib/chatScenes/keyframes';
import type { SceneLayer, ScenePiece } from '#/lib/chatScenes/types';
import { memo } from '#/lib/memo';
import { type Clock, KeyframeView } from '#/platform/keyframes';
import { SvgPicture } from '#/platform/picture';

interface Props {
  layer: SceneLayer;
  piece: ScenePiece;
  clock: Clock;
  size: StageSize;
  still: boolean;
}

export const SceneSprite = memo(function SceneSprite({ layer, piece, clock, size, still }: Props) {
  const side = pieceSide(piece, size);
  // A still sprite gets no clock at all. Side, pose and table all come from the same `size`, so
  // they have to change together.
  const motion = still
    ? { pose: stillPose(layer, piece, size) }
    : { clock, table: pieceKeyframes(layer, piece, size) };
  return (
    <KeyframeView {...motion} style={[styles.sprite, { width: side, height: side }]}>
      <SvgPicture xml={piece.xml} width={side} height={side} />
    </KeyframeView>
  );
});

const styles = StyleSheet.create({ sprite: { position: 'absolute', left: 0, top: 0 } });
