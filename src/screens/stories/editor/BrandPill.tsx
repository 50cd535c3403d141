import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';
import { BRAND_B, BRAND_LINE } from '#/lib/brand';

interface Props {
  icon: IconName;
  label: string;
  disabled: boolean;
  /** The button lies on colours like its own. */
  edged?: boolean;
  onPress: () => void;
}

/** Ends the work in the editor. */
export function BrandPill({ icon, label, disabled, edged = false, onPress }: Props) {
  return (
    <Touchable
      disabled={disabled}
      pressedOpacity={1}
      onPress={onPress}
      style={({ pressed }) => [disabled && styles.off, pressed && styles.pressed]}
    >
      <LinearGradient colors={BRAND_LINE} start={{ x: 0, y: 0 }} end={{ x: 1, y: 1 }} style={styles.pill}>
        <View style={styles.disc}>
          <Icon name={icon} size={20} color={BRAND_B} strokeWidth={2.2} />
        </View>
        <Text style={styles.label}>{label}</Text>
        <Icon name="chevron-right" size={20} color="#fff" strokeWidth={2.2} />
        {edged && <View style={styles.edge} />}
      </LinearGradient>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  off: { opacity: 0.6 },
  pressed: { transform: [{ scale: 0.97 }] },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 52,
    paddingLeft: 8,
    paddingRight: 14,
    borderRadius: 26,
    boxShadow: '0 3px 14px rgba(0,0,0,0.28)',
  },
  edge: {
    ...StyleSheet.absoluteFill,
    borderRadius: 26,
    borderWidth: 1.5,
    borderColor: 'rgba(255,255,255,0.7)',
    pointerEvents: 'none',
  },
  disc: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ffffff',
  },
  label: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
});
