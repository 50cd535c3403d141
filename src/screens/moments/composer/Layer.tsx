import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { useTheme } from '#/components/theme';
import { useAfter } from '#/components/useAfter';
import { useBack } from '#/lib/backLayers';

interface Props {
  /** Shown until the content, which takes long to draw, is begun. */
  opening: string;
  onCancel: () => void;
  children: ReactNode;
}

/** An editor over the composer. */
export function Layer({ opening, onCancel, children }: Props) {
  const theme = useTheme();
  const layer = useOwnFocus(true);
  useBack(true, onCancel);
  return (
    <View ref={layer} tabIndex={-1} style={[styles.layer, { backgroundColor: theme.bg }]}>
      <Later placeholder={<Opening text={opening} />}>{children}</Later>
    </View>
  );
}

function Later({
  placeholder,
  ms = 70,
  children,
}: {
  placeholder: ReactNode;
  ms?: number;
  children: ReactNode;
}) {
  return useAfter(ms) ? children : placeholder;
}

function Opening({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <View style={styles.centre}>
      <ActivityIndicator color={theme.text2} />
      <Text style={{ color: theme.text2, fontSize: 15 }}>{text}</Text>
    </View>
  );
}

/** Over everything while a picked file is got ready. */
export function BusyCover({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <View style={[styles.layer, styles.centre, styles.dim]}>
      <View accessibilityLiveRegion="polite" style={[styles.card, { backgroundColor: theme.sheet }]}>
        <ActivityIndicator color={theme.primary} />
        <Text style={[styles.title, { color: theme.text }]}>{text}</Text>
        {text.startsWith('Processing') && (
          <Text style={[styles.more, { color: theme.text2 }]}>
            Getting it ready to edit. A long video can take a little while.
          </Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: StyleSheet.absoluteFill,
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
  dim: { backgroundColor: 'rgba(0,0,0,0.5)' },
  card: { width: 270, alignItems: 'center', gap: 10, padding: 22, borderRadius: 20 },
  title: { fontSize: 16, fontWeight: '700', textAlign: 'center' },
  more: { fontSize: 13.5, lineHeight: 19, textAlign: 'center' },
});
