import { type ReactNode, type Ref, useState } from 'react';
import {
  FlatList,
  type FlatListProps,
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import { PullRefresh } from '#/platform/pullRefresh';
import { useTheme } from '../theme';
import { PlacedCell } from './PlacedCell';

interface Props<Item> extends Partial<Omit<FlatListProps<Item>, 'onRefresh' | 'refreshing' | 'style'>> {
  /** Runs when the user pulls the page down; the spinner turns until its promise has settled. */
  onRefresh?: () => unknown;
  scrollRef?: Ref<FlatList<Item>> | Ref<ScrollView>;
  /** The content of a page without `data`. */
  children?: ReactNode;
  /** Of the box around the list, which fills its parent. */
  style?: StyleProp<ViewStyle>;
}

/** What a long page may draw at once, so that scrolling stays smooth on modest phones. Small rows allow for more. */
const BUDGET = {
  initialNumToRender: 4,
  maxToRenderPerBatch: 3,
  updateCellsBatchingPeriod: 50,
  windowSize: 7,
};

/** The scrolling body of a long page, refreshed by pulling it down: a list when it gets `data`, else its children. */
export function PullRope<Item>({ onRefresh, scrollRef, children, style, ...rest }: Props<Item>) {
  const { primary, bg } = useTheme();
  const [refreshing, setRefreshing] = useState(false);

  async function refresh() {
    setRefreshing(true);
    try {
      await onRefresh?.();
    } catch {
      // The page shows its own failures.
    }
    setRefreshing(false);
  }
  const shared: ScrollViewProps = {
    scrollEventThrottle: 16,
    decelerationRate: 0.994,
    keyboardShouldPersistTaps: 'handled',
    ...rest,
    refreshControl: (
      <PullRefresh
        refreshing={refreshing}
        onRefresh={refresh}
        colors={[primary]}
        tintColor={primary}
        progressBackgroundColor={bg}
      />
    ),
  };
  return (
    <View style={[styles.page, style]}>
      {rest.data ? (
        <FlatList
          CellRendererComponent={PlacedCell}
          {...BUDGET}
          {...(shared as FlatListProps<Item>)}
          ref={scrollRef as Ref<FlatList<Item>>}
        />
      ) : (
        <ScrollView {...shared} ref={scrollRef as Ref<ScrollView>}>
          {children}
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
