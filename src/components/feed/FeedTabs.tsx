import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useMouseScroll } from '../motion/useMouseScroll';
import { fadeAcross } from '#/platform/clip';
import { opensMenu } from '../opensMenu';
import { SlideBar, useSlideBar } from './SlideBar';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';
import { IconButton } from '../IconButton';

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
  useMouseScroll(strip);
  const [widths, setWidths] = useState<ReadonlyMap<string, number>>(new Map());
  const inSight = useRef<string>(undefined);
  const ids = [FOR_YOU, ...feeds.map((feed) => feed.id)];
  const place = Math.max(0, ids.indexOf(active));
  const selected = ids[place];

  /** Moves the line below the selected tab and answers where that begins; null while it isn't known. */
  function underline(): number | null {
    // Added up from the widths: a browser doesn't tell a tab that it has moved.
    const upToIt = ids.slice(0, place + 1).map((id) => widths.get(id) ?? NaN);
    const right = upToIt.reduce((sum, width) => sum + width, 0);
    if (Number.isNaN(right)) return null;
    const left = right - (upToIt[place] ?? 0);
    bar.moveTo(left + 6, right - 6);
    return left;
  }
  const follow = useEffectEvent(() => {
    const animated = bar.ready;
    const left = underline();
    if (left === null || inSight.current === selected) return;
    inSight.current = selected;
    strip.current?.scrollTo({ x: Math.max(0, left - LEAD_IN), animated });
  });
  // A feed that was just made is selected before it has a width.
  useEffect(() => follow(), [place, selected, widths]);

  const tab = (id: string, name: string, feed?: Feed) => (
    <Touchable
      key={id}
      accessibilityRole="tab"
      aria-selected={id === active}
      onPress={() => onSelect(id)}
      {...opensMenu(feed && (() => onMenu(feed)))}
      delayLongPress={LONG_PRESS_MS}
      onLayout={({ nativeEvent: { layout } }) =>
        setWidths((known) => (known.get(id) === layout.width ? known : new Map(known).set(id, layout.width)))
      }
      style={styles.tab}
    >
      <Text numberOfLines={1} style={[styles.name, { color: id === active ? text : text3 }]}>
        {name}
      </Text>
    </Touchable>
  );
  return (
    <View style={styles.row}>
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        accessibilityRole="tablist"
        fadingEdgeLength={20}
        style={[styles.strip, fadeAcross]}
        contentContainerStyle={styles.tabs}
      >
        {tab(FOR_YOU, 'For You')}
        {feeds.map((feed) => tab(feed.id, feed.name, feed))}
        <SlideBar bar={bar} color={text} bottom={1} />
      </ScrollView>
      {feeds.length < max && (
        <IconButton
          icon="plus"
          label="Make a new feed"
          size={40}
          iconSize={22}
          color={text2}
          strokeWidth={2}
          reach={{ right: 8, top: 8, bottom: 8 }}
          onPress={onAdd}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6, paddingVertical: 4 },
  strip: { flex: 1 },
  // The last one's line ends before the edge, where all fades.
  tabs: { paddingRight: 14 },
  tab: { height: 40, paddingHorizontal: 14, justifyContent: 'center' },
  name: { fontSize: 14.5, fontWeight: '700' },
});
