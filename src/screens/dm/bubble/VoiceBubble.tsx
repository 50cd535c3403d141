import { StyleSheet, Text } from 'react-native';
import { useTheme } from '#/components/theme';
import { useChatMedia } from '#/crypto/chatMedia';
import { BRAND_B } from '#/lib/brand';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { fmtMs } from '#/lib/voice/audio';
import type { RowPlayer } from '#/lib/voice/rowPlayer';
import { BubbleBox } from './BubbleBox';
import { VoicePlayer } from './VoicePlayer';

const ON_BRAND = { played: '#fff', rest: 'rgba(255,255,255,0.4)' };

export function VoiceBubble({ row, player }: { row: ChatRow; player: RowPlayer }) {
  const theme = useTheme();
  const mine = row.from === 'me';
  // The voice is opened as soon as it shows, so that a tap plays it at once.
  useChatMedia(row);
  const colors = mine ? { ground: '#fff', color: BRAND_B } : { ground: theme.text, color: theme.bg };
  return (
    <BubbleBox mine={mine} style={[styles.pill, !mine && { backgroundColor: theme.fill }]}>
      <VoicePlayer
        row={row}
        player={player}
        seed={row._key}
        seconds={row.duration_s || 0}
        bars={16}
        height={22}
        button={{ size: 28, icon: 12, ...colors }}
        colors={mine ? ON_BRAND : { played: theme.text, rest: theme.text3 }}
      />
      <Text style={[styles.time, { color: mine ? '#fff' : theme.text2 }]}>
        {fmtMs((row.duration_s || 0) * 1000)}
      </Text>
    </BubbleBox>
  );
}

const styles = StyleSheet.create({
  pill: { width: 180, flexDirection: 'row', alignItems: 'center', gap: 9 },
  time: { fontSize: 11, fontVariant: ['tabular-nums'] },
});
