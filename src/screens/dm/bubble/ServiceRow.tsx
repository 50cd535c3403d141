import { useContext } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ChatLookContext, useChatColors } from '#/components/chat/colors';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { evenLines } from '#/platform/clip';
import { isFontChange, serviceText } from './serviceText';

/** A call, or another name or look of the chat. */
export function ServiceRow({ row }: { row: ChatRow }) {
  const { notify } = useTheme();
  const { pill, pillText } = useChatColors();
  const { ink } = useContext(ChatLookContext);
  const missed = row.kind === 'call' && /missed/i.test(row.text);
  const color = missed ? notify : pillText;
  // Red words need a calm ground.
  const ground = missed && ink ? DENSE[pillText === '#ffffff' ? 'dark' : 'light'] : pill;
  return (
    <View style={[styles.pill, { backgroundColor: ground }]}>
      <Text textBreakStrategy="balanced" style={[styles.text, evenLines, { color }]}>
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
        {serviceText(row)}
      </Text>
    </View>
  );
}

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
