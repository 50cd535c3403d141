/*
 * Picks the still of a Moment and, where it was edited, draws it through EditedFrame at a size
 * that covers the box. What reaches beyond the box is cut off evenly on both sides.
 */
import { StyleSheet, View } from 'react-native';
import type { MomentPost } from '#/contract/moments';
import { memo } from '#/lib/memo';
import { mediaUrl } from '#/media';
import { FastImage } from '../media/FastImage';
import { EditedFrame } from './EditedFrame';

interface Props {
  moment: Pick<MomentPost, 'media_kind' | 'media_id' | 'aspect' | 'edit'> & { poster_id?: string | null };
  /** Of the box that it covers. */
  width: number;
  height: number;
}

/** A small still of a Moment as its author framed it, with what they laid over it. Fills its parent. */
export const MomentPicture = memo(function MomentPicture({ moment, width, height }: Props) {
  const { media_kind, media_id, poster_id, edit } = moment;
  // A video is shown by its poster, and without a usable address nothing is drawn.
  const uri = mediaUrl(media_kind === 'video' ? poster_id : media_id);
  if (!uri) return null;
  if (!edit) return <FastImage source={{ uri }} style={StyleSheet.absoluteFill} />;
  const aspect = moment.aspect || 1;
  // Aspect is width over height. For a box of 100 by 100, an aspect of 0.5 gives 100 by 200, and
  // an aspect of 2 gives 200 by 100.
  const w = Math.max(width, height * aspect);
  // As the size is handed on, EditedFrame needn't measure and hide the picture first.
  const size = { w, h: w / aspect };
  return (
    <View style={styles.box}>
      <View style={{ width: size.w, height: size.h }}>
        <EditedFrame edit={edit} size={size}>
          <FastImage source={{ uri }} resizeMode="contain" style={StyleSheet.absoluteFill} />
        </EditedFrame>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  box: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    pointerEvents: 'none',
  },
});
