import {
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
  type ReactElement,
  type ReactNode,
  type Ref,
  type RefObject,
} from 'react';
import { FlatList, StyleSheet, View, type FlatListProps, type ViewStyle } from 'react-native';
import type { AlbumRow } from '#/lib/chat/albums';
import { createScrollGuard, type ScrollGuard } from '#/lib/chat/scrollGuard';
import { createStore } from '#/lib/store';
import { KEEPS_PLACE } from '#/platform/keepsPlace';
import { refreshesUpwards } from '#/platform/pullRefresh';
import { readUpwards } from '#/platform/readUpwards';
import { FIRST_ROWS, ListCell, OpeningContext } from './ListCell';
import { RevealArea } from './reveal';
import { ScrollToBottomButton, type BottomButton } from './ScrollToBottomButton';

export interface ListHandle {
  toNewest(): void;
  /** Brings a row into the middle, of which `onReached` tells; false when it isn't there. */
  toRow(id: string, onReached?: () => void): boolean;
  /** For what is about to change the room below the list: the rows that are read stay where they are. */
  holdPlace(): () => void;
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
  /** Loads again when the list is pulled. */
  onRefresh?: () => Promise<void>;
  /** Around all rows. */
  padding?: ViewStyle;
}

const RESTS_AFTER_MS = 250;
const LONGEST_REFRESH_MS = 700;
/** The keyboard and what stands above it come in several steps. */
const HOLDS_AT_MS = [60, 200, 450, 800];
const FAR_FROM_NEWEST = 90;
const SLIPPED = 70;
const SEARCH = { stepMs: 300, mostSteps: 30, settles: 3 };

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
  onRefresh,
  padding,
}: Props) {
  const list = useRef<FlatList<AlbumRow>>(null);
  const button = useRef<BottomButton>(null);
  const guard = useGuard(list, onScrollJump);
  const [isAway, setAway] = useState(false);
  const [opening] = useState(() => createStore(true));
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(rest.current), []);
  const search = useRef<ReturnType<typeof setTimeout>>(undefined);
  const endSearch = () => clearTimeout(search.current);
  useEffect(() => endSearch, []);
  const isTooFar = useRef(false);
  useEffect(() => readUpwards(list.current), []);

  const latest = useRef(rows);
  useEffect(() => void (latest.current = rows), [rows]);
  /**
   * Rows that lie far back are drawn only on the way there, which takes several steps. Others may come or go meanwhile,
   * and a chat that closes keeps only its newest.
   */
  function seek(id: string, onReached?: () => void, steps = SEARCH.mostSteps): boolean {
    endSearch();
    const index = latest.current.findIndex((row) => row.id === id || row._key === id);
    if (index < 0) return false;
    guard.current?.own(600);
    isTooFar.current = false;
    list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: true });
    const isThere = !isTooFar.current;
    if (isThere) onReached?.();
    // A row that was just drawn is the last one, at the edge: it comes to the middle as others are drawn behind it.
    const left = isThere ? Math.min(steps, SEARCH.settles) : steps;
    if (left > 0 && !(isThere && steps === SEARCH.mostSteps))
      search.current = setTimeout(() => seek(id, isThere ? undefined : onReached, left - 1), SEARCH.stepMs);
    return true;
  }
  function toNewest() {
    endSearch();
    setAway(false);
    guard.current?.own();
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }
  useImperativeHandle(ref, () => ({
    toNewest,
    toRow: (id, onReached) => seek(id, onReached),
    holdPlace() {
      const offset = guard.current?.offset() ?? 0;
      if (offset < FAR_FROM_NEWEST) return () => undefined;
      const timers = HOLDS_AT_MS.map((ms) =>
        setTimeout(() => {
          if ((guard.current?.offset() ?? 0) >= offset - SLIPPED) return;
          guard.current?.own();
          list.current?.scrollToOffset({ offset, animated: false });
        }, ms),
      );
      return () => timers.forEach(clearTimeout);
    },
  }));
  const pull = usePull(onRefresh);

  /** A browser tells of no drags: whatever moves by hand counts as one until it rests. */
  function moved() {
    if (!guard.current?.isByHand()) return;
    onMoving(true);
    clearTimeout(rest.current);
    rest.current = setTimeout(() => onMoving(false), RESTS_AFTER_MS);
  }
  function touched() {
    endSearch();
    guard.current?.touched();
  }
  return (
    <RevealArea>
      <View
        role="log"
        aria-label="Messages"
        style={styles.area}
        {...{ onWheel: touched, onTouchMove: touched, onKeyDown: touched }}
      >
        <OpeningContext value={opening.get}>
          <FlatList
            ref={list}
            inverted
            data={rows}
            keyExtractor={({ _key }) => _key}
            renderItem={renderRow}
            CellRendererComponent={ListCell}
            ListHeaderComponent={below}
            ListEmptyComponent={<View style={styles.upright}>{empty}</View>}
            onEndReached={onNearOldest}
            onEndReachedThreshold={1.5}
            onScroll={({ nativeEvent: { contentOffset } }) => {
              if (guard.current?.moved(contentOffset.y)) {
                button.current?.update(contentOffset.y);
                setAway(contentOffset.y > FAR_FROM_NEWEST);
                if (contentOffset.y > FAR_FROM_NEWEST) opening.set(false);
              }
              moved();
            }}
            {...(isAway && KEEPS_PLACE)}
            scrollEventThrottle={48}
            onScrollBeginDrag={() => {
              endSearch();
              guard.current?.drag(true);
            }}
            onScrollEndDrag={() => guard.current?.drag(false)}
            onMomentumScrollBegin={() => guard.current?.fling(true)}
            onMomentumScrollEnd={() => guard.current?.fling(false)}
            onScrollToIndexFailed={({ averageItemLength, index }) => {
              isTooFar.current = true;
              const offset = Math.max(0, averageItemLength * index - 120);
              list.current?.scrollToOffset({ offset, animated: true });
            }}
            initialNumToRender={FIRST_ROWS}
            maxToRenderPerBatch={5}
            updateCellsBatchingPeriod={40}
            windowSize={7}
            removeClippedSubviews={false}
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            contentContainerStyle={[styles.content, padding]}
            {...pull}
          />
        </OpeningContext>
        <ScrollToBottomButton ref={button} onPress={toNewest} />
      </View>
    </RevealArea>
  );
}

/** The sign of a refresh never stays long. */
function usePull(refresh: Props['onRefresh']) {
  const [refreshing, setRefreshing] = useState(false);
  if (!refresh || !refreshesUpwards) return null;
  async function onRefresh() {
    setRefreshing(true);
    await Promise.race([refresh?.(), new Promise((resolve) => setTimeout(resolve, LONGEST_REFRESH_MS))]);
    setRefreshing(false);
  }
  return { refreshing, onRefresh: () => void onRefresh() };
}

/** A new drawing scrolls the list by itself at times: puts it back. */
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
