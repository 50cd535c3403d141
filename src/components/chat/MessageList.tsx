import {
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  type ReactElement,
  type ReactNode,
  type Ref,
  type RefObject,
} from 'react';
import { FlatList, StyleSheet, View, type FlatListProps } from 'react-native';
import type { AlbumRow } from '#/lib/chat/albums';
import { createScrollGuard, type ScrollGuard } from '#/lib/chat/scrollGuard';
import { RevealArea } from './reveal';
import { ScrollToBottomButton, type BottomButton } from './ScrollToBottomButton';

export interface ListHandle {
  toNewest(): void;
  /** Brings a row into the middle; false when it isn't there. */
  toRow(id: string): boolean;
}

interface Props {
  ref?: Ref<ListHandle>;
  /** Newest first. */
  rows: AlbumRow[];
  renderRow: FlatListProps<AlbumRow>['renderItem'];
  /** Below the newest row. */
  below: ReactElement;
  empty: ReactNode;
  onNearOldest: () => void;
  /** The user moves the list, or has let it rest. */
  onMoving: (moving: boolean) => void;
  onScrollJump?: (from: number, to: number) => void;
}

const RESTS_AFTER_MS = 250;

/** The messages of a chat, the newest at the lower edge. What is drawn anew never takes the reader elsewhere. */
export function MessageList({
  ref,
  rows,
  renderRow,
  below,
  empty,
  onNearOldest,
  onMoving,
  onScrollJump,
}: Props) {
  const list = useRef<FlatList<AlbumRow>>(null);
  const button = useRef<BottomButton>(null);
  const guard = useGuard(list, onScrollJump);
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(rest.current), []);

  function toNewest() {
    guard.current?.own();
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }
  useImperativeHandle(ref, () => ({
    toNewest,
    toRow(id) {
      const index = rows.findIndex((row) => row.id === id || row._key === id);
      if (index < 0) return false;
      guard.current?.own(600);
      list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: true });
      return true;
    },
  }));

  /** A browser tells of no drags: whatever moves by hand counts as one until it rests. */
  function moved() {
    if (!guard.current?.isByHand()) return;
    onMoving(true);
    clearTimeout(rest.current);
    rest.current = setTimeout(() => onMoving(false), RESTS_AFTER_MS);
  }
  const touched = () => guard.current?.touched();
  return (
    <RevealArea>
      <View style={styles.area} {...{ onWheel: touched, onTouchMove: touched, onKeyDown: touched }}>
        <FlatList
          ref={list}
          inverted
          data={rows}
          keyExtractor={({ _key }) => _key}
          renderItem={renderRow}
          ListHeaderComponent={below}
          ListEmptyComponent={<View style={styles.upright}>{empty}</View>}
          onEndReached={onNearOldest}
          onEndReachedThreshold={1.5}
          onScroll={({ nativeEvent: { contentOffset } }) => {
            if (guard.current?.moved(contentOffset.y)) button.current?.update(contentOffset.y);
            moved();
          }}
          scrollEventThrottle={48}
          onScrollBeginDrag={() => guard.current?.drag(true)}
          onScrollEndDrag={() => guard.current?.drag(false)}
          onMomentumScrollBegin={() => guard.current?.fling(true)}
          onMomentumScrollEnd={() => guard.current?.fling(false)}
          onScrollToIndexFailed={({ averageItemLength, index }) => {
            guard.current?.own(600);
            const offset = Math.max(0, averageItemLength * index - 120);
            list.current?.scrollToOffset({ offset, animated: true });
          }}
          initialNumToRender={12}
          maxToRenderPerBatch={5}
          updateCellsBatchingPeriod={40}
          windowSize={7}
          removeClippedSubviews={false}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.content}
        />
        <ScrollToBottomButton ref={button} onPress={toNewest} />
      </View>
    </RevealArea>
  );
}

/** What is drawn anew scrolls the list by itself at times; it is put back. */
function useGuard(list: RefObject<FlatList<AlbumRow> | null>, onJump: Props['onScrollJump']) {
  const guard = useRef<ScrollGuard>(null);
  const jumped = useEffectEvent((from: number, to: number) => onJump?.(from, to));
  useEffect(() => {
    guard.current = createScrollGuard(
      (offset) => list.current?.scrollToOffset({ offset, animated: false }),
      (from, to) => jumped(from, to),
    );
  }, [list]);
  return guard;
}

const styles = StyleSheet.create({
  area: { flex: 1 },
  content: { flexGrow: 1, paddingHorizontal: 12, paddingVertical: 10 },
  upright: { flex: 1 },
});
