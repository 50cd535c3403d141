import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props {
  error: string;
  /** Another way out, where there is one. */
  instead?: { text: string; onPress: () => void };
  onRetry: () => void;
  onDiscard: () => void;
}

const REACH = 8;

/** Below the progress of a post that got stuck: what went wrong, and what can be done about it. */
export function PostingFailure({ error, instead, onRetry, onDiscard }: Props) {
  const { notify, primary, text2 } = useTheme();
  return (
    <View style={styles.row}>
      <Text accessibilityRole="alert" style={[styles.error, instead && styles.ownLine, { color: notify }]}>
        {error}
      </Text>
      {instead && <Choice {...instead} color={primary} />}
      <Choice text="Retry" color={primary} onPress={onRetry} />
      <Choice text="Discard" color={text2} onPress={onDiscard} />
    </View>
  );
}

function Choice({ text, color, onPress }: { text: string; color: string; onPress: () => void }) {
  return (
    // The next post that got stuck may come up in this one's place.
    <Touchable reach={REACH} pressedOpacity={1} givesWay onPress={onPress}>
      <Text style={[styles.choice, { color }]}>{text}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 18,
    rowGap: 10,
    marginHorizontal: 14,
    marginBottom: 10,
  },
  error: { flex: 1, fontSize: 13, lineHeight: 18 },
  /** Beside three buttons it would have no room. */
  ownLine: { flexBasis: '100%' },
  choice: { fontSize: 14, fontWeight: '700' },
});
