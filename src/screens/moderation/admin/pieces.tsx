import { useState, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FastImage } from '#/components/media/FastImage';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { mediaUrl } from '#/media';

interface ChipProps {
  label: string;
  selected: boolean;
  count?: number;
  onPress: () => void;
}

export function Chip({ label, selected, count = 0, onPress }: ChipProps) {
  const theme = useTheme();
  return (
    <Touchable
      accessibilityRole="tab"
      label={count > 0 ? `${label}, ${count}` : label}
      aria-selected={selected}
      onPress={onPress}
      style={[styles.chip, { backgroundColor: selected ? theme.primary : theme.fill }]}
    >
      <Text numberOfLines={1} style={[styles.chipText, { color: selected ? '#ffffff' : theme.text }]}>
        {label}
      </Text>
      {count > 0 && (
        <View style={[styles.badge, { backgroundColor: selected ? 'rgba(255,255,255,0.3)' : theme.notify }]}>
          <Text style={styles.badgeText}>{count}</Text>
        </View>
      )}
    </Touchable>
  );
}

export function Chips({ children }: { children: ReactNode }) {
  return (
    <View accessibilityRole="tablist" style={styles.chips}>
      {children}
    </View>
  );
}

/** Screenshots; a tapped one shows whole beneath them. */
export function Shots({ ids }: { ids: readonly string[] | undefined }) {
  const theme = useTheme();
  const [selected, setSelected] = useState<string | null>(null);
  if (!ids?.length) return null;
  return (
    <>
      <View style={styles.shots}>
        {ids.map((id, index) => (
          <Touchable
            key={id}
            label={`Screenshot ${index + 1}`}
            aria-selected={id === selected}
            onPress={() => setSelected(id === selected ? null : id)}
            style={[styles.shot, { borderColor: id === selected ? theme.notify : 'transparent' }]}
          >
            <FastImage source={{ uri: mediaUrl(id) }} style={styles.picture} />
          </Touchable>
        ))}
      </View>
      {selected !== null && ids.includes(selected) && (
        <FastImage source={{ uri: mediaUrl(selected) }} resizeMode="contain" style={styles.whole} />
      )}
    </>
  );
}

export function AdminCard({
  title,
  alarm = false,
  children,
}: {
  title?: string;
  alarm?: boolean;
  children: ReactNode;
}) {
  const theme = useTheme();
  return (
    <View
      style={[
        styles.card,
        { backgroundColor: theme.card, borderColor: alarm ? theme.notify : 'transparent' },
      ]}
    >
      {title && (
        <Text accessibilityRole="header" style={[styles.cardTitle, { color: theme.text3 }]}>
          {title}
        </Text>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingVertical: 8 },
  chip: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    height: 36,
    borderRadius: 18,
    paddingHorizontal: 4,
  },
  chipText: { fontSize: 13.5, fontWeight: '600', flexShrink: 1 },
  badge: {
    minWidth: 18,
    height: 18,
    borderRadius: 9,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  badgeText: { color: '#ffffff', fontSize: 11, fontWeight: '700' },
  shots: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 10 },
  shot: { borderWidth: 2, borderRadius: 14 },
  picture: { width: 84, height: 84, borderRadius: 11 },
  whole: { width: '100%', height: 420, marginTop: 10 },
  card: { borderWidth: 1, borderRadius: 18, padding: 14, marginBottom: 12 },
  cardTitle: {
    fontSize: 11.5,
    fontWeight: '700',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    marginBottom: 8,
  },
});
