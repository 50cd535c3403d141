import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon, type IconName } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { useComposerBottomSpace } from '#/components/page/keyboard';
import { Touchable } from '#/components/Touchable';
import type { StoryItem } from '#/contract/stories';
import { CommentTicker } from './CommentTicker';
import { SIDE } from './places';
import { QuickComment } from './QuickComment';
import type { OnShowProps } from './StoryPlayer';
import type { StorySheet } from './StorySheets';
import type { useLikes } from './useLikes';
import type { StoryField } from './useStoryField';

interface Props extends OnShowProps {
  /** With the choice about comments that holds now. */
  story: StoryItem;
  likes: ReturnType<typeof useLikes>;
  field: StoryField;
  settled: boolean;
  onSheet: (sheet: StorySheet) => void;
}

const BOTTOM = 12;

export function BottomBar(props: Props) {
  return props.highlight ? <HighlightBar {...props} /> : <LiveBar {...props} />;
}

function LiveBar({ story, author, mine, token, likes, field, settled, onSheet }: Props) {
  const bottom = useComposerBottomSpace(BOTTOM);
  const commentsOn = !story.comments_off;
  return (
    <View style={[styles.bar, { bottom }]}>
      {commentsOn && settled && (
        <CommentTicker token={token} storyId={story.id} onOpen={() => onSheet('comments')} />
      )}
      <View style={styles.row}>
        {mine ? (
          <>
            <LabelButton
              icon="users-plus"
              text={likes.likes > 0 ? `Activity · ${likes.likes}♥` : 'Activity'}
              onPress={() => onSheet('activity')}
            />
            <View style={styles.space} />
            {commentsOn && (
              <IconButton icon="comment" label="Comments" color="#fff" onPress={() => onSheet('comments')} />
            )}
            <IconButton icon="dots-h" label="More" color="#fff" onPress={() => onSheet('menu')} />
          </>
        ) : (
          <>
            <QuickComment
              token={token}
              storyId={story.id}
              handle={author?.username ?? ''}
              isOff={!commentsOn}
              field={field}
            />
            <Touchable label={likes.liked ? 'Unlike' : 'Like'} onPress={likes.toggle} style={styles.like}>
              <HeartGradient size={28} filled={likes.liked} color="#fff" />
            </Touchable>
          </>
        )}
      </View>
    </View>
  );
}

function HighlightBar({ item, mine, onSheet }: Props) {
  const insets = useSafeAreaInsets();
  if (!mine) return null;
  return (
    <View style={[styles.bar, styles.row, { bottom: insets.bottom + BOTTOM }]}>
      <LabelButton
        icon="users-plus"
        text="Activity"
        disabled={!item.story_id}
        onPress={() => onSheet('activity')}
      />
      <View style={styles.space} />
      <Touchable onPress={() => onSheet('more')} style={styles.more}>
        <Icon name="dots-h" size={22} color="#fff" />
        <Text style={styles.moreText}>More</Text>
      </Touchable>
    </View>
  );
}

interface LabelButtonProps {
  icon: IconName;
  text: ReactNode;
  disabled?: boolean;
  onPress: () => void;
}

function LabelButton({ icon, text, disabled = false, onPress }: LabelButtonProps) {
  return (
    <Touchable disabled={disabled} onPress={onPress} style={[styles.label, disabled && styles.disabled]}>
      <Icon name={icon} size={22} color="#fff" />
      <Text style={styles.labelText}>{text}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  bar: { position: 'absolute', left: SIDE, right: SIDE, gap: 10, pointerEvents: 'box-none' },
  row: { flexDirection: 'row', alignItems: 'center', pointerEvents: 'box-none' },
  space: { flex: 1, pointerEvents: 'none' },
  label: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 46, paddingRight: 10 },
  labelText: { color: '#fff', fontSize: 14, fontWeight: '700' },
  disabled: { opacity: 0.4 },
  more: { alignItems: 'center', justifyContent: 'center', minWidth: 46, minHeight: 46 },
  moreText: { color: '#fff', fontSize: 11, fontWeight: '600', marginTop: 1 },
  like: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: 8,
    marginRight: -8,
  },
});
