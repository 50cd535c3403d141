import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CropEntry } from '#/contract/overlays';
import { framingTransform, type Box } from '#/lib/stories/records';
import { centredIn, covering } from '#/lib/stories/storyPage';
import { clipped } from '#/platform/clip';

interface PageProps {
  /** What the page lies in the middle of. */
  within: Box;
  page: Box;
  children: ReactNode;
}

/** The page that a story was made on. What reaches beyond it was never seen by its author. */
export function StoryPage({ within, page, children }: PageProps) {
  return <View style={[styles.page, centredIn(within, page)]}>{children}</View>;
}

interface FrameProps extends PageProps {
  framing: CropEntry | null;
}

/** A story's photo or video as its author framed it. What lies inside fills it. */
export function StoryFrame({ framing, children, ...place }: FrameProps) {
  const { page } = place;
  const media = centredIn(page, covering(page, framing?.ar));
  return (
    <StoryPage {...place}>
      <View style={[media, framing && { transform: framingTransform(framing, page) }]}>{children}</View>
    </StoryPage>
  );
}

const styles = StyleSheet.create({ page: { ...clipped, pointerEvents: 'box-none' } });
