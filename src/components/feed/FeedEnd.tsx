import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props {
  height: number;
  onAgain: () => void;
}

const REACH = 10;

/** At the foot of a feed whose posts have run out. */
export function FeedEnd({ height, onAgain }: Props) {
  const { text, text2, fill } = useTheme();
  return (
    <View style={[styles.panel, { height }]}>
      <Text style={[styles.title, { color: text }]}>{"You're all caught up"}</Text>
      <Text style={[styles.line, { color: text2 }]}>{"You've seen everything for now."}</Text>
      <Touchable reach={REACH} onPress={onAgain} style={[styles.button, { backgroundColor: fill }]}>
        <Text style={[styles.label, { color: text }]}>Watch again</Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 30 },
  title: { fontSize: 18, fontWeight: '700', textAlign: 'center' },
  line: { fontSize: 14, marginTop: 6, textAlign: 'center' },
  button: { height: 40, borderRadius: 20, paddingHorizontal: 22, marginTop: 16, justifyContent: 'center' },
  label: { fontSize: 14.5, fontWeight: '700' },
});
