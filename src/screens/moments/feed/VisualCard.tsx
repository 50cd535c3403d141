import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { usePostDelete } from '#/components/feed/usePostDelete';
import { IconButton } from '#/components/IconButton';
import { measureInFrame, type ScreenRect } from '#/components/measure';
import { CollapseOut } from '#/components/motion/CollapseOut';
import { FollowPill } from '#/components/motion/FollowPill';
import { Shatter } from '#/components/motion/Shatter';
import { StoryTapAvatar } from '#/components/person/StoryAvatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { MomentPost } from '#/contract/moments';
import { ageText } from '#/lib/ageText';
import { useFollowing } from '#/lib/followStore';
import { memo } from '#/lib/memo';
import type { ClipPool } from '#/lib/moments/clipPool';
import { useMomentActions } from '#/lib/moments/momentMarks';
import type { VisualFeedTracker } from '#/lib/moments/viewTracker';
import { followPerson } from '#/lib/profiles/follow';
import { mediaUrl } from '#/media';
import { social } from '#/social';
import { Caption, ExtraTags, nameOf } from '../card/Caption';
import { MomentActionRow } from '../card/MomentActionRow';
import { toggleSaved, type MomentSheet } from '../card/MomentSheets';
import type { MomentViewerItem } from '../viewer/MomentViewer';
import { CardMedia } from './CardMedia';

/** What a card asks of its feed. It stays the same object. */
export interface CardActions {
  pool: ClipPool;
  tracker: VisualFeedTracker;
  openSheet: (sheet: MomentSheet) => void;
  openViewer: (item: MomentViewerItem) => void;
  openUser: (post: MomentPost) => void;
  openTag: (tag: string) => void;
  toggleMute: () => void;
}

interface Props {
  post: MomentPost;
  token: string;
  /** The whole feed's sound is off. */
  muted: boolean;
  act: CardActions;
}

/** One Moment of the feed. */
export const VisualCard = memo(function VisualCard({ post, token, muted, act }: Props) {
  const theme = useTheme();
  const card = useRef<View>(null);
  const media = useRef<View>(null);
  const actions = useMomentActions(post, token);
  const { deletion, image } = useErasing(post, token, card, media);
  const { likes, comments } = actions;

  const open = (kind: MomentSheet['kind']) => {
    const anchor = kind === 'menu' ? undefined : media;
    act.openSheet({ kind, post, anchor, erase: deletion.erase });
  };
  return (
    <CollapseOut active={deletion.rect !== null}>
      <View
        ref={card}
        collapsable={false}
        style={[styles.card, { backgroundColor: theme.card }, deletion.rect && styles.gone]}
      >
        <Author post={post} token={token} act={act} onMenu={() => open('menu')} />
        <CardMedia
          post={post}
          box={media}
          pool={act.pool}
          tracker={act.tracker}
          muted={muted}
          views={actions.views}
          onMute={act.toggleMute}
          onLike={() => actions.like(true)}
          onOpen={act.openViewer}
        />
        <MomentActionRow
          actions={actions}
          onComment={() => open('comments')}
          onShare={() => open('share')}
          onSave={() => toggleSaved(actions, 'feed')}
        />
        <View style={styles.texts}>
          {likes !== undefined && (
            <Text style={[styles.likes, { color: theme.text }]}>
              {likes} {likes === 1 ? 'like' : 'likes'}
            </Text>
          )}
          <Caption post={post} named onTag={act.openTag} style={styles.caption} />
          <ExtraTags post={post} onTag={act.openTag} />
          {comments > 0 && (
            <Touchable reach={6} onPress={() => open('comments')} style={styles.comments}>
              <Text style={[styles.line, { color: theme.text2 }]}>
                {comments} {comments === 1 ? 'comment' : 'comments'}
              </Text>
            </Touchable>
          )}
          <Text style={[styles.age, { color: theme.text3 }]}>{ageText(post.created_at)}</Text>
        </View>
      </View>
      <Shatter
        rect={deletion.rect}
        color={theme.card}
        radius={RADIUS}
        image={image}
        onDone={deletion.finish}
      />
    </CollapseOut>
  );
});

function Author({ post, token, act, onMenu }: Omit<Props, 'muted'> & { onMenu: () => void }) {
  const { text } = useTheme();
  const { author, mine } = post;
  const following = useFollowing(author.user_id, post.following);
  function follow() {
    act.tracker.act(post, 'follow');
    void followPerson(token, author, true);
  }
  return (
    <View style={styles.author}>
      <StoryTapAvatar
        token={token}
        userId={author.user_id}
        username={author.username}
        name={author.name || author.username}
        size={42}
        avatarKind={author.avatar_kind}
        avatarRef={author.avatar_ref}
        ring={author.ring}
        onProfile={() => act.openUser(post)}
      />
      <Touchable
        reach={6}
        onPress={() => act.openUser(post)}
        style={[styles.name, author.ring && styles.besideRing]}
      >
        <Text numberOfLines={1} style={[styles.username, { color: text }]}>
          {nameOf(post)}
        </Text>
      </Touchable>
      {!mine && <FollowPill whom={nameOf(post)} following={following} onToggle={follow} />}
      <IconButton icon="dots-h" label="More" size={40} iconSize={18} onPress={onMenu} style={styles.menu} />
    </View>
  );
}

/** The card falls to pieces with its picture where it stood. */
function useErasing(
  post: MomentPost,
  token: string,
  card: React.RefObject<View | null>,
  media: React.RefObject<View | null>,
) {
  const [box, setBox] = useState<ScreenRect | null>(null);
  const deletion = usePostDelete({ id: post.id, token, view: card, send: social.deleteVisualPost });
  const { rect, finish } = deletion;
  async function erase() {
    setBox(await measureInFrame(media.current));
    deletion.start();
  }
  const { edit } = post;
  // Each of the many pieces would have to draw all that lies on it: without that the picture stays away.
  const isPlain = !edit?.crop && !edit?.overlays?.length;
  const uri = isPlain && mediaUrl(post.media_kind === 'video' ? post.poster_id : post.media_id);
  const image = rect && box && uri ? { uri, x: box.x - rect.x, y: box.y - rect.y, w: box.w, h: box.h } : null;
  return { deletion: { rect, finish, erase: () => void erase() }, image };
}

const RADIUS = 22;

const styles = StyleSheet.create({
  card: { marginHorizontal: 10, marginBottom: 10, paddingTop: 4, borderRadius: RADIUS, overflow: 'hidden' },
  gone: { opacity: 0 },
  author: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 12,
    paddingTop: 6,
    paddingBottom: 10,
  },
  name: { flexShrink: 1 },
  besideRing: { marginLeft: 4 },
  username: { fontSize: 13, fontWeight: '600' },
  menu: { marginLeft: 'auto', marginRight: 4 },
  texts: { paddingHorizontal: 16, paddingBottom: 14 },
  likes: { fontSize: 13, fontWeight: '600' },
  caption: { fontSize: 13, lineHeight: 18, marginTop: 3 },
  comments: { alignSelf: 'flex-start', marginTop: 5 },
  line: { fontSize: 13 },
  age: { fontSize: 11.5, marginTop: 5 },
});
