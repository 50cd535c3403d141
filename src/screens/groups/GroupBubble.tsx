import { LinearGradient } from 'expo-linear-gradient';
import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AlbumBubble } from '#/components/chat/AlbumBubble';
import type { ViewerItem } from '#/components/chat/ChatMediaViewer';
import { ChatLookContext, useChatColors } from '#/components/chat/colors';
import { GifBubble } from '#/components/chat/GifBubble';
import { MediaBox } from '#/components/chat/MediaBox';
import { MessageText } from '#/components/chat/MessageText';
import { RetryMark } from '#/components/chat/RetryMark';
import { useTheme } from '#/components/theme';
import { BRAND_LINE } from '#/lib/brand';
import type { AlbumRow, ChatAlbum } from '#/lib/chat/albums';
import type { ChatRow } from '#/lib/chat/conversation/types';
import type { RowPlayer } from '#/lib/voice/rowPlayer';
import { parseGif } from '#/shared/gifToken';
import { GroupVoice } from './GroupVoice';

interface Props {
  row: AlbumRow;
  player: RowPlayer;
  onView: (item: ViewerItem) => void;
  onAlbum: (album: ChatAlbum) => void;
  onRetry: (row: ChatRow) => void;
}

/** What a message says or shows. */
export function GroupBubble({ row, player, onView, onAlbum, onRetry }: Props) {
  const theme = useTheme();
  const { otherBubble, faint, rim } = useChatColors();
  const { ground } = useContext(ChatLookContext);
  const { kind, unsent, album, text } = row;
  const mine = row.from === 'me';
  const side = mine ? styles.mine : styles.others;
  if (album && !unsent) {
    return (
      <View style={side}>
        <AlbumBubble album={album} mine={mine} width={210} onOpen={onAlbum} onRetry={onRetry} />
      </View>
    );
  }
  if ((kind === 'image' || kind === 'video') && !unsent)
    return <MediaBox row={row} style={[styles.media, side]} onOpen={onView} onRetry={() => onRetry(row)} />;
  const gif = unsent ? null : parseGif(text);
  if (gif) return <GifBubble gif={gif} mine={mine} />;

  const own = mine && !unsent;
  const body = () => {
    if (unsent) return <Text style={[styles.unsent, { color: faint }]}>Message unsent</Text>;
    if (kind === 'voice') return <GroupVoice row={row} own={own} player={player} />;
    return <MessageText text={text} own={own} size={15} lineHeight={20} />;
  };
  // A voice has the app's own colours over every theme, and the ground that they can be seen on.
  const backgroundColor = kind === 'voice' && !unsent ? theme[ground] : otherBubble;
  if (!own) return <View style={[styles.bubble, side, { backgroundColor }, rim]}>{body()}</View>;
  const bubble = (
    <LinearGradient colors={BRAND_LINE} start={TOP_LEFT} end={BOTTOM_RIGHT} style={[styles.bubble, side]}>
      {body()}
    </LinearGradient>
  );
  if (row.state !== 'failed') return bubble;
  return (
    <View style={[side, styles.failed]}>
      <RetryMark onRetry={() => onRetry(row)} />
      {bubble}
    </View>
  );
}

const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };

const styles = StyleSheet.create({
  mine: { alignSelf: 'flex-end' },
  others: { alignSelf: 'flex-start' },
  bubble: { maxWidth: '100%', borderRadius: 20, paddingHorizontal: 13, paddingVertical: 8 },
  failed: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  media: { width: 210, height: 250, borderRadius: 14, backgroundColor: '#000' },
  unsent: { fontSize: 15, lineHeight: 20, fontStyle: 'italic' },
});
