import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AlbumBubble } from '#/components/chat/AlbumBubble';
import { GifBubble } from '#/components/chat/GifBubble';
import { MediaBox } from '#/components/chat/MediaBox';
import { MessageText } from '#/components/chat/MessageText';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import type { AlbumRow } from '#/lib/chat/albums';
import { parseGif } from '#/shared/gifToken';
import type { RowActs } from '../acts';
import { BubbleBox, corners } from './BubbleBox';
import { FailedMark } from './FailedMark';
import { ServiceRow } from './ServiceRow';
import { SharedMoment, SharedPost } from './Shared';
import { useBubbleWidth } from './useBubbleWidth';
import { VoiceBubble } from './VoiceBubble';

interface Props {
  row: AlbumRow;
  acts: RowActs;
}

/** What a message says or shows. */
export function Bubble({ row, acts }: Props) {
  const theme = useTheme();
  const maxWidth = useBubbleWidth();
  const { kind, album, text } = row;
  const mine = row.from === 'me';
  const side = mine ? corners.mine : corners.others;
  const retry = () => acts.chat.retry(row);
  if (album) {
    return (
      <View style={mine ? styles.mine : styles.others}>
        <AlbumBubble
          album={album}
          mine={mine}
          width={224}
          onOpen={acts.openAlbum}
          onRetry={acts.chat.retry}
        />
      </View>
    );
  }
  const marked = (bubble: ReactNode) =>
    mine ? (
      <FailedMark failed={row.state === 'failed'} onRetry={retry}>
        {bubble}
      </FailedMark>
    ) : (
      bubble
    );
  switch (kind) {
    case 'image':
    case 'video': {
      const [ground, color] = kind === 'video' ? ['#000', '#fff'] : [theme.fill, theme.text2];
      return (
        <MediaBox
          row={row}
          style={[styles.media, side, { backgroundColor: ground }]}
          color={color}
          onOpen={acts.view}
          onRetry={retry}
        />
      );
    }
    case 'voice':
      return marked(<VoiceBubble row={row} player={acts.player} />);
    case 'story':
      return (
        <View style={[side, styles.story, { backgroundColor: theme.fill }]}>
          <Icon name="image" size={16} color={theme.text2} />
          <Text style={[styles.storyText, { color: theme.text }]}>Sent a story</Text>
        </View>
      );
    case 'post':
      return <SharedPost row={row} acts={acts} />;
    case 'moment':
      return <SharedMoment row={row} acts={acts} />;
    case 'nickname':
    case 'theme':
    case 'call':
      return <ServiceRow row={row} />;
  }
  const gif = row.unsent ? null : parseGif(text);
  if (gif) return <GifBubble gif={gif} mine={mine} />;
  return marked(
    <BubbleBox mine={mine} style={!mine && { maxWidth }}>
      <MessageText text={text} own={mine} size={14} lineHeight={19} />
    </BubbleBox>,
  );
}

const styles = StyleSheet.create({
  mine: { alignSelf: 'flex-end' },
  others: { alignSelf: 'flex-start' },
  media: { width: 224, height: 280 },
  story: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 9, paddingHorizontal: 13 },
  storyText: { fontSize: 13.5 },
});
