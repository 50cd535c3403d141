import { ActivityIndicator, StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { FastImage } from '../media/FastImage';
import { ChatVideo } from './ChatVideo';
import type { ViewerItem } from './ChatMediaViewer';
import { GatedPress } from './MessageTouch';
import { UploadMark } from './UploadMark';
import { useRowMedia } from './useRowMedia';

interface Props {
  row: ChatRow;
  /** Its size, corners and ground. */
  style: StyleProp<ViewStyle>;
  /** On that ground; white without it. */
  color?: string;
  onOpen: (item: ViewerItem) => void;
  /** Sends a failed message again; absent in chats where failed ones don't stay. */
  onRetry?: () => void;
}

/** How much of a video's lower end belongs to its own controls. */
const CONTROLS = 64;

/** A photo or video among the messages. */
export function MediaBox({ row, style, color = '#fff', onOpen, onRetry }: Props) {
  const { uri, download, failed } = useRowMedia(row);
  const isVideo = row.kind === 'video';
  const kind = isVideo ? 'video' : 'image';
  const label = isVideo ? 'Video' : 'Photo';
  const open = () => {
    if (uri && row.state !== 'sending') onOpen({ uri, kind, download });
  };
  return (
    <View style={[styles.box, style]}>
      {uri && isVideo && <ChatVideo uri={uri} style={StyleSheet.absoluteFill} />}
      {uri && !isVideo && <FastImage source={{ uri }} style={StyleSheet.absoluteFill} />}
      {!uri && !failed && <ActivityIndicator color={color} accessibilityLabel="Loading" />}
      {failed && <Text style={[styles.locked, { color }]}>🔒 Can’t open this</Text>}
      <GatedPress
        label={label}
        pressedOpacity={1}
        onPress={open}
        style={[StyleSheet.absoluteFill, isVideo && styles.aboveControls]}
      />
      {row.state === 'sending' && <UploadMark percent={row.uploadPct} />}
      {row.state === 'failed' && onRetry && (
        <GatedPress onPress={onRetry} style={[StyleSheet.absoluteFill, styles.veil]}>
          <Text style={styles.retry}>Not sent — tap to retry</Text>
        </GatedPress>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
  aboveControls: { bottom: CONTROLS },
  locked: { fontSize: 13 },
  veil: { backgroundColor: 'rgba(0,0,0,0.35)', alignItems: 'center', justifyContent: 'center' },
  retry: {
    color: '#fff',
    fontSize: 12.5,
    fontWeight: '700',
    backgroundColor: 'rgba(0,0,0,0.55)',
    borderRadius: 16,
    paddingHorizontal: 12,
    paddingVertical: 7,
    overflow: 'hidden',
  },
});
