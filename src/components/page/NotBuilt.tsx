import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, View } from 'react-native';
import { Empty } from './Empty';
import { Panel } from './Panel';
import { Sheet } from '../sheets/Sheet';

interface Layer {
  title: string;
  open: boolean;
  onClose: () => void;
}

/** In place of a tab whose screen isn't built yet. */
export function NotBuilt({ title }: { title: string }) {
  const insets = useSafeAreaInsets();
  return (
    <View style={[styles.tab, { paddingTop: insets.top }]}>
      <Empty>{sentence(title)}</Empty>
    </View>
  );
}

/** The same for a page over the tabs. */
export function NotBuiltPage({ title, open, onClose, zIndex }: Layer & { zIndex?: number }) {
  return (
    <Panel open={open} title={title} onBack={onClose} zIndex={zIndex}>
      <Empty>{sentence(title)}</Empty>
    </Panel>
  );
}

/** The same for a sheet or a full-screen layer. */
export function NotBuiltSheet({ title, open, onClose }: Layer) {
  return (
    <Sheet open={open} onClose={onClose} title={title} bottom>
      <View style={styles.sheet}>
        <Empty>{sentence(title)}</Empty>
      </View>
    </Sheet>
  );
}

const sentence = (title: string) => `${title}: not built yet`;

const styles = StyleSheet.create({ tab: { flex: 1 }, sheet: { height: 220 } });
