/*
 * Shows voice post cards, the card for a post being uploaded, the speed scrubber and the end of a
 * feed. The cards come from one sample post with a few fields changed per case. The upload is
 * simulated: a timer counts seconds, and progress and bytes sent are worked out from them.
 * Callbacks end in a toast or in local state.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { PostView } from '#/api/postView';
import { useTheme } from '#/components/theme';
import { showToast } from '#/lib/toastBus';
import { FeedEnd } from '#/components/feed/FeedEnd';
import { PostingProgressCard } from '#/components/feed/PostingProgressCard';
import { SpeedScrubber } from '#/components/voice/SpeedScrubber';
import { VoicePost, type VoicePostProps } from '#/screens/voice/card/VoicePost';
import { inBothThemes } from '../inBothThemes';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';

/**
 * The base that the other cards spread from, so a change here reaches each card that doesn't
 * override the field.
 */
const post: PostView = {
  id: '1',
  handle: 'ines',
  authorName: 'Ines',
  authorId: null,
  authorAvatarKind: 'builtin',
  authorAvatarRef: 'av3',
  authorRing: null,
  people: ['Ines'],
  caption: 'The night train, and a tin of biscuits that woke the whole carriage up.',
  topic: 'trains night',
  mediaId: 'sample',
  durationSec: 75,
  likes: 1250,
  liked: false,
  following: false,
  mine: false,
  minutesAgo: 12,
  comments: 3,
  shares: 1,
  views: 123_456,
  reposts: 7,
  saved: false,
  reposted: false,
  blurred: false,
  followersOnly: false,
  autoCaption: '',
  autoCaptionLang: '',
  autoCaptionTranslated: '',
  autoCaptionWords: [],
  autoCaptionTranslatedWords: [],
};

/**
 * After the plain post come a liked and pinned duet, the viewer's own post with its texts empty,
 * and a blurred one. The ids must differ, as Cards uses them for keys. The ages sit near limits of
 * wording: 119 minutes is one short of two hours, and 5000 is about three and a half days.
 */
const KINDS: VoicePostProps['post'][] = [
  post,
  {
    ...post,
    id: '2',
    handle: 'a.rather.long.name.of.a.duet',
    people: ['Ann', 'Bo'],
    liked: true,
    likes: 1,
    saved: true,
    reposted: true,
    pinnedInPlaylist: true,
    minutesAgo: 119,
  },
  {
    ...post,
    id: '3',
    handle: 'me',
    mine: true,
    mediaId: '',
    caption: '',
    topic: '',
    shares: 0,
    reposts: 0,
    minutesAgo: 5000,
  },
  { ...post, id: '4', handle: 'noor', blurred: true },
];

function Cards() {
  // The value of me equals the handle of the third post, in line with its mine flag. No token is
  // given.
  return (
    <View style={styles.cards}>
      {KINDS.map((kind) => (
        <VoicePost
          key={kind.id}
          post={kind}
          token={null}
          me="me"
          onOpenUser={({ username }) => showToast(username)}
        />
      ))}
    </View>
  );
}

/** A post on its way, from the first byte to its end. */
function Progress() {
  // Both the key of the running card and the dependency of the timer's effect, so raising it
  // remounts the card and starts a fresh interval.
  const [run, setRun] = useState(1);
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    // Counting goes on past the end; only progress is capped, while the elapsed seconds keep
    // growing until the page is left or run again.
    const timer = setInterval(() => setSeconds((held) => held + 0.5), 500);
    return () => clearInterval(timer);
  }, [run]);
  // The upload takes 8 seconds: after four ticks, or 2 s, progress is 0.25 and 1,250,000 of
  // 5,000,000 bytes count as sent. From 8 s on the cap gives exactly 1, which the strict
  // comparison for done relies on.
  const progress = Math.min(1, seconds / 8);
  return (
    <>
      <PostingProgressCard />
      <PostingProgressCard stage="finishing" progress={0.62} elapsedSeconds={95} />
      <PostingProgressCard
        key={run}
        stage="uploading_post"
        progress={progress}
        elapsedSeconds={seconds}
        sent={progress * 5_000_000}
        total={5_000_000}
        done={progress === 1}
        onFinished={() => showToast('Finished')}
      />
      <Press
        label="Once more"
        onPress={() => {
          // React applies both updates in one render, so the remounted card begins at 0 seconds
          // and not in the finished state of the last run.
          setRun(run + 1);
          setSeconds(0);
        }}
      />
    </>
  );
}

function Speed() {
  const theme = useTheme();
  const [speed, setSpeed] = useState(1.25);
  return <SpeedScrubber value={speed} onChange={setSpeed} t={theme} />;
}

function End() {
  return <FeedEnd height={260} onAgain={() => showToast('Again')} />;
}

export const page: GalleryPage = {
  title: 'voice',
  items: [
    { name: 'cards', draw: inBothThemes(Cards) },
    { name: 'a post on its way', draw: inBothThemes(Progress) },
    { name: 'speed', draw: inBothThemes(Speed) },
    { name: 'end of a feed', draw: inBothThemes(End) },
  ],
};

/**
 * The negative margin lets the cards reach 10 beyond their container on either side.
 */
const styles = StyleSheet.create({ cards: { marginHorizontal: -10 } });
