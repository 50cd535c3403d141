import { useRef, type RefObject } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { EditedFrame } from '#/components/canvas/EditedFrame';
import { fitFor, knownAspect, useMomentAspect } from '#/components/canvas/momentAspect';
import { FastImage } from '#/components/media/FastImage';
import { measureInFrame } from '#/components/measure';
import { useTheme } from '#/components/theme';
import { useLag } from '#/components/useLag';
import type { MomentPost } from '#/contract/moments';
import { fmtCount, viewsText } from '#/lib/fmtCount';
import { CARD, useCardFocus } from '#/lib/moments/cardFocus';
import type { ClipPool } from '#/lib/moments/clipPool';
import type { VisualFeedTracker } from '#/lib/moments/viewTracker';
import { mediaUrl } from '#/media';
import { PAINTED_AHEAD } from '#/platform/motion';
import { SoundSwitch, ViewsBadge } from '../card/MediaMarks';
import { useMediaTap } from '../card/useMediaTap';
import type { MomentViewerItem } from '../viewer/MomentViewer';
import { clipAddress } from './focusRule';
import { SharedClip } from './SharedClip';

interface Props {
  post: MomentPost;
  box: RefObject<View | null>;
  pool: ClipPool;
  tracker: VisualFeedTracker;
  muted: boolean;
  views: number;
  onMute: () => void;
  /** After a double tap. */
  onLike: () => void;
  onOpen: (item: MomentViewerItem) => void;
}

/** How long a clip stays after its turn, while its cover comes back. */
const LINGER_MS = 260;

export function CardMedia({ post, box, pool, tracker, muted, views, onMute, onLike, onOpen }: Props) {
  const theme = useTheme();
  const aspect = useMomentAspect(post);
  const at = useRef(0);
  const isVideo = post.media_kind === 'video';
  const fit = post.edit ? 'contain' : fitFor(aspect, knownAspect(post));
  const remeasure = () => measureInFrame(box.current);
  const taps = useMediaTap({
    box,
    onDouble: onLike,
    onSingle: () =>
      void remeasure().then((rect) =>
        onOpen({ post, rect, startAt: at.current, remeasure: rect ? remeasure : undefined }),
      ),
  });
  return (
    <View>
      <Pressable
        ref={box}
        accessibilityRole="button"
        accessibilityLabel={`Open the ${isVideo ? 'video' : 'photo'}, ${viewsText(views)}`}
        onPress={taps.onPress}
        style={[
          styles.box,
          { aspectRatio: aspect, backgroundColor: theme.fill },
          // A browser that scrolls fast would paint a picture a moment before what covers it.
          post.edit && PAINTED_AHEAD,
        ]}
      >
        <EditedFrame edit={post.edit}>
          {isVideo ? (
            <Video
              {...{ post, pool, tracker, muted, fit }}
              onTime={(seconds) => {
                at.current = seconds;
              }}
            />
          ) : (
            <FastImage
              source={{ uri: mediaUrl(post.media_id) }}
              resizeMode={fit}
              style={StyleSheet.absoluteFill}
            />
          )}
        </EditedFrame>
        <ViewsBadge text={fmtCount(views)} />
        {taps.hearts}
      </Pressable>
      {isVideo && <SoundSwitch muted={muted} onPress={onMute} />}
    </View>
  );
}

interface VideoProps extends Pick<Props, 'post' | 'pool' | 'tracker' | 'muted'> {
  fit: 'cover' | 'contain';
  onTime: (seconds: number) => void;
}

function Video({ post, pool, tracker, muted, fit, onTime }: VideoProps) {
  const { id } = post;
  const focus = useCardFocus(id);
  const wanted = (focus & (CARD.focus | CARD.next)) !== 0;
  const playing = (focus & CARD.playing) !== 0;
  const lingers = useLag(wanted, LINGER_MS);
  const poster = mediaUrl(post.poster_id);
  const address = clipAddress(post);
  return (
    <>
      {poster && <FastImage source={{ uri: poster }} resizeMode={fit} style={StyleSheet.absoluteFill} />}
      {address && (wanted || lingers) && (
        <SharedClip
          pool={pool}
          uri={address}
          cover={poster}
          leaving={!wanted}
          fit={fit}
          muted={muted}
          paused={!playing}
          onProgress={(fraction, seconds, duration) => {
            onTime(seconds);
            tracker.progress(id, fraction, seconds, duration);
          }}
          onDone={() => tracker.done(id)}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  box: { width: '100%', overflow: 'hidden' },
});
