import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { FastImage } from '../media/FastImage';
import { Touchable } from '../Touchable';
import { useRowMedia, type RowMedia } from './useRowMedia';

interface Props {
  item: ChatRow;
  place: ViewStyle;
  ground: string;
  color: string;
  /** Not called while the picture is on its way. */
  onPress?: (media: RowMedia) => void;
  children?: ReactNode;
}

/** One picture of an album. */
export function AlbumTile({ item, place, ground, color, onPress, children }: Props) {
  const media = useRowMedia(item);
  const { uri, failed } = media;
  const tile = (
    <>
      {uri && <FastImage source={{ uri }} style={StyleSheet.absoluteFill} />}
      {!uri && failed && <Text style={[styles.lock, { color }]}>🔒</Text>}
      {!uri && !failed && <ActivityIndicator size="small" color={color} />}
      {item.state === 'sending' && (
        <View style={styles.badge}>
          <ActivityIndicator size="small" color="#fff" style={styles.small} />
          {item.uploadPct !== undefined && (
            <Text style={styles.percent}>{Math.min(100, Math.max(0, Math.round(item.uploadPct)))}%</Text>
          )}
        </View>
      )}
      {item.state === 'failed' && (
        <View style={[StyleSheet.absoluteFill, styles.veil]}>
          <Text style={styles.retry}>{'Not sent\ntap to retry'}</Text>
        </View>
      )}
      {children}
    </>
  );
  const style = [styles.tile, { backgroundColor: ground }, place];
  if (!onPress) return <View style={style}>{tile}</View>;
  return (
    <Touchable label="Photo" onPress={() => item.state !== 'sending' && uri && onPress(media)} style={style}>
      {tile}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  tile: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
  lock: { fontSize: 11 },
  badge: {
    position: 'absolute',
    right: 5,
    bottom: 5,
    minWidth: 24,
    height: 24,
    borderRadius: 12,
    paddingHorizontal: 5,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  small: { transform: [{ scale: 0.6 }] },
  percent: { color: '#fff', fontSize: 10, fontWeight: '700' },
  veil: { alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.45)' },
  retry: { color: '#fff', fontSize: 11, fontWeight: '700', textAlign: 'center' },
});
