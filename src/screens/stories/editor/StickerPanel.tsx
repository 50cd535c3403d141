/*
 * Offers emoji, stickers and GIFs in a sheet that slides over the editor, and turns the chosen one
 * into a new layer for the caller. The emoji come from a table cut into rows once, at load; the
 * other two tabs share one search field and one search hook, whose state is spread into the result
 * grid. Tab, query and results live in the panel itself, outside the sliding part, so they outlast
 * its closing. Picking does not close the panel: that is up to the caller.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { FastImage } from '#/components/media/FastImage';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { Touchable } from '#/components/Touchable';
import type { GifLayer, StickerLayer } from '#/contract/overlays';
import { loadSurely } from '#/lib/serverBack';
import { EMOJI_GROUPS } from '#/lib/stories/emoji';
import { searchGifs, searchStickers, type GifItem } from '#/lib/stories/gifSearch';
import { storedGif } from '#/lib/stories/records';
import { useFrameSize } from '#/platform/window';
import { Chip, Choice } from './controls';
import { SlideUp } from './SlideUp';

/**
 * `as const` keeps the keys as literals, from which `Tab` is derived: a new entry here widens the
 * type, and `useSearch` would treat it as a sticker search unless told otherwise.
 */
const TABS = [
  { key: 'emoji', label: 'Emoji' },
  { key: 'sticker', label: 'Stickers' },
  { key: 'gif', label: 'GIFs' },
] as const;
type Tab = (typeof TABS)[number]['key'];

interface Props {
  open: boolean;
  onPick: (layer: StickerLayer | GifLayer) => void;
  onClose: () => void;
}

/** How much of the page the panel covers, from the lower edge. */
const PART = 0.62;
/**
 * Where a picked layer starts: x and y are fractions of the canvas, so 0.5 and 0.5 is its centre,
 * at its plain size and not turned.
 */
const MIDDLE = { x: 0.5, y: 0.5, scale: 1, rotate: 0 };

/** Emoji, stickers and GIFs over the lower part of the editor. Closed, it remembers what was looked for. */
export function StickerPanel({ open, onPick, onClose }: Props) {
  const [tab, setTab] = useState<Tab>('emoji');
  const [query, setQuery] = useState('');
  // A closed panel counts as the emoji tab, which searches nothing: closing cancels a search under
  // way, and opening again on stickers or GIFs repeats the last query.
  const found = useSearch(open ? tab : 'emoji', query);
  const panel = useOwnFocus(open);
  const { height } = useFrameSize();
  return (
    <SlideUp open={open} height={height * PART} style={styles.place}>
      <View ref={panel} tabIndex={-1} role="group" aria-label="Stickers" style={styles.panel}>
        <View style={styles.header}>
          <Choice label="Kind">
            {TABS.map(({ key, label }) => (
              <Chip key={key} text={label} chosen={key === tab} onPress={() => setTab(key)} />
            ))}
          </Choice>
          <View style={styles.space} />
          <IconButton icon="close" label="Close stickers" color="#fff" iconSize={22} onPress={onClose} />
        </View>
        {tab === 'emoji' ? (
          <EmojiList onPick={(emoji) => onPick({ type: 'sticker', emoji, ...MIDDLE })} />
        ) : (
          <>
            <View style={styles.search}>
              <Icon name="search" size={18} color="rgba(255,255,255,0.6)" />
              <TextInput
                accessibilityLabel="Search"
                value={query}
                onChangeText={setQuery}
                placeholder={tab === 'sticker' ? 'Search stickers' : 'Search GIPHY'}
                placeholderTextColor="rgba(255,255,255,0.5)"
                autoCorrect={false}
                style={styles.query}
              />
            </View>
            <Results
              {...found}
              onPick={({ url, w, h }) =>
                onPick({ type: 'gif', url: storedGif(url), ar: h / w || 1, ...MIDDLE })
              }
            />
          </>
        )}
      </View>
    </SlideUp>
  );
}

interface Found {
  results: GifItem[];
  loading: boolean;
  error: string;
}

/**
 * Counted from the last keystroke, as each change of the query clears the timer before. Typing
 * "cat" with 100 ms between the letters sends one search, 350 ms after the "t".
 */
const TYPING_MS = 350;

/** Only the newest search is heard; typing sends one when it pauses. */
function useSearch(tab: Tab, query: string): Found {
  // Found results are not cleared when the tab goes back to emoji; the next search takes their
  // place.
  const [found, setFound] = useState<Found>({ results: [], loading: false, error: '' });
  useEffect(() => {
    if (tab === 'emoji') return undefined;
    // Merges into the newest state rather than the one of this render, so a piece of news leaves
    // the other fields as they are: a failed search keeps the old results, hidden behind its
    // error.
    const tell = (news: Partial<Found>) => setFound((now) => ({ ...now, ...news }));
    // Told before the timer starts, so the spinner already shows while the typing goes on, and an
    // old error is gone with the first letter.
    tell({ loading: true, error: '' });
    const search = tab === 'gif' ? searchGifs : searchStickers;
    // Does nothing until `begin` has run, so the cleanup can call it whether the search was still
    // waiting or already sent.
    let stop = () => {};
    const begin = () => {
      stop = loadSurely(
        () => search(query),
        (results) => tell({ results, loading: false, error: '' }),
        () => tell({ error: 'Could not load — check your connection', loading: false }),
      );
    };
    // An emptied or untouched field has no typing to wait for, so its search starts at once.
    const timer = setTimeout(begin, query ? TYPING_MS : 0);
    // Runs on a new query, a change of tab, closing and unmounting. Both steps are needed: the
    // first catches a search that still waits, the second one that was sent and could answer after
    // a newer one.
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [tab, query]);
  return found;
}

/**
 * Shows one thing at a time: the spinner goes before the error, the error before the grid. The
 * grid is unmounted during a search, so new results start at its top.
 */
function Results({ results, loading, error, onPick }: Found & { onPick: (item: GifItem) => void }) {
  const { width } = useFrameSize();
  const { bottom } = useSafeAreaInsets();
  // What is left of the width after the grid's side paddings of 12 and the two gaps between three
  // columns: on a page 390 wide, (390 - 24 - 12) / 3 = 118. It must change together with `grid`,
  // `columns` and `numColumns`.
  const side = (width - 2 * 12 - 2 * GAP) / 3;
  if (loading) return <ActivityIndicator color="#fff" style={styles.middle} />;
  if (error) return <Text style={[styles.middle, styles.error]}>{error}</Text>;
  return (
    <FlatList
      data={results}
      numColumns={3}
      keyExtractor={({ id }) => id}
      keyboardShouldPersistTaps="handled"
      columnWrapperStyle={styles.columns}
      contentContainerStyle={[styles.grid, { paddingBottom: bottom + 12 }]}
      ListEmptyComponent={<Text style={[styles.middle, styles.none]}>No results</Text>}
      renderItem={({ item, index }) => (
        <Touchable label={`Result ${index + 1}`} onPress={() => onPick(item)}>
          <FastImage
            source={{ uri: item.preview || item.url }}
            style={[styles.result, { width: side, height: side }]}
          />
        </Touchable>
      )}
    />
  );
}

/**
 * Must stand above `ROWS`, which reads it while the module loads. A group of 20 emoji becomes a
 * heading and three rows, of 9, 9 and 2.
 */
const A_ROW = 9;

/** A list draws only the rows in sight. */
const ROWS = EMOJI_GROUPS.flatMap(({ name, items }) => [
  { key: name, name, items: [] as readonly string[] },
  ...Array.from({ length: Math.ceil(items.length / A_ROW) }, (_, row) => ({
    key: `${name} ${row}`,
    name: '',
    items: items.slice(row * A_ROW, (row + 1) * A_ROW),
  })),
]);

/**
 * A row with a name is drawn as a heading, one with an empty name as emoji.
 */
function EmojiList({ onPick }: { onPick: (emoji: string) => void }) {
  const { width } = useFrameSize();
  const { bottom } = useSafeAreaInsets();
  // The 12 on each side is the list's own padding: on a page 390 wide a cell measures 366 / 9,
  // about 40.7.
  const side = (width - 2 * 12) / A_ROW;
  return (
    <FlatList
      data={ROWS}
      initialNumToRender={14}
      windowSize={5}
      contentContainerStyle={{ paddingHorizontal: 12, paddingBottom: bottom + 12 }}
      renderItem={({ item: { name, items } }) =>
        name ? (
          <Text accessibilityRole="header" style={styles.group}>
            {name.toUpperCase()}
          </Text>
        ) : (
          <View style={styles.row}>
            {items.map((emoji) => (
              <Touchable
                key={emoji}
                onPress={() => onPick(emoji)}
                style={[styles.cell, { width: side, height: side }]}
              >
                <Text style={styles.emoji}>{emoji}</Text>
              </Touchable>
            ))}
          </View>
        )
      }
    />
  );
}

/**
 * Declared after `Results`, which reads it only when it draws, but it has to stay above `styles`,
 * which reads it at load.
 */
const GAP = 6;

const styles = StyleSheet.create({
  place: { position: 'absolute', top: `${100 * (1 - PART)}%`, left: 0, right: 0, bottom: 0 },
  panel: {
    flex: 1,
    borderTopLeftRadius: 22,
    borderTopRightRadius: 22,
    backgroundColor: '#141414',
    overflow: 'hidden',
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 12,
    paddingRight: 4,
    height: 56,
  },
  space: { flex: 1 },
  search: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 40,
    marginHorizontal: 12,
    marginBottom: 10,
    paddingHorizontal: 12,
    borderRadius: 12,
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  query: { flex: 1, height: '100%', padding: 0, color: '#ffffff', fontSize: 16 },
  middle: { marginTop: 40, alignSelf: 'center', fontSize: 15 },
  error: { color: '#ff6b81' },
  none: { color: 'rgba(255,255,255,0.6)' },
  grid: { paddingHorizontal: 12, gap: GAP },
  columns: { gap: GAP },
  result: { borderRadius: 10, backgroundColor: 'rgba(255,255,255,0.08)' },
  group: {
    marginTop: 12,
    marginBottom: 4,
    color: 'rgba(255,255,255,0.55)',
    fontSize: 12,
    fontWeight: '700',
    letterSpacing: 0.5,
  },
  row: { flexDirection: 'row' },
  cell: { alignItems: 'center', justifyContent: 'center' },
  emoji: { fontSize: 26 },
});
