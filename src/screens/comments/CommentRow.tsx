import { Animated, StyleSheet, Text, View } from 'react-native';
import { MessageTouch } from '#/components/chat/MessageTouch';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { StoryAvatar } from '#/components/person/StoryAvatar';
import { useStoryPop } from '#/components/person/useStoryPop';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { CommentTranscript } from '#/contract/comments';
import type { CommentsApi } from '#/lib/comments/adapters';
import { commentAge, type CommentItem } from '#/lib/comments/threads';
import { memo } from '#/lib/memo';
import { useMyFace } from '#/lib/myFace';
import type { Person } from '#/lib/person';
import { tapAvatar } from '#/lib/stories/avatarTap';
import type { StoryRingStatus } from '#/lib/stories/storyRingCache';
import { FlyIn } from './FlyIn';
import { VoiceCommentBubble } from './VoiceCommentBubble';

/** They stay the same while the list stands, so that a row is drawn again only for its own changes. */
export interface CommentActions {
  token: string;
  transcribe: CommentsApi['transcribe'];
  onAnswer: (item: CommentItem) => void;
  onLike: (item: CommentItem) => void;
  onDelete: (item: CommentItem) => void;
  onMenu: (item: CommentItem) => void;
  onOpenProfile: (person: Person) => void;
  onTranscribed: (id: string, transcript: CommentTranscript) => void;
  onReplies: (thread: string) => void;
  onMoreReplies: (thread: string) => void;
}

interface Props {
  item: CommentItem;
  actions: CommentActions;
  ring: StoryRingStatus | undefined;
  indent?: boolean;
  /** The key of the comment that began the thread. */
  thread?: string;
  replies?: number;
  isOpen?: boolean;
}

const HOLD_MS = 650;

export const CommentRow = memo(function CommentRow({
  item,
  actions,
  ring,
  indent = false,
  thread = '',
  replies = 0,
  isOpen = false,
}: Props) {
  const theme = useTheme();
  const { text, author, _pending } = item;
  const link = (title: string, onPress: () => void) => (
    <Touchable reach={{ top: 8, bottom: 8, left: 6, right: 6 }} onPress={onPress}>
      <Text style={[styles.link, { color: theme.text2 }]}>{title}</Text>
    </Touchable>
  );
  return (
    <FlyIn fly={item._fly}>
      <MessageTouch
        label={`${item.mine ? 'You' : author.username}: ${text || 'Voice comment'}`}
        delay={HOLD_MS}
        onLongPress={() => !_pending && actions.onMenu(item)}
        style={[styles.row, indent && styles.indent, _pending && styles.pending]}
      >
        <Face item={item} ring={ring} size={indent ? 26 : 32} onOpenProfile={actions.onOpenProfile} />
        <View style={styles.texts}>
          <View style={styles.head}>
            <Text
              accessibilityRole="link"
              numberOfLines={1}
              onPress={() => actions.onOpenProfile(author)}
              style={[styles.text, styles.name, { color: theme.text }]}
            >
              {author.username}
            </Text>
            <Text style={[styles.age, { color: theme.text3 }]}>{`  ${commentAge(item.created_at)}`}</Text>
          </View>
          {/* In a text of its own, the comment runs in the direction of its language. */}
          {!!text && <Text style={[styles.text, { color: theme.text }]}>{text}</Text>}
          {(item.media_id || item._voicePending) && (
            <VoiceCommentBubble
              comment={item}
              token={actions.token}
              transcribe={actions.transcribe}
              onTranscribed={actions.onTranscribed}
            />
          )}
          <View style={styles.links}>
            {link('Reply', () => !_pending && actions.onAnswer(item))}
            {replies > 0 &&
              link(isOpen ? 'Hide replies' : `Replies (${replies})`, () => actions.onReplies(thread))}
            {item.can_delete && link('Delete', () => !_pending && actions.onDelete(item))}
          </View>
        </View>
        <Touchable
          label={item.liked ? 'Unlike' : 'Like'}
          reach={8}
          onPress={() => actions.onLike(item)}
          style={styles.like}
        >
          <HeartGradient size={17} filled={item.liked} color={theme.text3} />
          {item.likes > 0 && <Text style={[styles.likes, { color: theme.text2 }]}>{item.likes}</Text>}
        </Touchable>
      </MessageTouch>
    </FlyIn>
  );
});

interface FaceProps extends Pick<Props, 'item' | 'ring'> {
  size: number;
  onOpenProfile: (person: Person) => void;
}

/** Opens the writer's story where there is one, else the profile. */
function Face({ item: { author, mine }, ring, size, onOpenProfile }: FaceProps) {
  const me = useMyFace();
  const { ref, style, measure } = useStoryPop();
  const { username, name, avatar_kind, avatar_ref, ring: kivo } = author;
  // The user's own comments have the user's face before the server has sent their author.
  const face = mine ? me : { avatarKind: avatar_kind, avatarRef: avatar_ref, ring: kivo };
  return (
    <Touchable
      label={ring?.has_story ? `${username}’s story` : `${username}’s profile`}
      reach={4}
      onPress={() => measure((rect) => tapAvatar(author, () => onOpenProfile(author), rect))}
      style={[styles.face, { width: size, height: size }]}
    >
      <Animated.View ref={ref} style={style}>
        <StoryAvatar
          {...face}
          name={name || username}
          size={size}
          hasStory={ring?.has_story}
          seen={ring?.seen}
        />
      </Animated.View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 11, paddingHorizontal: 16, paddingVertical: 9 },
  indent: { paddingLeft: 58 },
  pending: { opacity: 0.6 },
  // A story's ring stands out from this box, so that the texts of all rows begin at one line.
  face: { alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0 },
  text: { fontSize: 14.5, lineHeight: 20 },
  head: { flexDirection: 'row', alignItems: 'center' },
  name: { flexShrink: 1, fontWeight: '700' },
  age: { flexShrink: 0, fontSize: 12.5, lineHeight: 20 },
  links: { flexDirection: 'row', gap: 18, marginTop: 6 },
  link: { fontSize: 12.5, fontWeight: '600' },
  like: { alignItems: 'center', gap: 2, width: 26, paddingTop: 3 },
  likes: { fontSize: 11.5 },
});
