import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { NATIVE } from '#/platform/motion';

interface Props {
  title: string;
  labels: readonly string[];
  selected: number;
  onPress: (index: number) => void;
  note?: string;
}

const INSET = 3;
/** A segment as wide as this has room for the longest label. */
const WIDE = 96;

/** A title over equal segments, of which one is chosen. */
export function Segments({ title, labels, selected, onPress, note }: Props) {
  const theme = useTheme();
  const [width, setWidth] = useState(0);
  const left = useAnimatedValue(0);
  const placed = useRef(false);
  const segment = width / labels.length;
  useEffect(() => {
    if (!segment) return undefined;
    const toValue = selected * segment;
    // At first the mark stands in its place without sliding there.
    if (!placed.current) left.setValue(toValue);
    placed.current = true;
    const slide = Animated.spring(left, { toValue, friction: 9, tension: 90, useNativeDriver: NATIVE });
    slide.start();
    return () => slide.stop();
  }, [left, segment, selected]);
  const card = theme.isDark
    ? { backgroundColor: 'rgba(255,255,255,0.16)', borderColor: 'rgba(255,255,255,0.28)' }
    : { backgroundColor: 'rgba(255,255,255,0.55)', borderColor: 'rgba(255,255,255,0.8)' };
  return (
    <View style={styles.block}>
      <Text style={[styles.title, { color: theme.text }]}>{title}</Text>
      <View
        accessibilityRole="radiogroup"
        accessibilityLabel={title}
        onLayout={(event) => setWidth(event.nativeEvent.layout.width)}
        style={[styles.track, { backgroundColor: theme.fillPress }]}
      >
        {segment > 0 && (
          <Animated.View
            style={[styles.chosen, card, { width: segment - 2 * INSET, transform: [{ translateX: left }] }]}
          />
        )}
        {labels.map((label, index) => (
          <Touchable
            key={label}
            accessibilityRole="radio"
            aria-checked={index === selected}
            onPress={() => onPress(index)}
            style={styles.segment}
          >
            <Text
              numberOfLines={1}
              // Where the phone's text is large.
              adjustsFontSizeToFit
              style={[
                styles.label,
                segment < WIDE && styles.narrow,
                index === selected ? [styles.bold, { color: theme.text }] : { color: theme.text2 },
              ]}
            >
              {label}
            </Text>
          </Touchable>
        ))}
      </View>
      {!!note && <Text style={[styles.note, { color: theme.text2 }]}>{note}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  block: { paddingHorizontal: 16, paddingVertical: 13 },
  title: { fontSize: 15.5, marginBottom: 10 },
  track: { flexDirection: 'row', height: 38, borderRadius: 19 },
  chosen: { position: 'absolute', top: INSET, bottom: INSET, left: INSET, borderRadius: 16, borderWidth: 1 },
  segment: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4 },
  label: { fontSize: 13.5, fontWeight: '500' },
  narrow: { fontSize: 11.5, letterSpacing: -0.2 },
  bold: { fontWeight: '700' },
  note: { fontSize: 12.5, lineHeight: 18, marginTop: 10 },
});
