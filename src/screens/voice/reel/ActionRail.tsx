import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon } from '#/components/icons/Icon';
import { PopIcon } from '#/components/icons/PopIcon';
import { RepostIcon } from '#/components/icons/RepostIcon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { fmtCount } from './reelFormat';
import { controlMark } from './useReelPaging';

interface Props {
  mine: boolean;
  liked: boolean;
  likes: number;
  comments: number;
  reposted: boolean;
  reposts: number;
  shares: number;
  saved: boolean;
  /** The buttons stand closer together rather than reach higher than this. */
  top: number;
  bottom: number;
  onLike: () => void;
  onComment: () => void;
  onRepost: () => void;
  onShare: () => void;
  onSave: () => void;
  onMenu: () => void;
}

/** What can be done with the voice on show. */
export function ActionRail(props: Props) {
  const { mine, liked, reposted, saved, top, bottom } = props;
  const { text, primary } = useTheme();
  return (
    <View style={[styles.rail, { top, bottom }]}>
      <Item mark="like" label={liked ? 'Unlike' : 'Like'} count={props.likes} onPress={props.onLike}>
        <HeartGradient size={32} filled={liked} color={text} />
      </Item>
      <Item mark="comments" label="Comments" count={props.comments} onPress={props.onComment}>
        <Icon name="comment" size={31} color={text} />
      </Item>
      {!mine && (
        <Item
          mark="repost"
          label={reposted ? 'Remove repost' : 'Repost'}
          count={props.reposts}
          onPress={props.onRepost}
        >
          <RepostIcon size={30} active={reposted} color={text} activeColor={primary} />
        </Item>
      )}
      <Item mark="share" label="Share" count={props.shares} onPress={props.onShare}>
        <Icon name="send" size={30} color={text} />
      </Item>
      <Item mark="save" label={saved ? 'Remove from saved' : 'Save'} onPress={props.onSave}>
        <PopIcon active={saved}>
          <Icon name="bookmark" size={30} color={text} fill={saved ? text : 'none'} />
        </PopIcon>
      </Item>
      <Item mark="menu" label="More" onPress={props.onMenu}>
        <Icon name="dots-h" size={28} color={text} />
      </Item>
    </View>
  );
}

interface ItemProps {
  /** Names the button for the focus, whatever its label says at the moment. */
  mark: string;
  label: string;
  count?: number;
  onPress: () => void;
  children: ReactNode;
}

function Item({ mark, label, count, onPress, children }: ItemProps) {
  const { text } = useTheme();
  return (
    <>
      <View style={styles.gap} />
      <Touchable
        {...controlMark(mark)}
        label={count === undefined ? label : `${label}, ${fmtCount(count)}`}
        reach={6}
        onPress={onPress}
        style={styles.item}
      >
        {children}
        {count !== undefined && <Text style={[styles.count, { color: text }]}>{fmtCount(count)}</Text>}
      </Touchable>
    </>
  );
}

const styles = StyleSheet.create({
  rail: {
    position: 'absolute',
    right: 10,
    alignItems: 'center',
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
  gap: { height: 20, flexShrink: 1, pointerEvents: 'none' },
  item: { minWidth: 44, alignItems: 'center', gap: 3 },
  count: { fontSize: 12.5, fontWeight: '700' },
});
