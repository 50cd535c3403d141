/*
 * Plays one sample clip through StoryVideo in several setups and prints what the player reports.
 * One demo loops and is paused through a prop; the other plays once and drives the player object
 * it was handed. The last item gives a path without a video, to show the poster alone.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { StoryVideo } from '#/components/media/StoryVideo';
import type { VideoPlayer } from '#/platform/video';
import { CLIP } from '../clip';
import { PHOTO } from '../photo';
import type { GalleryPage } from '../types';

function Clip({ contentFit, poster }: { contentFit?: 'cover' | 'contain'; poster?: string }) {
  const [paused, setPaused] = useState(false);
  const [told, setTold] = useState('');
  // Progress arrives as a share and two times in seconds: 0.25, 1.5 and 6 read as "25 %, 1.5 of
  // 6.0 s". A contentFit or poster left out reaches StoryVideo as undefined.
  return (
    <View style={styles.row}>
      <StoryVideo
        uri={CLIP}
        loop
        muted
        paused={paused}
        contentFit={contentFit}
        poster={poster}
        onProgress={(part, seconds, length) =>
          setTold(`${Math.round(part * 100)} %, ${seconds.toFixed(1)} of ${length.toFixed(1)} s`)
        }
        style={styles.clip}
      />
      <View>
        <Pressable accessibilityRole="button" onPress={() => setPaused(!paused)}>
          <Text style={styles.link}>{paused ? 'Play' : 'Pause'}</Text>
        </Pressable>
        <Text style={styles.told}>{told}</Text>
      </View>
    </View>
  );
}

/** Plays once, and the caller holds the player. */
function Held() {
  // Null until StoryVideo hands its player over; before that, a press on "Again" only clears the
  // text.
  const [player, setPlayer] = useState<VideoPlayer | null>(null);
  const [told, setTold] = useState('');
  return (
    <View style={styles.row}>
      <StoryVideo
        uri={CLIP}
        muted
        startAt={1}
        onPlayer={setPlayer}
        onFirstFrame={() => setTold('drawn')}
        onDone={() => setTold('done')}
        style={styles.clip}
      />
      <View>
        <Pressable
          accessibilityRole="button"
          onPress={() => {
            // Cleared first, so the "done" of the last run doesn't stand beside the new one until
            // the next event arrives.
            setTold('');
            // The clip doesn't loop, so another run sets the source again, and play has to come
            // second to act on it. Only the clip is passed here; the startAt given to StoryVideo
            // isn't repeated.
            player?.replace(CLIP);
            player?.play();
          }}
        >
          <Text style={styles.link}>Again</Text>
        </Pressable>
        <Text style={styles.told}>{told}</Text>
      </View>
    </View>
  );
}

export const page: GalleryPage = {
  title: 'video',
  items: [
    { name: 'fills its view, under a poster at first', draw: () => <Clip poster={PHOTO} /> },
    { name: 'shows the whole frame', draw: () => <Clip contentFit="contain" /> },
    { name: 'from its first second to its end', draw: () => <Held /> },
    {
      name: 'a video that is gone keeps its poster',
      draw: () => <StoryVideo uri="/gone.mp4" poster={PHOTO} style={styles.clip} />,
    },
  ],
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 16 },
  clip: { width: 160, height: 160, borderRadius: 16, backgroundColor: '#000000' },
  link: { color: '#4a90ff', fontSize: 16, paddingVertical: 4 },
  told: { color: '#888888' },
});
