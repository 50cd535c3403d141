import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ChatAlbum } from '#/lib/chat/albums';
import { useFrameSize } from '#/platform/window';
import { IconButton } from '../IconButton';
import { AppModal } from '../overlay/AppModal';
import { AlbumTile } from './AlbumTile';
import { ChatMediaViewer, type ViewerItem } from './ChatMediaViewer';

interface Props {
  /** As its chat has it now; null closes the gallery. */
  album: ChatAlbum | null;
  onClose: () => void;
}

/** All photos of an album. */
export function AlbumGallery({ album, onClose }: Props) {
  return (
    <AppModal visible={album !== null} animationType="fade" statusBarTranslucent onRequestClose={onClose}>
      {album && <Photos album={album} onClose={onClose} />}
    </AppModal>
  );
}

function Photos({ album: { items }, onClose }: { album: ChatAlbum; onClose: () => void }) {
  const { top, bottom } = useSafeAreaInsets();
  const { width } = useFrameSize();
  const [shown, setShown] = useState<ViewerItem | null>(null);
  const side = Math.floor((width - 24) / 2);
  const place = { width: side, height: side, margin: 2, borderRadius: 6 };
  return (
    <View style={styles.page}>
      <View style={[styles.header, { paddingTop: top + 10 }]}>
        <IconButton
          icon="close"
          label="Close"
          givesWay
          size={40}
          iconSize={22}
          color="#fff"
          ground="rgba(255,255,255,0.14)"
          reach={12}
          onPress={onClose}
        />
        <Text accessibilityRole="header" style={styles.title}>
          {items.length} {items.length === 1 ? 'photo' : 'photos'}
        </Text>
      </View>
      <ScrollView contentContainerStyle={[styles.grid, { paddingBottom: bottom + 20 }]}>
        {items.map((item) => (
          <AlbumTile
            key={item._key}
            item={item}
            place={place}
            ground="#1c1c1e"
            color="#9a9aa0"
            onPress={({ uri, download }) => uri && setShown({ uri, kind: 'image', download })}
          />
        ))}
      </ScrollView>
      <ChatMediaViewer item={shown} onClose={() => setShown(null)} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#000' },
  header: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 12, paddingBottom: 10 },
  title: { color: '#fff', fontSize: 17, fontWeight: '700' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', padding: 8 },
});
