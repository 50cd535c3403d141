import {
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
  type ReactNode,
  type Ref,
} from 'react';
import { LayoutAnimation, Pressable, StyleSheet, Text, View, type GestureResponderEvent } from 'react-native';
import type { PostView } from '#/api/postView';
import { Icon } from '#/components/icons/Icon';
import type { IconName } from '#/components/icons/Icon';
import { CollapseOut } from '#/components/motion/CollapseOut';
import { useHeartBursts } from '#/components/motion/heartBursts';
import { Shatter } from '#/components/motion/Shatter';
import { pointIn } from '#/components/pointIn';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { createDoubleTap, tappedAt } from '#/lib/doubleTap';
import { memo } from '#/lib/memo';
import type { Person } from '#/lib/person';
import { minutesAgoText } from '#/lib/posts/age';
import { authorOf } from '#/lib/posts/authors';
import { ActionRow } from './ActionRow';
import { AuthorRow } from './AuthorRow';
import { counted } from './cardCount';
import { createCardPlayback } from './cardPlayback';
import { PlayerRow } from './PlayerRow';
import { TagReveal } from './TagReveal';
import { CardSheets, type CardSheet } from './CardSheets';
import type { FeedbackKind, FeedTracker } from '#/lib/posts/feedTracker';
import { usePostDelete } from '#/components/feed/usePostDelete';
import { usePostActions } from './usePostActions';

/** How a list plays its cards one after the other. */
export interface VoicePostHandle {
  /** Answers whether it can be heard: a covered voice stays silent. */
  play: () => boolean;
  pause: () => void;
}

/** One more row of the card's menu. */
export type ExtraMenuItem = [
  icon: IconName,
  title: string,
  sub: string | null,
  action: () => void,
  filled: boolean,
];

export interface VoicePostProps {
  post: PostView & { pinnedInPlaylist?: boolean };
  token: string | null | undefined;
  /** The signed-in person's username. */
  me: string | null | undefined;
  onOpenUser: (person: Person) => void;
  onDeleted?: (id: string) => void;
  tracker?: FeedTracker | null;
  /** Its sound has come to its end. */
  onFinish?: () => void;
  extraMenuItems?: readonly ExtraMenuItem[];
  /** The list decides whether the post stays. */
  onFeedback?: (id: string, kind: FeedbackKind, sent: Promise<unknown>) => void;
  ref?: Ref<VoicePostHandle>;
}

/** A voice post in a list. */
export const VoicePost = memo(function VoicePost(props: VoicePostProps) {
  const { post, token, onOpenUser, tracker, ref } = props;
  const { id, handle } = post;
  const theme = useTheme();
  const card = useRef<View>(null);
  const [isDoubleTap] = useState(createDoubleTap);
  const [playback] = useState(() => createCardPlayback(post));
  const [sheet, setSheet] = useState<CardSheet | null>(null);
  const [speed, setSpeed] = useState(1);
  const [revealed, setRevealed] = useState(false);
  const [tagsOpen, setTagsOpen] = useState(false);
  const actions = usePostActions(post, token, tracker);
  const hearts = useHeartBursts();
  const deletion = usePostDelete({
    id,
    token,
    view: card,
    onStart: playback.pause,
    onDeleted: props.onDeleted,
  });

  const isShown = revealed || !post.blurred;
  const canPlay = isShown && !!post.mediaId;
  useImperativeHandle(
    ref,
    () => ({
      play() {
        if (canPlay) void playback.start();
        return canPlay;
      },
      pause: playback.pause,
    }),
    [playback, canPlay],
  );
  // A copy shared in a chat shows no cover until the server has answered.
  useEffect(() => {
    if (!isShown) void playback.pause();
  }, [playback, isShown]);
  const heard = useEffectEvent((fraction: number) => tracker?.listen(id, fraction));
  const finished = useEffectEvent(() => props.onFinish?.());
  useEffect(
    () => playback.attach({ onListen: (fraction) => heard(fraction), onFinish: () => finished() }),
    [playback],
  );

  function openAuthor() {
    tracker?.act(id, 'profile_tap');
    onOpenUser(authorOf(post));
  }
  async function tap(event: GestureResponderEvent) {
    if (!isDoubleTap(tappedAt(event))) return;
    if (!actions.liked) actions.toggleLike();
    const { x, y } = await pointIn(card.current, event);
    hearts.spawn(x, y);
  }

  const tags = post.topic.split(/\s+/).filter(Boolean);
  const hasTags = tags.length > 0;
  function toggleTags() {
    if (!hasTags) return;
    LayoutAnimation.configureNext(LayoutAnimation.create(220, 'easeInEaseOut', 'opacity'));
    setTagsOpen(!tagsOpen);
  }
  return (
    <CollapseOut active={deletion.rect !== null}>
      <View
        ref={card}
        role="article"
        aria-label={`Voice post of ${handle}`}
        collapsable={false}
        style={[styles.place, deletion.rect && styles.gone]}
      >
        <Pressable
          accessible={false}
          tabIndex={-1}
          onPress={(event) => void tap(event)}
          style={[styles.card, { backgroundColor: theme.card }]}
        >
          <AuthorRow
            post={post}
            token={token}
            followable={!post.mine}
            following={actions.following}
            onFollow={actions.follow}
            onOpen={openAuthor}
            onMenu={() => setSheet('menu')}
          />
          {isShown ? (
            <>
              <PlayerRow post={post} playback={playback} />
              <ActionRow
                mine={post.mine}
                actions={actions}
                onComment={() => setSheet('comments')}
                onShare={() => setSheet('share')}
              />
              <View style={styles.texts}>
                <Line bold>{counted(actions.likes, 'like')}</Line>
                <Touchable
                  accessible={hasTags}
                  accessibilityRole={hasTags ? 'button' : undefined}
                  aria-expanded={hasTags ? tagsOpen : undefined}
                  tabIndex={hasTags ? 0 : -1}
                  pressedOpacity={hasTags ? undefined : 1}
                  onPress={toggleTags}
                >
                  <Text style={[styles.line, { color: theme.text }]}>
                    <Text style={styles.bold}>{handle}</Text> {post.caption}
                  </Text>
                </Touchable>
                {hasTags && <TagReveal tags={tags} open={tagsOpen} />}
                <View style={styles.counts}>
                  <Line dim>{counted(actions.views, 'view')}</Line>
                  <Line dim onPress={() => setSheet('comments')}>
                    {counted(actions.comments, 'comment')}
                  </Line>
                  {actions.shares !== 0 && (
                    <Line dim onPress={() => setSheet('share')}>
                      {counted(actions.shares, 'share')}
                    </Line>
                  )}
                  {actions.reposts !== 0 && <Line dim>{counted(actions.reposts, 'repost')}</Line>}
                </View>
                <Text style={[styles.age, { color: theme.text3 }]}>{minutesAgoText(post.minutesAgo)}</Text>
              </View>
            </>
          ) : (
            <SensitiveCover onReveal={() => setRevealed(true)} />
          )}
          {hearts.layer}
        </Pressable>
        <CardSheets
          {...props}
          sheet={sheet}
          onSheet={setSheet}
          anchor={card}
          actions={actions}
          speed={speed}
          onSpeed={(next) => {
            setSpeed(next);
            playback.setRate(next);
          }}
          onDelete={deletion.start}
        />
      </View>
      <Shatter rect={deletion.rect} color={theme.card} radius={22} onDone={deletion.finish} />
    </CollapseOut>
  );
});

function SensitiveCover({ onReveal }: { onReveal: () => void }) {
  const { text, text2, primary } = useTheme();
  return (
    <Touchable onPress={onReveal} style={styles.cover}>
      <Icon name="eye-off" size={28} color={text2} />
      <Text style={[styles.coverTitle, { color: text }]}>Sensitive content</Text>
      <Text style={[styles.coverText, { color: text2 }]}>
        This voice post may contain sensitive content, based on your Settings.
      </Text>
      <Text style={[styles.coverTitle, { color: primary }]}>Tap to view</Text>
    </Touchable>
  );
}

interface LineProps {
  children: ReactNode;
  bold?: boolean;
  dim?: boolean;
  onPress?: () => void;
}

function Line({ children, bold, dim, onPress }: LineProps) {
  const { text, text2 } = useTheme();
  const shown = (
    <Text style={[dim ? styles.count : styles.line, bold && styles.bold, { color: dim ? text2 : text }]}>
      {children}
    </Text>
  );
  if (!onPress) return shown;
  return (
    <Touchable reach={6} onPress={onPress}>
      {shown}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  place: { marginHorizontal: 10, marginBottom: 10 },
  gone: { opacity: 0 },
  card: { borderRadius: 22, overflow: 'hidden', paddingVertical: 12 },
  texts: { paddingHorizontal: 14, marginTop: 8, gap: 3 },
  line: { fontSize: 14, lineHeight: 20 },
  bold: { fontWeight: '700' },
  counts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, marginTop: 3 },
  count: { fontSize: 13, lineHeight: 19 },
  age: { fontSize: 12, marginTop: 1 },
  // The card's own 12 below makes the space under the words the same as above the icon.
  cover: { alignItems: 'center', gap: 8, paddingTop: 34, paddingBottom: 22, paddingHorizontal: 34 },
  coverTitle: { fontSize: 15, fontWeight: '700' },
  coverText: { fontSize: 13.5, lineHeight: 19, textAlign: 'center' },
});
