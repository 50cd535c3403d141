import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

export type Source = 'record' | 'photo' | 'gallery';

const ROWS: { source: Source; label: string; hint: string; icon: IconName; color: string }[] = [
  { source: 'record', label: 'Record a video', hint: 'Up to 20 minutes', icon: 'video', color: '#ff5c7a' },
  { source: 'photo', label: 'Take a photo', hint: 'Open the camera', icon: 'camera', color: '#ff8a3d' },
  {
    source: 'gallery',
    label: 'Choose from gallery',
    hint: 'Photos and videos',
    icon: 'image',
    color: '#7b5cff',
  },
];

/** What the composer shows before there is a photo or video. */
export function Sources({ onTake }: { onTake: (source: Source) => void }) {
  const theme = useTheme();
  return (
    <View style={styles.start}>
      <Text accessibilityRole="header" style={[styles.heading, { color: theme.text }]}>
        Create
      </Text>
      <Text style={[styles.lead, { color: theme.text2 }]}>
        Shoot a moment or pick one, then trim it, draw on it and add text.
      </Text>
      {ROWS.map(({ source, label, hint, icon, color }) => (
        <Touchable
          key={source}
          once
          onPress={() => onTake(source)}
          style={[styles.row, { backgroundColor: theme.card }]}
        >
          <View style={[styles.disc, { backgroundColor: color }]}>
            <Icon name={icon} size={22} color="#ffffff" />
          </View>
          <View style={styles.words}>
            <Text style={[styles.label, { color: theme.text }]}>{label}</Text>
            <Text style={[styles.hint, { color: theme.text2 }]}>{hint}</Text>
          </View>
          <Icon name="chevron-right" size={20} color={theme.text3} />
        </Touchable>
      ))}
    </View>
  );
}

interface ToolProps {
  icon: IconName;
  label: string;
  active?: boolean;
  onPress: () => void;
}

export function Tool({ icon, label, active = false, onPress }: ToolProps) {
  const theme = useTheme();
  return (
    <Touchable once onPress={onPress} aria-selected={active} style={styles.tool}>
      <View style={[styles.round, { backgroundColor: active ? theme.primary : theme.fill }]}>
        <Icon name={icon} size={22} color={active ? '#ffffff' : theme.text} />
      </View>
      <Text style={[styles.toolLabel, { color: theme.text2 }]}>{label}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  start: { paddingHorizontal: 20, paddingTop: 12, gap: 10 },
  heading: { fontSize: 26, fontWeight: '800' },
  lead: { fontSize: 15, lineHeight: 21, marginBottom: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, padding: 14, borderRadius: 18 },
  disc: { width: 46, height: 46, borderRadius: 23, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1, gap: 2 },
  label: { fontSize: 16, fontWeight: '700' },
  hint: { fontSize: 13.5 },
  tool: { alignItems: 'center', gap: 6, minWidth: 56 },
  round: { width: 48, height: 48, borderRadius: 24, alignItems: 'center', justifyContent: 'center' },
  toolLabel: { fontSize: 12, fontWeight: '600' },
});
