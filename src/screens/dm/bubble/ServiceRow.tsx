import { useContext, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ChatLookContext, useChatColors } from '#/components/chat/colors';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { isFontChange, serviceText } from './serviceText';

/** A call, or another name or look of the chat. */
export function ServiceRow({ row }: { row: ChatRow }) {
  const { notify } = useTheme();
  const { pill, pillText } = useChatColors();
  const { ink } = useContext(ChatLookContext);
  const missed = row.kind === 'call' && /missed/i.test(row.text);
  const color = missed ? notify : pillText;
  const text = serviceText(row);
  const [wraps, setWraps] = useState(false);
  // Red words need a calm ground.
  const ground = missed && ink ? DENSE[pillText === '#ffffff' ? 'dark' : 'light'] : pill;
  return (
    <View style={[styles.pill, { backgroundColor: ground }]}>
      <Text
        onLayout={({ nativeEvent }) => nativeEvent.layout.height > ONE_LINE && setWraps(true)}
        style={[styles.text, { color }]}
      >
        {row.kind === 'theme' && isFontChange(row) && 'Aa\u2002'}
        {row.kind === 'theme' && !isFontChange(row) && (
          <View style={styles.icon}>
            <Icon name="image" size={13} color={color} />
          </View>
        )}
        {row.kind === 'call' && (
          <View style={styles.icon}>
            <Icon
              name={/video/i.test(row.text) ? 'video' : 'phone'}
              size={14}
              color={color}
              strokeWidth={2}
            />
          </View>
        )}
        {wraps ? inHalves(text) : text}
      </Text>
    </View>
  );
}

/** Two lines of about the same length, and a pill as narrow as they are. */
function inHalves(text: string): string {
  const blanks = [...text.matchAll(/ /g)].map(({ index }) => index);
  const [middle] = blanks.sort((a, b) => Math.abs(a - text.length / 2) - Math.abs(b - text.length / 2));
  return middle ? `${text.slice(0, middle)}\n${text.slice(middle + 1)}` : text;
}

const ONE_LINE = 22;
const DENSE = { dark: 'rgba(24,22,30,0.86)', light: 'rgba(255,255,255,0.96)' };

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'center',
    maxWidth: '82%',
    marginVertical: 9,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 14,
  },
  text: { fontSize: 12, fontWeight: '700', textAlign: 'center' },
  // It stands in the first line, before its words.
  icon: { width: 20, height: 14, justifyContent: 'center', transform: [{ translateY: 2 }] },
});
