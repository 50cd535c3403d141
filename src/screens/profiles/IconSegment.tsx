import { useEffect, useState } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { SlideBar, useSlideBar } from '#/components/feed/SlideBar';
import { Icon, type IconName } from '#/components/icons/Icon';
import type { ThemePalette } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

interface Props<Key extends string> {
  items: readonly { key: Key; icon: IconName; label: string }[];
  value: Key;
  /** Also for a tap on the selected one. */
  onChange: (key: Key) => void;
  t: ThemePalette;
  style?: StyleProp<ViewStyle>;
}

const HEIGHT = 44;
const BAR_H = 3;
const BAR_MOST = 48;

/** Tabs of icons above a profile's lists. */
export function IconSegment<Key extends string>({ items, value, onChange, t, style }: Props<Key>) {
  const bar = useSlideBar();
  const [places, setPlaces] = useState<Readonly<Record<number, { x: number; width: number }>>>({});
  const selected = Math.max(
    0,
    items.findIndex(({ key }) => key === value),
  );
  const place = places[selected];
  useEffect(() => {
    if (!place) return;
    const width = Math.min(BAR_MOST, place.width - 8);
    const left = place.x + (place.width - width) / 2;
    bar.moveTo(left, left + width);
  }, [bar, place]);
  return (
    <View role="tablist" style={[styles.strip, { borderColor: t.hairline }, style]}>
      {items.map(({ key, icon, label }, index) => (
        <Touchable
          key={key}
          accessibilityRole="tab"
          label={label}
          aria-selected={index === selected}
          onPress={() => onChange(key)}
          onLayout={({ nativeEvent: { layout } }) =>
            setPlaces((held) => ({ ...held, [index]: { x: layout.x, width: layout.width } }))
          }
          style={styles.item}
        >
          <Icon name={icon} size={20} strokeWidth={2} color={index === selected ? t.text : t.text3} />
        </Touchable>
      ))}
      <SlideBar bar={bar} color={t.text} height={BAR_H} bottom={HEIGHT - 4} visible={place !== undefined} />
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { height: HEIGHT, flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth },
  item: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
