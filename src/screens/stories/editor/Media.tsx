import { LinearGradient } from 'expo-linear-gradient';
import { Animated, StyleSheet, View } from 'react-native';
import { FastImage } from '#/components/media/FastImage';
import { StoryVideo } from '#/components/media/StoryVideo';
import { nudgeKeys } from '#/components/nudgeKeys';
import type { Box } from '#/lib/stories/records';
import { bgStops } from '#/lib/stories/storyBackgrounds';
import { centredIn } from '#/lib/stories/storyPage';
import { answering } from '#/platform/keys';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import type { EditorAsset } from './editorAsset';
import { movedBy, shapedBy, type LivePlace } from './livePlace';
import type { Hands } from './useHands';

interface Props {
  asset: EditorAsset;
  background: string;
  box: Box;
  /** A Moment's media stands whole in its card, and is silent. */
  isMoment: boolean;
  paused: boolean;
  framing: LivePlace;
  /** How large it is before it is moved. */
  size: Box;
  hands: Hands;
}

/** The photo, video or colours that everything else lies on. */
export function Media({ asset, background, box, isMoment, paused, framing, size, hands }: Props) {
  const { kind, uri } = asset;
  const fit = isMoment ? 'contain' : 'cover';
  return (
    <>
      <Animated.View
        style={[
          styles.media,
          centredIn(box, size),
          { transform: [...movedBy(framing, box.w, box.h), ...shapedBy(framing)] },
        ]}
      >
        {kind === 'audio' && (
          <LinearGradient
            colors={bgStops(background)}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={StyleSheet.absoluteFill}
          />
        )}
        {kind === 'video' && (
          <StoryVideo
            uri={uri}
            loop
            muted={isMoment}
            paused={paused}
            contentFit={fit}
            style={StyleSheet.absoluteFill}
          />
        )}
        {kind === 'image' && <FastImage source={{ uri }} resizeMode={fit} style={StyleSheet.absoluteFill} />}
      </Animated.View>
      <View
        testID="media"
        style={[StyleSheet.absoluteFill, OWN_TOUCHES]}
        {...(kind !== 'audio' && {
          role: 'group',
          'aria-label': kind === 'video' ? 'Video' : 'Photo',
          // Where it snaps to after a touch, each small step would lead back.
          ...answering(nudgeKeys(hands.step)),
        })}
        {...hands.touches}
      />
    </>
  );
}

const styles = StyleSheet.create({ media: { pointerEvents: 'none' } });
