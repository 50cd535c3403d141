import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { useTheme } from '#/components/theme';
import { BRAND_B } from '#/lib/brand';
import type { DirectChat } from '#/lib/chat/conversation/types';
import { useStore } from '#/lib/store';
import { gifPreviewText } from '#/shared/gifToken';
import { QUOTE_LABELS } from '#/shared/quoteLabels';
import { QuoteThumb } from './bubble/QuoteThumb';

/** Above the composer: the message that is being answered or changed. */
export function TargetStrip({ chat }: { chat: DirectChat }) {
  const theme = useTheme();
  const replyTo = useStore(chat, (state) => state.replyTo);
  const editing = useStore(chat, (state) => state.editing);
  if (!replyTo && !editing) return null;
  const whom = replyTo?.from === 'me' ? 'yourself' : replyTo?.name || 'them';
  return (
    <View style={[styles.strip, { backgroundColor: theme.fill }]}>
      {replyTo && QUOTE_LABELS.has(replyTo.kind) && <QuoteThumb chat={chat} quote={replyTo} size={40} />}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.title, { color: theme.text }]}>
          {editing ? 'Editing your message' : `Replying to ${whom}`}
        </Text>
        <Text numberOfLines={1} style={[styles.text, { color: theme.text2 }]}>
          {gifPreviewText(editing?.text ?? replyTo?.preview)}
        </Text>
      </View>
      <IconButton
        icon="close"
        label={editing ? 'Stop editing' : 'Don’t reply'}
        size={30}
        iconSize={17}
        reach={7}
        color={theme.text2}
        onPress={chat.dropTarget}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginHorizontal: 12,
    marginBottom: 2,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 12,
    borderLeftWidth: 3,
    borderLeftColor: BRAND_B,
  },
  texts: { flex: 1, minWidth: 0 },
  title: { fontSize: 11.5, fontWeight: '700' },
  text: { alignSelf: 'flex-start', fontSize: 12.5 },
});
