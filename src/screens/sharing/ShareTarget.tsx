import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { BRAND_LINE } from '#/lib/brand';

interface Props {
  title: string;
  icon: IconName;
  /** The disc's colour; without one it has an outline. */
  color?: string;
  brand?: boolean;
  /** Small, with its title beside it. */
  low?: boolean;
  onPress: () => void;
}

export const WHATSAPP_GREEN = '#25D366';

/** One of the places that something can be shared to. */
export function ShareTarget({ title, icon, color, brand = false, low = false, onPress }: Props) {
  const theme = useTheme();
  const disc = [styles.disc, low && styles.lowDisc];
  const picture = (
    <Icon name={icon} size={low ? 16 : 21} strokeWidth={2} color={brand || color ? '#ffffff' : theme.text} />
  );
  return (
    <Touchable label={title} reach={low ? 6 : 0} onPress={onPress} style={[styles.target, low && styles.low]}>
      {brand ? (
        <LinearGradient colors={BRAND_LINE} start={{ x: 0, y: 0 }} end={{ x: 1, y: 1 }} style={disc}>
          {picture}
        </LinearGradient>
      ) : (
        <View
          style={[
            disc,
            {
              backgroundColor: color ?? theme.fill,
              borderColor: theme.hairline,
              borderWidth: color ? 0 : 1.5,
            },
          ]}
        >
          {picture}
        </View>
      )}
      <Text style={[styles.title, { color: theme.text2 }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  target: { alignItems: 'center', gap: 6 },
  disc: {
    width: 48,
    height: 48,
    borderRadius: 24,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  low: { flexDirection: 'row' },
  lowDisc: { width: 32, height: 32, borderRadius: 16 },
  title: { fontSize: 12 },
});
