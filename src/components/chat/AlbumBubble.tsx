import { ActivityIndicator, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import type { ChatAlbum } from '#/lib/chat/albums';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { useTheme } from '../theme';
import { AlbumTile } from './AlbumTile';
import { GatedPress } from './MessageTouch';

interface Props {
  album: ChatAlbum;
  mine: boolean;
  width: number;
  onOpen: (album: ChatAlbum) => void;
  /** Sends a failed picture again. */
  onRetry?: (item: ChatRow) => void;
}

const GAP = 2;
const CELLS = 4;

/** Photos that were picked together: up to four of them, and how many more there are. */
export function AlbumBubble({ album, mine, width, onOpen, onRetry }: Props) {
  const { fill, text2 } = useTheme();
  const { items, slots } = album;
  const { height, cells } = albumGrid(slots, width);
  const more = slots - CELLS;

  function press() {
    const failed = items.filter(({ state }) => state === 'failed');
    if (failed.length > 0) failed.forEach((item) => onRetry?.(item));
    else if (items.every(({ state }) => state !== 'sending')) onOpen(album);
  }
  return (
    <View
      style={[styles.bubble, mine ? styles.mine : styles.others, { width, height, backgroundColor: fill }]}
    >
      {cells.map((place, index) => {
        const item = items[index];
        if (!item) {
          return (
            <View key={index} style={[styles.empty, place]}>
              <ActivityIndicator size="small" color={text2} />
            </View>
          );
        }
        return (
          <AlbumTile key={item._key} item={item} place={place} ground={fill} color={text2}>
            {index === CELLS - 1 && more > 0 && (
              <View style={[StyleSheet.absoluteFill, styles.veil]}>
                <Text style={styles.more}>+{more}</Text>
              </View>
            )}
          </AlbumTile>
        );
      })}
      <GatedPress
        label={`${slots} photos`}
        pressedOpacity={1}
        onPress={press}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

/** Two side by side, three with a tall one, four in a square. */
export function albumGrid(slots: number, width: number): { height: number; cells: ViewStyle[] } {
  const half = (width - GAP) / 2;
  const at = (left: number, top: number, w: number, h: number): ViewStyle => ({
    position: 'absolute',
    left,
    top,
    width: w,
    height: h,
  });
  const right = half + GAP;
  if (slots <= 1) return { height: width, cells: [at(0, 0, width, width)] };
  if (slots === 2) {
    const height = Math.round(0.66 * width);
    return { height, cells: [at(0, 0, half, height), at(right, 0, half, height)] };
  }
  const stacked = [at(right, 0, half, half), at(right, right, half, half)];
  if (slots === 3) return { height: width, cells: [at(0, 0, half, width), ...stacked] };
  const cells = [
    at(0, 0, half, half),
    at(right, 0, half, half),
    at(0, right, half, half),
    at(right, right, half, half),
  ];
  return { height: width, cells };
}

const styles = StyleSheet.create({
  bubble: { borderRadius: 18, overflow: 'hidden' },
  mine: { borderBottomRightRadius: 5 },
  others: { borderBottomLeftRadius: 5 },
  empty: { alignItems: 'center', justifyContent: 'center' },
  veil: { alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.5)' },
  more: { color: '#fff', fontSize: 26, fontWeight: '700' },
});
