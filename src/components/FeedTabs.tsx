import { useCallback, useEffect, useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon } from './icons/Icon';
import { SlideBar, useSlideBar } from './SlideBar';
import { useTheme } from './theme';

interface Props<Feed extends { id: string; name: string }> {
  feeds: readonly Feed[];
  /** A feed's id, or "foryou". */
  active: string;
  onSelect: (id: string) => void;
  onAdd: () => void;
  onMenu: (feed: Feed) => void;
  /** With this many feeds no more can be made. */
  max?: number;
}

const FOR_YOU = 'foryou';
const LONG_PRESS_MS = 320;
/** How much of the tab before the selected one stays in sight. */
const LEAD_IN = 60;

/** "For You" and the user's own feeds. */
export function FeedTabs<Feed extends { id: string; name: string }>({
  feeds,
  active,
  onSelect,
  onAdd,
  onMenu,
  max = 10,
}: Props<Feed>) {
  const { text, text2, text3 } = useTheme();
  const bar = useSlideBar();
  const strip = useRef<ScrollView>(null);
  const places = useRef(new Map<string, { x: number; width: number }>());
  const selected = feeds.some((feed) => feed.id === active) ? active : FOR_YOU;

  const underline = useCallback(
    (id: string) => {
      const place = places.current.get(id);
      if (place) bar.moveTo(place.x + 6, place.x + place.width - 6);
      return place;
    },
    [bar],
  );
  const show = useCallback(
    (id: string) => {
      const animated = bar.ready;
      const place = underline(id);
      if (place) strip.current?.scrollTo({ x: Math.max(0, place.x - LEAD_IN), animated });
    },
    [bar, underline],
  );
  useEffect(() => show(selected), [selected, show]);

  const tab = (id: string, name: string, feed?: Feed) => (
    <Pressable
      key={id}
      accessibilityRole="tab"
      accessibilityState={{ selected: id === active }}
      aria-selected={id === active}
      onPress={() => onSelect(id)}
      onLongPress={feed && (() => onMenu(feed))}
      delayLongPress={LONG_PRESS_MS}
      onLayout={({ nativeEvent: { layout } }) => {
        places.current.set(id, { x: layout.x, width: layout.width });
        if (id === selected) (bar.ready ? underline : show)(id);
      }}
      style={styles.tab}
    >
      <Text numberOfLines={1} style={[styles.name, { color: id === active ? text : text3 }]}>
        {name}
      </Text>
    </Pressable>
  );
  return (
    <View style={styles.row}>
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        accessibilityRole="tablist"
        style={styles.strip}
      >
        {tab(FOR_YOU, 'For You')}
        {feeds.map((feed) => tab(feed.id, feed.name, feed))}
        <SlideBar bar={bar} color={text} bottom={1} />
      </ScrollView>
      {feeds.length < max && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Make a new feed"
          onPress={onAdd}
          hitSlop={8}
          style={styles.add}
        >
          <Icon name="plus" size={22} color={text2} strokeWidth={2} />
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6, paddingVertical: 4 },
  strip: { flex: 1 },
  tab: { height: 40, paddingHorizontal: 14, justifyContent: 'center' },
  name: { fontSize: 14.5, fontWeight: '700' },
  add: { height: 40, paddingHorizontal: 10, justifyContent: 'center' },
});
