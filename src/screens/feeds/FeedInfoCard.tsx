import { useLayoutEffect } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import type { ThemePalette } from '#/components/theme';
import { keepFocus } from '#/platform/focus';
import { type FeedKind, feedInfo } from './feedInfo';

interface Props {
  kind: FeedKind;
  onOk: () => void;
  t: ThemePalette;
}

/** What a feed of one's own is, over the editor that makes it. */
export function FeedInfoCard({ kind, onOk, t }: Props) {
  const { line, points } = feedInfo(kind);
  useLayoutEffect(() => keepFocus(), []);
  return (
    <View style={[styles.scrim, { backgroundColor: t.isDark ? 'rgba(0,0,0,0.6)' : 'rgba(0,0,0,0.35)' }]}>
      <View style={[styles.card, { backgroundColor: t.card }]}>
        <ScrollView contentContainerStyle={styles.content}>
          <Text accessibilityRole="header" style={[styles.title, { color: t.text }]}>
            Make your own feed
          </Text>
          <Text style={[styles.text, { color: t.text2 }]}>{line}</Text>
          {points.map(({ title, text }) => (
            <View key={title} style={styles.point}>
              <Text style={[styles.pointTitle, { color: t.text }]}>{title}</Text>
              <Text style={[styles.text, { color: t.text2 }]}>{text}</Text>
            </View>
          ))}
        </ScrollView>
        <Pressable
          accessibilityRole="button"
          onPress={onOk}
          style={({ pressed }) => [styles.ok, { backgroundColor: t.primary, opacity: pressed ? 0.8 : 1 }]}
        >
          <Text style={styles.okText}>OK</Text>
        </Pressable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  scrim: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', padding: 24 },
  card: { width: '100%', maxWidth: 340, maxHeight: '100%', borderRadius: 22, padding: 20 },
  content: { gap: 6 },
  title: { fontSize: 19, fontWeight: '800' },
  text: { fontSize: 13.5, lineHeight: 19 },
  point: { marginTop: 10, gap: 2 },
  pointTitle: { fontSize: 14.5, fontWeight: '700' },
  ok: { height: 46, borderRadius: 23, marginTop: 20, alignItems: 'center', justifyContent: 'center' },
  okText: { color: '#ffffff', fontSize: 15.5, fontWeight: '700' },
});
