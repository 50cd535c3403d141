import { StyleSheet, Text } from 'react-native';
import { useChatColors } from '#/components/chat/colors';
import { GatedPress } from '#/components/chat/MessageTouch';
import type { MessageQuote } from '#/contract/chat';
import { BRAND_B } from '#/lib/brand';
import { gifPreviewText } from '#/shared/gifToken';

interface Props {
  quote: MessageQuote;
  mine: boolean;
  /** Leads to the quoted message. */
  onPress: () => void;
}

/** The message that another one answers. */
export function GroupQuote({ quote: { from, name, preview, gone }, mine, onPress }: Props) {
  const { pill, pillText } = useChatColors();
  return (
    <GatedPress
      onPress={onPress}
      style={[styles.pill, mine ? styles.mine : styles.others, { backgroundColor: pill }]}
    >
      <Text numberOfLines={1} style={[styles.name, { color: pillText }]}>
        {from === 'me' ? 'You' : name || 'Someone'}
      </Text>
      <Text numberOfLines={2} style={[styles.text, { color: pillText }, gone && styles.gone]}>
        {gifPreviewText(preview)}
      </Text>
    </GatedPress>
  );
}

const styles = StyleSheet.create({
  pill: {
    maxWidth: '100%',
    marginBottom: 3,
    marginHorizontal: 2,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderRadius: 12,
    borderLeftWidth: 3,
    borderLeftColor: BRAND_B,
  },
  mine: { alignSelf: 'flex-end' },
  others: { alignSelf: 'flex-start' },
  name: { alignSelf: 'flex-start', fontSize: 11, fontWeight: '700' },
  text: { fontSize: 12 },
  gone: { fontStyle: 'italic' },
});
