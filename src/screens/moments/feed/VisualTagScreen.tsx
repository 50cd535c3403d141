import { ActivityIndicator, FlatList, type FlatListProps, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PlacedCell } from '#/components/feed/PlacedCell';
import { BackButton } from '#/components/page/BackButton';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import { useLast } from '#/components/useLast';
import type { MomentPost } from '#/contract/moments';
import { TAB_H } from '#/lib/brand';
import { LEVELS } from '#/lib/levels';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import type { TagView } from './tagPage';

interface Props extends Pick<
  FlatListProps<MomentPost>,
  'renderItem' | 'extraData' | 'onViewableItemsChanged' | 'viewabilityConfig'
> {
  /** Nothing: it is closed. */
  view: TagView | null;
  onClose: () => void;
  onLoadMore: () => void;
}

/** The Moments of one hashtag, over the feed. */
export function VisualTagScreen({ view: open, onClose, onLoadMore, ...list }: Props) {
  const theme = useTheme();
  const view = useLast(open);
  const { bottom } = useSafeAreaInsets();
  return (
    <Panel open={open !== null} nested noHeaderSpace zIndex={LEVELS.tagPage} onBack={onClose}>
      <View style={styles.header}>
        <BackButton onPress={onClose} size={40} iconSize={22} />
        <View style={styles.titles}>
          <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: theme.text }]}>
            #{view?.tag}
          </Text>
          {typeof view?.count === 'number' && (
            <Text style={[styles.count, { color: theme.text2 }]}>
              {view.count} {view.count === 1 ? 'post' : 'posts'}
            </Text>
          )}
        </View>
      </View>
      {view?.posts ? (
        <FlatList
          {...list}
          data={view.posts}
          keyExtractor={({ id }) => id}
          CellRendererComponent={PlacedCell}
          onEndReached={onLoadMore}
          onEndReachedThreshold={0.6}
          initialNumToRender={3}
          maxToRenderPerBatch={3}
          windowSize={5}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={{ paddingBottom: TAB_H + bottom + 24 }}
          ListEmptyComponent={
            <Empty>{view.posts === UNREACHED ? COMES_LATER : `No posts with #${view.tag} yet.`}</Empty>
          }
          ListFooterComponent={
            view.loading ? <ActivityIndicator color={theme.text2} style={styles.loading} /> : null
          }
        />
      ) : (
        <ActivityIndicator color={theme.text2} accessibilityLabel="Loading" style={styles.first} />
      )}
    </Panel>
  );
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 8, paddingVertical: 8 },
  titles: { flex: 1 },
  title: { fontSize: 18, fontWeight: '800' },
  count: { fontSize: 12.5, marginTop: 1 },
  first: { marginTop: 30 },
  loading: { marginVertical: 16 },
});
