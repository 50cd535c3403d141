import { StyleSheet, Text, View } from 'react-native';
import { useChatColors } from '#/components/chat/colors';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { isFontChange, serviceText } from './serviceText';

/** A call, or another name or look of the chat. */
export function ServiceRow({ row }: { row: ChatRow }) {
  const { notify } = useTheme();
  const { pill, pillText } = useChatColors();
  const missed = row.kind === 'call' && /missed/i.test(row.text);
  const color = missed ? notify : pillText;
  return (
    <View style={[styles.pill, { backgroundColor: pill }]}>
      {row.kind === 'theme' && isFontChange(row) && <Text style={[styles.text, { color }]}>Aa</Text>}
      {row.kind === 'theme' && !isFontChange(row) && <Icon name="image" size={13} color={color} />}
      {row.kind === 'call' && (
        <Icon name={/video/i.test(row.text) ? 'video' : 'phone'} size={14} color={color} strokeWidth={2} />
      )}
      <Text style={[styles.text, { color }]}>{serviceText(row)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'center',
    maxWidth: '82%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    marginVertical: 9,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 14,
  },
  // Otherwise a long word is wider than the pill in a browser.
  text: { flexShrink: 1, minWidth: 0, fontSize: 12, fontWeight: '700', textAlign: 'center' },
});
