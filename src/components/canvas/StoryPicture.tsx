/*
 * Works out the page that this screen would give the story, shrinks its shape to cover the square,
 * and draws the photo and the layers on two such pages, one over the other. Both get the same
 * square and page, which keeps the layers in their places over the photo.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CoverStory } from '#/contract/stories';
import { framingOf } from '#/lib/stories/records';
import { covering, pageOn } from '#/lib/stories/storyPage';
import { mediaUrl } from '#/media/key';
import { useFrameSize } from '#/platform/window';
import { FastImage } from '../media/FastImage';
import { outOfReach } from '../page/outOfReach';
import { OverlayLayer } from './OverlayLayer';
import { StoryFrame, StoryPage } from './StoryFrame';

interface Props {
  story: CoverStory;
  /** Of the square that it covers. */
  size: number;
}

/** The middle of a story, small and still, as whoever opens it sees it on this screen. */
export function StoryPicture({ story: { media_id, overlays }, size }: Props) {
  const { width, height } = useFrameSize();
  const framing = framingOf(overlays);
  const square = { w: size, h: size };
  const { w, h } = pageOn({ w: width, h: height }, framing);
  // The ratio is height over width: a page of 400 by 800 gives 2. The object stays the same while
  // the three numbers do, so the memoised OverlayLayer isn't handed a new box at each render.
  const page = useMemo(() => covering({ w: size, h: size }, h / w), [size, w, h]);
  // The layers have a page of their own because the framing's transform is meant for the photo
  // alone.
  return (
    <View style={[styles.picture, { width: size, height: size }]} {...outOfReach(true)}>
      <StoryFrame within={square} page={page} framing={framing}>
        <FastImage source={{ uri: mediaUrl(media_id) }} style={StyleSheet.absoluteFill} />
      </StoryFrame>
      <StoryPage within={square} page={page}>
        <OverlayLayer overlays={overlays} box={page} pointerEvents="none" paused />
      </StoryPage>
    </View>
  );
}

const styles = StyleSheet.create({ picture: { backgroundColor: '#000', pointerEvents: 'none' } });
