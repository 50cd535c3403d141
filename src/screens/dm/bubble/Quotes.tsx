import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useChatColors } from '#/components/chat/colors';
import { Touchable } from '#/components/Touchable';
import type { MessageQuote, NoteReply } from '#/contract/chat';
import { BRAND_B } from '#/lib/brand';
import type { DirectChat } from '#/lib/chat/conversation/types';
import { gifPreviewText } from '#/shared/gifToken';
import { QUOTE_LABELS } from '#/shared/quoteLabels';
import { QuoteThumb } from './QuoteThumb';

interface QuotedProps {
  chat: DirectChat;
  quote: MessageQuote;
  mine: boolean;
  onPress?: () => void;
}

/** The message that another one answers. */
export function QuotedStrip({ chat, quote, mine, onPress }: QuotedProps) {
  const { pill } = useChatColors();
  const { from, name, kind, preview, gone } = quote;
  const label = QUOTE_LABELS.get(kind);
  return (
    <Touchable
      label="Quoted message"
      onPress={onPress}
      style={[styles.strip, mine ? styles.mine : styles.others, { backgroundColor: pill }]}
    >
      <Lines title={from === 'me' ? 'You' : name || 'Them'} italic={gone}>
        {label ?? gifPreviewText(preview)}
      </Lines>
      {label && <QuoteThumb chat={chat} quote={quote} />}
    </Touchable>
  );
}

/** The note that a message answers. */
export function NoteReplyStrip({ note: { k, t }, mine }: { note: NoteReply; mine: boolean }) {
  const { pill } = useChatColors();
  return (
    <View style={[styles.strip, mine ? styles.mine : styles.others, { backgroundColor: pill }]}>
      <Lines title={mine ? 'You replied to their note' : 'Replied to your note'}>
        {k === 'voice' ? '🎤 Voice note' : t || 'Note'}
      </Lines>
    </View>
  );
}

function Lines({ title, italic, children }: { title: string; italic?: boolean; children: ReactNode }) {
  const { pillText: color } = useChatColors();
  return (
    <View style={styles.lines}>
      <Text numberOfLines={1} style={[styles.title, { color }]}>
        {title}
      </Text>
      <Text numberOfLines={2} style={[styles.text, { color }, italic && styles.italic]}>
        {children}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: {
    maxWidth: '72%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginBottom: 3,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderRadius: 12,
    borderLeftWidth: 3,
    borderLeftColor: BRAND_B,
  },
  mine: { alignSelf: 'flex-end' },
  others: { alignSelf: 'flex-start' },
  lines: { flexShrink: 1 },
  title: { alignSelf: 'flex-start', fontSize: 11, fontWeight: '700' },
  text: { fontSize: 12 },
  italic: { fontStyle: 'italic' },
});
