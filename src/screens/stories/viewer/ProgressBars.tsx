import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BARS_TOP } from './places';

interface Props {
  count: number;
  /** Of the story on show. */
  index: number;
  bar: Animated.Value;
}

/** One bar for each story: full, filling or still empty. */
export function ProgressBars({ count, index, bar }: Props) {
  const { top } = useSafeAreaInsets();
  const width = bar.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] });
  return (
    <View
      role="progressbar"
      aria-label={`Story ${index + 1} of ${count}`}
      style={[styles.row, { top: top + BARS_TOP }]}
    >
      {Array.from({ length: count }, (_, each) => (
        <View key={each} style={styles.bar}>
          {each < index && <View style={[styles.fill, styles.full]} />}
          {each === index && <Animated.View style={[styles.fill, { width }]} />}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { position: 'absolute', left: 12, right: 12, flexDirection: 'row', gap: 4, pointerEvents: 'none' },
  bar: {
    flex: 1,
    height: 3,
    borderRadius: 1.5,
    overflow: 'hidden',
    backgroundColor: 'rgba(255,255,255,0.3)',
  },
  fill: { height: 3, borderRadius: 1.5, backgroundColor: '#fff' },
  full: { width: '100%' },
});
