import { useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { PostView } from '#/api/postView';
import { CollapseOut } from '#/components/motion/CollapseOut';
import { useHeartBursts } from '#/components/motion/heartBursts';
import { Shatter } from '#/components/motion/Shatter';
import { pointIn } from '#/components/pointIn';
import { outOfReach } from '#/components/page/outOfReach';
import { SpaceKey } from '#/components/SpaceKey';
import { useTheme } from '#/components/theme';
import { TAB_H } from '#/lib/brand';
import { createDoubleTap, tappedAt } from '#/lib/doubleTap';
import { isWithin } from '#/lib/isWithin';
import { memo } from '#/lib/memo';
import type { Person } from '#/lib/person';
import { useMicBusy } from '#/lib/voice/micLock';
import { hashStr } from '#/lib/seeded';
import type { FeedbackKind, FeedTracker } from '#/lib/posts/feedTracker';
import { PLAYS_ON } from '#/platform/keys';
import type { PostSheet } from '../card/PostSheets';
import { usePostActions } from '../card/usePostActions';
import { usePostDelete } from '#/components/feed/usePostDelete';
import { ActionRail } from './ActionRail';
import { Aurora } from './Aurora';
import { AuthorRow } from './AuthorRow';
import { InfoLine } from './InfoLine';
import { ReelSheets } from './ReelSheets';
import { SensitiveCover } from './SensitiveCover';
import { TimedLyrics } from './TimedLyrics';
import { TimedWave } from './TimedWave';
import { useCaption } from './useCaption';
import { useEntrance, useVeil } from './usePageMotion';
import { usePagePlayback } from './usePagePlayback';

export interface ReelPostProps {
  post: PostView;
  /** The page on show: only this one plays. */
  live: boolean;
  height: number;
  topInset?: number;
  token: string;
  /** The listener's username. */
  me: string;
  tracker?: FeedTracker;
  /** A voice that ends hands over to the next instead of repeating. */
  autoScroll: boolean;
  onToggleAutoScroll: (on: boolean) => void;
  onOpenUser: (person: Person, event?: GestureResponderEvent) => void;
  onFinished?: (postId: string) => void;
  onDeleted: (postId: string) => void;
  onFeedback: (postId: string, kind: FeedbackKind, sent: Promise<unknown>) => void;
  /** Near enough to be seen soon. */
  ready?: boolean;
}

/** From the strip of feeds down to below the waveform and its times. */
const BELOW_TIMES = 112;
const HOLD_MS = 200;
/** Some browsers take the end of a long touch for a tap. */
const AFTER_HOLD_MS = 400;
/** What lets a held voice go on. */
const GOES_ON = { finger: 'release', key: PLAYS_ON, phone: 'tap' };
const DARK_INK = {
  ink: '#ffffff',
  dim: 'rgba(255,255,255,0.38)',
  rest: 'rgba(255,255,255,0.28)',
  inkDim: 'rgba(255,255,255,0.5)',
};
const LIGHT_INK = {
  ink: '#0a0a0a',
  dim: 'rgba(10,10,10,0.3)',
  rest: 'rgba(10,10,10,0.2)',
  inkDim: 'rgba(10,10,10,0.42)',
};

/** One page of the reel: a voice that plays by itself, its words lighting up as they are spoken. */
export const ReelPost = memo(function ReelPost(props: ReelPostProps) {
  const { live, ready = true, height } = props;
  const { bg } = useTheme();
  const [drawn, setDrawn] = useState(false);
  if (!drawn && (ready || live)) setDrawn(true);
  return drawn ? <Page {...props} /> : <View style={{ height, backgroundColor: bg }} />;
});

function Page(props: ReelPostProps) {
  const { post, live, height, topInset = 0, token, tracker, autoScroll, onFinished, onOpenUser } = props;
  const { bg, card, isDark } = useTheme();
  const { ink, dim, rest, inkDim } = isDark ? DARK_INK : LIGHT_INK;
  const insets = useSafeAreaInsets();
  const barMargin = TAB_H + insets.bottom + 6;
  const page = useRef<View>(null);
  const area = useRef<View>(null);
  const [isDoubleTap] = useState(createDoubleTap);
  const heldUntil = useRef(0);
  const [revealed, setRevealed] = useState(false);
  const [translated, setTranslated] = useState(false);
  const [speed, setSpeed] = useState(1);
  const [sheet, setSheet] = useState<PostSheet | null>(null);

  const actions = usePostActions(post, token, tracker);
  const caption = useCaption(post, token);
  const removal = usePostDelete({ id: post.id, token, view: page, onDeleted: props.onDeleted });
  const hearts = useHeartBursts();
  const micBusy = useMicBusy();
  const covered = post.blurred && !revealed;
  const playback = usePagePlayback({
    post,
    shouldPlay: live && !covered && !micBusy && !removal.deleting,
    commentsOpen: sheet === 'comments',
    // The page stays as long as something of it is open: a menu must not end up over another voice.
    onFinished: autoScroll && !sheet ? onFinished : undefined,
    onListen: (fraction) => tracker?.listen(post.id, fraction),
  });
  const { time, isPlaying, holder } = playback;
  const isHolding = holder !== null;
  const entrance = useEntrance(live);
  const veil = useVeil(isHolding);
  const seed = hashStr(`${post.handle}${post.durationSec}`);

  /** The first tap of a double tap does its own work at once. */
  function tap(event: GestureResponderEvent, single?: () => void) {
    if (holder === 'finger' || isWithin(AFTER_HOLD_MS, heldUntil.current)) return;
    if (!isDoubleTap(tappedAt(event))) return single?.();
    void pointIn(area.current, event).then(({ x, y }) => hearts.spawn(x, y));
    if (!actions.liked) actions.toggleLike();
  }
  function release() {
    if (isHolding) heldUntil.current = Date.now();
    playback.release();
  }
  function likeFromRail() {
    if (!actions.liked) hearts.spawn(heartPoint.x, heartPoint.y);
    actions.toggleLike();
  }
  const [heartPoint, setHeartPoint] = useState({ x: 160, y: 200 });

  const words = translated ? caption.autoCaptionTranslatedWords : caption.autoCaptionWords;
  return (
    <CollapseOut active={removal.rect !== null}>
      <View ref={page} testID="voice" style={[styles.page, { height, backgroundColor: bg }]}>
        <View style={styles.content} {...outOfReach(covered)}>
          <Aurora seed={seed} active={live} isDark={isDark} height={height} />
          <Pressable
            ref={area}
            accessible={false}
            tabIndex={-1}
            onPress={(event) => tap(event)}
            onLongPress={playback.hold}
            onPressOut={release}
            delayLongPress={HOLD_MS}
            onLayout={({ nativeEvent: { layout } }) =>
              setHeartPoint({ x: layout.width / 2, y: layout.height * 0.4 })
            }
            style={[styles.area, { paddingTop: topInset + 10, paddingBottom: barMargin + 104 }]}
          >
            <Animated.View style={entrance.wave}>
              <TimedWave
                {...{ time, seed, speed, ink, rest, dim }}
                durationSec={post.durationSec}
                playing={isPlaying}
                held={isHolding && GOES_ON[holder]}
                disabled={!post.mediaId}
                onTap={tap}
                onSeek={playback.seek}
                onToggle={playback.toggleHold}
              />
            </Animated.View>
            <Animated.View style={entrance.author}>
              <AuthorRow
                {...{ post, token, ink, dim, onOpenUser }}
                following={actions.following}
                onFollow={post.mine ? undefined : actions.follow}
              />
            </Animated.View>
            <Animated.View style={[styles.lyrics, entrance.lyrics]}>
              <TimedLyrics
                {...{ time, words, live, speed, ink, inkDim }}
                fallbackText={translated ? caption.autoCaptionTranslated : caption.autoCaption}
                playing={isPlaying && !isHolding}
                onWordPress={(event, word) =>
                  tap(event, () => playback.seek(word.start / Math.max(0.1, post.durationSec)))
                }
                onHoldStart={playback.hold}
                onHoldEnd={release}
                style={styles.stage}
              />
            </Animated.View>
            {hearts.layer}
          </Pressable>
          <Animated.View style={[styles.veil, { opacity: veil }]} />
          <InfoLine
            caption={post.caption}
            topic={post.topic}
            views={actions.views}
            minutesAgo={post.minutesAgo}
            bottom={barMargin + 22}
          />
          <ActionRail
            {...actions}
            mine={post.mine}
            top={topInset + BELOW_TIMES}
            bottom={barMargin + 22}
            onLike={likeFromRail}
            onComment={() => setSheet('comments')}
            onRepost={actions.toggleRepost}
            onShare={() => setSheet('share')}
            onSave={actions.toggleSave}
            onMenu={() => setSheet('menu')}
          />
        </View>
        {live && !covered && <SpaceKey onPress={playback.toggleHold} />}
        {covered && <SensitiveCover onReveal={() => setRevealed(true)} />}
        {removal.rect && <View style={[StyleSheet.absoluteFill, { backgroundColor: bg }]} />}
      </View>
      <Shatter rect={removal.rect} color={card} radius={0} onDone={removal.finish} />
      <ReelSheets
        {...props}
        {...{ sheet, actions, translated, speed }}
        page={page}
        canTranslate={caption.autoCaptionTranslated !== ''}
        onSheet={setSheet}
        onTranslate={setTranslated}
        onSpeed={(next) => {
          setSpeed(next);
          playback.setRate(next);
        }}
        onDelete={removal.start}
      />
    </CollapseOut>
  );
}

const styles = StyleSheet.create({
  page: { overflow: 'hidden' },
  content: { flex: 1 },
  area: { flex: 1, paddingHorizontal: 20, userSelect: 'none' },
  lyrics: { flex: 1, marginTop: 14, paddingRight: 58 },
  stage: { flex: 1 },
  veil: { ...StyleSheet.absoluteFill, backgroundColor: '#000000', pointerEvents: 'none' },
});
