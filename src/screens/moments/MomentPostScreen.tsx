import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { EditedFrame } from '#/components/canvas/EditedFrame';
import { clampAspect } from '#/components/canvas/momentAspect';
import { IconButton } from '#/components/IconButton';
import { FastImage } from '#/components/media/FastImage';
import { StoryVideo } from '#/components/media/StoryVideo';
import { AppModal } from '#/components/overlay/AppModal';
import { BackButton } from '#/components/page/BackButton';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { MomentPost } from '#/contract/moments';
import { fmtCount } from '#/lib/fmtCount';
import { useMomentActions } from '#/lib/moments/momentMarks';
import { createVisualFeedTracker } from '#/lib/moments/viewTracker';
import type { Person } from '#/lib/person';
import { usePost } from '#/lib/posts/usePost';
import { COMES_LATER } from '#/lib/unreached';
import { usePlace } from '#/lib/usePlace';
import { mediaUrl } from '#/media';
import { social } from '#/social';
import { Caption, nameOf } from './card/Caption';
import { SoundSwitch, ViewsBadge } from './card/MediaMarks';
import { momentAge } from './card/momentAge';
import { MomentActionRow } from './card/MomentActionRow';
import { MomentSheets, toggleSaved, type MomentSheet } from './card/MomentSheets';
import { useMediaTap } from './card/useMediaTap';
import { eraseMoment } from './eraseMoment';
import { useMomentVideo } from './viewer/useMomentVideo';
import { VideoBar } from './viewer/VideoBar';

interface Props {
  open: boolean;
  /** The Moment, where the opener has it; else `postId` names it. */
  post?: MomentPost | null;
  postId?: string;
  token: string;
  /** The reader's username. */
  me: string;
  onClose: () => void;
  onOpenUser?: (person: Person) => void;
  withComments?: boolean;
  /** It was shared in a chat, and counts as seen there. */
  fromChat?: boolean;
}

const MISSING = { gone: 'This Moment is no longer available', unreached: COMES_LATER };

/** One Moment on a page of its own. */
export function MomentPostScreen({ open, ...props }: Props) {
  const id = props.post?.id ?? props.postId;
  return (
    <AppModal
      visible={open && Boolean(id)}
      animationType="slide"
      statusBarTranslucent
      onRequestClose={props.onClose}
    >
      <Page key={`${props.token} ${id}`} {...props} id={id ?? ''} />
    </AppModal>
  );
}

type PageProps = Omit<Props, 'open'> & { id: string };

function Page(props: PageProps) {
  const { id, token, me, onClose, withComments = false } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { post, missing } = usePost(social.visualGet, token, id, props.post);
  const [sheet, setSheet] = useState<MomentSheet['kind'] | null>(withComments ? 'comments' : null);
  const startHere = usePlace(id);

  async function erase() {
    const isStillHere = startHere();
    if ((await eraseMoment(token, id)) && isStillHere()) onClose();
  }
  function openUser(person: Person) {
    onClose();
    props.onOpenUser?.(person);
  }
  return (
    <View style={[styles.page, { paddingTop: insets.top + 10 }]}>
      <View style={styles.header}>
        <BackButton onPress={onClose} size={36} iconSize={22} hitSlop={8} />
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Moment
        </Text>
        {post && (
          <IconButton icon="dots-h" label="More" size={36} reach={10} onPress={() => setSheet('menu')} />
        )}
      </View>
      {post ? (
        <>
          <ScrollView
            showsVerticalScrollIndicator={false}
            contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}
          >
            <Moment post={post} token={token} onOpenUser={openUser} onSheet={setSheet} />
          </ScrollView>
          {props.fromChat && <SeenInChat post={post} token={token} />}
          <MomentSheets
            sheet={sheet && { kind: sheet, post, erase: () => void erase() }}
            onSheet={(next) => setSheet(next?.kind ?? null)}
            place="single"
            token={token}
            me={me}
            onOpenUser={openUser}
          />
        </>
      ) : (
        <View style={styles.middle}>
          <Text style={[styles.line, { color: theme.text3 }]}>{missing ? MISSING[missing] : 'Loading…'}</Text>
        </View>
      )}
    </View>
  );
}

interface MomentProps {
  post: MomentPost;
  token: string;
  onOpenUser: (person: Person) => void;
  onSheet: (kind: MomentSheet['kind']) => void;
}

function Moment({ post, token, onOpenUser, onSheet }: MomentProps) {
  const theme = useTheme();
  const actions = useMomentActions(post, token);
  const video = useMomentVideo(post);
  const { author } = post;
  const { comments } = actions;
  return (
    <>
      <Touchable onPress={() => author.username && onOpenUser(author)} style={styles.author}>
        <Avatar
          name={author.name || author.username}
          size={46}
          avatarKind={author.avatar_kind}
          avatarRef={author.avatar_ref}
          ring={author.ring}
        />
        <View style={styles.who}>
          <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
            {nameOf(post)}
          </Text>
          <Text style={[styles.age, { color: theme.text3 }]}>{momentAge(post.created_at)}</Text>
        </View>
      </Touchable>
      <Media post={post} video={video} views={actions.views} onLike={() => actions.like(true)} />
      {post.media_kind === 'video' && (
        <View style={[styles.bar, { backgroundColor: theme.isDark ? '#111111' : theme.bg }]}>
          <VideoBar post={post} video={video} onToggle={() => void video.toggle()} onPage />
        </View>
      )}
      <MomentActionRow
        actions={actions}
        zeros
        onComment={() => onSheet('comments')}
        onShare={() => onSheet('share')}
        onSave={() => toggleSaved(actions, 'single')}
      />
      <View style={styles.texts}>
        <Caption post={post} named style={styles.caption} />
        {comments !== 0 && (
          <Touchable reach={6} onPress={() => onSheet('comments')} style={styles.comments}>
            <Text style={{ color: theme.text2 }}>
              View all {comments} {comments === 1 ? 'comment' : 'comments'}
            </Text>
          </Touchable>
        )}
      </View>
    </>
  );
}

interface MediaProps {
  post: MomentPost;
  video: ReturnType<typeof useMomentVideo>;
  views: number;
  onLike: () => void;
}

function Media({ post, video, views, onLike }: MediaProps) {
  const theme = useTheme();
  const box = useRef<View>(null);
  const [muted, setMuted] = useState(false);
  const taps = useMediaTap({ box, onDouble: onLike });
  const isVideo = post.media_kind === 'video';
  return (
    <View>
      <Pressable
        ref={box}
        accessible={false}
        tabIndex={-1}
        onPress={taps.onPress}
        style={[styles.media, { aspectRatio: clampAspect(post.aspect || 1), backgroundColor: theme.fill }]}
      >
        <EditedFrame edit={post.edit}>
          {isVideo ? (
            <StoryVideo
              uri={mediaUrl(post.media_id)}
              poster={mediaUrl(post.poster_id)}
              loop
              muted={muted}
              contentFit="contain"
              onPlayer={video.onPlayer}
              onProgress={video.onProgress}
              style={StyleSheet.absoluteFill}
            />
          ) : (
            <FastImage
              source={{ uri: mediaUrl(post.media_id) }}
              resizeMode="contain"
              style={StyleSheet.absoluteFill}
            />
          )}
        </EditedFrame>
        <ViewsBadge text={fmtCount(views)} />
        {taps.hearts}
      </Pressable>
      {isVideo && <SoundSwitch muted={muted} onPress={() => setMuted(!muted)} />}
    </View>
  );
}

/** A Moment that was shared in a chat counts as seen for as long as its page is open. */
function SeenInChat({ post, token }: { post: MomentPost; token: string }) {
  const [item] = useState(post);
  useEffect(() => {
    const tracker = createVisualFeedTracker(() => token, 'dm');
    tracker.onViewableItemsChanged({ changed: [{ item, isViewable: true }] });
    return tracker.dispose;
  }, [item, token]);
  return null;
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingBottom: 10, paddingHorizontal: 12 },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 80 },
  line: { textAlign: 'center' },
  author: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 11,
    paddingHorizontal: 14,
    paddingBottom: 10,
  },
  who: { flex: 1 },
  name: { fontSize: 15, fontWeight: '700' },
  age: { fontSize: 12, marginTop: 1 },
  media: { width: '100%', overflow: 'hidden' },
  bar: { paddingHorizontal: 14, paddingTop: 2, paddingBottom: 8 },
  texts: { paddingHorizontal: 14, gap: 8 },
  caption: { fontSize: 14, lineHeight: 20 },
  comments: { alignSelf: 'flex-start' },
});
