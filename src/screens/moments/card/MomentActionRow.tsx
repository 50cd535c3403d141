import { StyleSheet, Text, View } from 'react-native';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon } from '#/components/icons/Icon';
import { PopIcon } from '#/components/icons/PopIcon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { fmtCount } from '#/lib/fmtCount';
import type { useMomentActions } from '#/lib/moments/momentMarks';

interface Props {
  actions: ReturnType<typeof useMomentActions>;
  onComment: () => void;
  onShare: () => void;
  onSave: () => void;
  /** Counts of nothing are written, too. */
  zeros?: boolean;
}

/** Like, comment, share and save, with their counts. */
export function MomentActionRow({ actions, onComment, onShare, onSave, zeros = false }: Props) {
  const { text } = useTheme();
  const { liked, saved, likes, comments, shares } = actions;
  const count = (value: number | undefined) =>
    value !== undefined && (value > 0 || zeros) ? (
      <Text style={[styles.count, { color: text }]}>{fmtCount(value)}</Text>
    ) : null;
  return (
    <View style={styles.row}>
      <Touchable
        label={liked ? 'Unlike' : 'Like'}
        pressedOpacity={1}
        onPress={() => actions.like(!liked)}
        style={styles.button}
      >
        <HeartGradient size={24} filled={liked} color={text} />
        {count(likes)}
      </Touchable>
      <Touchable label="Comments" onPress={onComment} style={styles.button}>
        <Icon name="comment" size={24} color={text} />
        {count(comments)}
      </Touchable>
      <Touchable label="Share" onPress={onShare} style={styles.button}>
        <Icon name="send" size={24} color={text} />
        {count(shares)}
      </Touchable>
      <Touchable
        label={saved ? 'Remove from saved' : 'Save'}
        pressedOpacity={1}
        onPress={onSave}
        style={[styles.button, styles.save]}
      >
        <PopIcon active={saved}>
          <Icon name="bookmark" size={24} color={text} fill={saved ? text : 'none'} />
        </PopIcon>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 8, paddingTop: 4, zIndex: 1 },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    minWidth: 40,
    height: 40,
    paddingHorizontal: 4,
  },
  save: { marginLeft: 'auto' },
  count: { fontSize: 13, fontWeight: '600' },
});
