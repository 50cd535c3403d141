import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';

export function Pill({ label, icon, on = false }: { label: string; icon?: IconName; on?: boolean }) {
  const theme = useTheme();
  const color = on ? '#ffffff' : theme.text2;
  return (
    <View style={[styles.pill, { backgroundColor: on ? theme.primary : theme.fill }]}>
      {icon && <Icon name={icon} size={12} strokeWidth={2.4} color={color} />}
      <Text style={[styles.label, { color }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    borderRadius: 16,
    paddingHorizontal: 12,
    paddingVertical: 7,
  },
  label: { fontSize: 12.5, fontWeight: '700' },
});
