import { StyleSheet, Text, View } from 'react-native';
import { HeartGradient } from '#/components/icons/HeartGradient';
import { Icon } from '#/components/icons/Icon';
import { PopIcon } from '#/components/icons/PopIcon';
import { useTheme } from '#/components/theme';
import { Touchable, type TouchableProps } from '#/components/Touchable';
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
  const shown = (value = -1) => (value > 0 || (value === 0 && zeros) ? fmtCount(value) : '');
  return (
    <View style={styles.row}>
      <Counted label={liked ? 'Unlike' : 'Like'} count={shown(likes)} onPress={() => actions.like(!liked)}>
        <HeartGradient size={24} filled={liked} color={text} />
      </Counted>
      <Counted label="Comments" count={shown(comments)} onPress={onComment}>
        <Icon name="comment" size={24} color={text} />
      </Counted>
      <Counted label="Share" count={shown(shares)} onPress={onShare}>
        <Icon name="send" size={24} color={text} />
      </Counted>
      <Touchable
        label={saved ? 'Remove from saved' : 'Save'}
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

/** An icon with its count beside it. */
function Counted({ label, count, children, ...props }: TouchableProps & { count: string }) {
  const { text } = useTheme();
  return (
    <Touchable label={count ? `${label}, ${count}` : label} style={styles.button} {...props}>
      {children}
      {count !== '' && <Text style={[styles.count, { color: text }]}>{count}</Text>}
    </Touchable>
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
