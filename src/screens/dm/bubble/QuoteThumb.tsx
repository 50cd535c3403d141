import { StyleSheet, View } from 'react-native';
import { MomentPicture } from '#/components/canvas/MomentPicture';
import { useRowMedia } from '#/components/chat/useRowMedia';
import { Icon } from '#/components/icons/Icon';
import { FastImage } from '#/components/media/FastImage';
import { useTheme } from '#/components/theme';
import type { MessageQuote } from '#/contract/chat';
import type { ChatRow, DirectChat } from '#/lib/chat/conversation/types';
import { useStore } from '#/lib/store';

interface Props {
  chat: DirectChat;
  quote: Pick<MessageQuote, 'id' | 'kind'>;
  size?: number;
}

/** A small picture of a quoted message, or a sign of its kind while it isn't loaded. */
export function QuoteThumb({ chat, quote: { id, kind }, size = 38 }: Props) {
  const { text2 } = useTheme();
  const row = useStore(chat, ({ rows }) => rows.find((each) => each.id === id));
  const shown = row?.kind ?? kind;
  const { moment } = row ?? {};
  const isVideo = shown === 'video' || moment?.media_kind === 'video';
  const isSound = shown === 'voice' || shown === 'post';
  const sign = <Icon name={isSound ? 'waveform' : 'image'} size={0.46 * size} color={text2} />;
  return (
    <View style={[styles.box, { width: size, height: size }]}>
      {sign}
      {moment && <MomentPicture moment={moment} width={size} height={size} />}
      {row && (shown === 'image' || shown === 'video') && <Opened row={row} />}
      {isVideo && row && (
        <View style={styles.badge}>
          <Icon name="play" size={9} color="#fff" fill="#fff" strokeWidth={0} />
        </View>
      )}
    </View>
  );
}

function Opened({ row }: { row: ChatRow }) {
  const { uri } = useRowMedia(row);
  return uri && <FastImage source={{ uri }} style={StyleSheet.absoluteFill} />;
}

const styles = StyleSheet.create({
  box: {
    borderRadius: 8,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(128,128,128,0.25)',
  },
  badge: {
    position: 'absolute',
    width: 18,
    height: 18,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
});
