import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { SUPPORT_EMAIL, WEB_HOST } from '#/config';
import { openLink } from '#/platform/links';

interface BlockProps {
  children?: ReactNode;
}

const REVISED = '30 September 2026';
const POLICY = `${WEB_HOST}/terms`;

export function Title({ title, children }: BlockProps & { title: string }) {
  const theme = useTheme();
  return (
    <>
      <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
        {title}
      </Text>
      <P>{children}</P>
      <Text style={[styles.revised, { color: theme.text3 }]}>{`Last updated ${REVISED}`}</Text>
    </>
  );
}

export function H({ children }: BlockProps) {
  const theme = useTheme();
  return (
    <Text accessibilityRole="header" style={[styles.heading, { color: theme.text }]}>
      {children}
    </Text>
  );
}

export function P({ children }: BlockProps) {
  const theme = useTheme();
  return <Text style={[styles.text, { color: theme.text2 }]}>{children}</Text>;
}

export function LI({ children }: BlockProps) {
  const theme = useTheme();
  return (
    <View style={styles.item}>
      <Text style={[styles.text, { color: theme.primary }]}>•</Text>
      <Text style={[styles.text, styles.itemText, { color: theme.text2 }]}>{children}</Text>
    </View>
  );
}

export function Callout({ title, children }: BlockProps & { title?: string }) {
  const theme = useTheme();
  return (
    <View style={[styles.callout, { backgroundColor: theme.card }]}>
      {title && <Text style={[styles.calloutTitle, { color: theme.text }]}>{title}</Text>}
      {children}
    </View>
  );
}

/** A name of the app's own, inside a sentence. */
export function B({ children }: BlockProps) {
  const theme = useTheme();
  return <Text style={[styles.bold, { color: theme.text }]}>{children}</Text>;
}

export function Mail({ children }: BlockProps) {
  return <Link address={`mailto:${SUPPORT_EMAIL}`}>{children ?? SUPPORT_EMAIL}</Link>;
}

export function PolicyLink() {
  return <Link address={POLICY}>{POLICY}</Link>;
}

function Link({ address, children }: BlockProps & { address: string }) {
  const theme = useTheme();
  return (
    <Text
      accessibilityRole="link"
      onPress={() => void openLink(address).catch(() => undefined)}
      style={[styles.bold, { color: theme.primary }]}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  title: { fontSize: 27, fontWeight: '800', letterSpacing: -0.4, marginBottom: 10 },
  revised: { fontSize: 12, marginTop: 10 },
  heading: { fontSize: 18, fontWeight: '700', marginBottom: 6 },
  text: { fontSize: 14.5, lineHeight: 22 },
  item: { flexDirection: 'row', gap: 9, marginTop: 7 },
  itemText: { flex: 1 },
  callout: { borderRadius: 18, padding: 16 },
  calloutTitle: { fontSize: 16, fontWeight: '800', marginBottom: 6 },
  bold: { fontWeight: '700' },
});
