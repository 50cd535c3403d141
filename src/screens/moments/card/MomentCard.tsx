import { useRef, type RefObject } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { EditedFrame } from '#/components/canvas/EditedFrame';
import { useMomentAspect } from '#/components/canvas/momentAspect';
import { Icon } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { FastImage } from '#/components/media/FastImage';
import { measureInFrame } from '#/components/measure';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { MomentPost } from '#/contract/moments';
import { fmtCount, viewsText } from '#/lib/fmtCount';
import { memo } from '#/lib/memo';
import { useMomentActions } from '#/lib/moments/momentMarks';
import { mediaUrl } from '#/media';
import type { MomentViewerItem } from '../viewer/MomentViewer';
import { Caption, nameOf } from './Caption';
import { ViewsBadge } from './MediaMarks';
import { momentAge } from './momentAge';
import { MomentActionRow } from './MomentActionRow';
import { toggleSaved, type MomentSheet } from './MomentSheets';

interface Props {
  post: MomentPost;
  token: string;
  /** `picture` stays in view above comments and sharing. */
  onSheet: (post: MomentPost, kind: MomentSheet['kind'], picture?: RefObject<View | null>) => void;
  onView: (item: MomentViewerItem) => void;
}

/** A Moment in a list that somebody has opened. Its video plays in the viewer. */
export const MomentCard = memo(function MomentCard({ post, token, onSheet, onView }: Props) {
  const theme = useTheme();
  const media = useRef<View>(null);
  const aspect = useMomentAspect(post);
  const actions = useMomentActions(post, token);
  const { views, likes, comments } = actions;
  const { author } = post;
  const isVideo = post.media_kind === 'video';
  const picture = mediaUrl(isVideo ? post.poster_id : post.media_id);
  const seen = viewsText(views);
  const likesText = likes === undefined ? '' : `  ·  ${fmtCount(likes)} ${likes === 1 ? 'like' : 'likes'}`;

  const remeasure = () => measureInFrame(media.current);
  async function view() {
    onView({ post, rect: await remeasure(), remeasure });
  }
  return (
    <View style={[styles.card, { backgroundColor: theme.card }]}>
      <View style={styles.author}>
        {author && (
          <Avatar
            name={author.name || author.username}
            size={42}
            avatarKind={author.avatar_kind}
            avatarRef={author.avatar_ref}
            ring={author.ring}
          />
        )}
        <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
          {nameOf(post)}
        </Text>
        <IconButton
          icon="dots-h"
          label="More"
          size={40}
          iconSize={18}
          onPress={() => onSheet(post, 'menu')}
        />
      </View>
      <Touchable
        ref={media}
        label={`Open the ${isVideo ? 'video' : 'photo'}, ${seen}`}
        pressedOpacity={1}
        onPress={() => void view()}
        style={[styles.media, { aspectRatio: aspect, backgroundColor: theme.fill }]}
      >
        {picture && (
          <EditedFrame edit={post.edit}>
            <FastImage source={{ uri: picture }} resizeMode="contain" style={StyleSheet.absoluteFill} />
          </EditedFrame>
        )}
        {isVideo && (
          <View style={styles.middle}>
            <View style={styles.play}>
              <Icon name="play" size={22} color="#ffffff" fill="#ffffff" />
            </View>
          </View>
        )}
        <ViewsBadge text={seen} />
      </Touchable>
      <MomentActionRow
        actions={actions}
        onComment={() => onSheet(post, 'comments', media)}
        onShare={() => onSheet(post, 'share', media)}
        onSave={() => toggleSaved(actions, 'list')}
      />
      <View style={styles.texts}>
        <Text style={[styles.stats, { color: theme.text }]}>{seen + likesText}</Text>
        <Caption post={post} numberOfLines={3} style={styles.caption} />
        {comments !== 0 && (
          <Text style={[styles.line, { color: theme.text2 }]}>
            {comments} {comments === 1 ? 'comment' : 'comments'}
          </Text>
        )}
        <Text style={[styles.age, { color: theme.text3 }]}>{momentAge(post.created_at)}</Text>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  card: { marginHorizontal: 10, marginBottom: 10, borderRadius: 22, overflow: 'hidden' },
  author: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 12, paddingVertical: 8 },
  name: { flex: 1, fontSize: 14, fontWeight: '600' },
  media: { width: '100%', overflow: 'hidden' },
  middle: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  play: {
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  texts: { paddingHorizontal: 16, paddingBottom: 14, gap: 3 },
  stats: { fontSize: 13, fontWeight: '600' },
  caption: { fontSize: 13.5, lineHeight: 19 },
  line: { fontSize: 13 },
  age: { fontSize: 11.5, marginTop: 1 },
});
