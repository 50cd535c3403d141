/*
 * Shows tabs of equal width with an underline that slides to the selected one. Each tab and its
 * text report their layout separately; the parts gather in a ref, and the underline moves once all
 * of them are known for the selected tab. After that it moves when the selection changes or the
 * selected tab is measured anew. The owner holds the value, and a press just reports the tab.
 */
import { useCallback, useEffect, useRef } from 'react';
import { StyleSheet, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { SlideBar, useSlideBar } from '../feed/SlideBar';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props<Value extends string> {
  items: readonly (readonly [value: Value, label: string, count?: number])[];
  value: Value;
  onChange: (value: Value) => void;
  style?: StyleProp<ViewStyle>;
}

/**
 * `x` and `width` belong to the whole tab within the row, `text` to its label alone.
 */
interface Measured {
  x: number;
  width: number;
  text: number;
}

/** A row of text tabs of the same width. */
export function GlassSegment<Value extends string>({ items, value, onChange, style }: Props<Value>) {
  const { text, text3, hairline } = useTheme();
  const bar = useSlideBar();
  // A ref, since measuring needs no render of its own: `measure` moves the bar directly.
  const measured = useRef(new Map<string, Partial<Measured>>());
  // A value that matches no item puts the underline below the first tab; without items it is
  // undefined and nothing moves.
  const selected = items.some(([each]) => each === value) ? value : items[0]?.[0];

  const underline = useCallback(
    (tab: string | undefined) => {
      const { x, width, text: label } = measured.current.get(tab ?? '') ?? {};
      // Compared with undefined because 0 is a valid `x`, that of a tab at the row's start.
      if (x === undefined || width === undefined || label === undefined) return;
      // The line is 28 wider than the label but stays 8 short of the tab. A tab at 100, 120 wide,
      // with a label of 60 gives min(112, 88) = 88, so the line runs from 116 to 204.
      const length = Math.min(width - 8, label + 28);
      const left = x + (width - length) / 2;
      bar.moveTo(left, left + length);
    },
    [bar],
  );
  useEffect(() => underline(selected), [selected, underline]);

  function measure(tab: string, part: Partial<Measured>) {
    // Merges, because the tab and its text arrive in separate layout events, and either one alone
    // would wipe out the other's part.
    measured.current.set(tab, { ...measured.current.get(tab), ...part });
    if (tab === selected) underline(tab);
  }
  return (
    <View accessibilityRole="tablist" style={[styles.row, style]}>
      <View style={[styles.line, { backgroundColor: hairline }]} />
      {items.map(([tab, label, count]) => (
        <Touchable
          key={tab}
          accessibilityRole="tab"
          aria-selected={tab === value}
          onPress={() => onChange(tab)}
          onLayout={({ nativeEvent: { layout } }) => measure(tab, { x: layout.x, width: layout.width })}
          style={styles.tab}
        >
          <Text
            numberOfLines={1}
            onLayout={({ nativeEvent: { layout } }) => measure(tab, { text: layout.width })}
            style={[styles.label, { color: tab === value ? text : text3 }]}
          >
            {count ? `${label} ${count}` : label}
          </Text>
        </Touchable>
      ))}
      <SlideBar bar={bar} color={text} bottom={-1} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: 42, marginHorizontal: 12, marginVertical: 6 },
  line: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 1 },
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  label: { fontSize: 14.5, fontWeight: '700' },
});
