import { Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { LOGO_FONT } from '#/lib/brand';
import ring from '../../../assets/kivo-ring-3d.png';

/** The app's ring. */
export function BrandMark({ size = 21 }: { size?: number }) {
  return (
    <Image
      source={ring}
      accessibilityIgnoresInvertColors
      style={{ width: size, height: size }}
      resizeMode="contain"
    />
  );
}

interface Props {
  onPress?: () => void;
  chevron?: boolean;
  size?: number;
}

/** The ring and the app's name. */
export function Wordmark({ onPress, chevron = false, size = 30 }: Props) {
  const { text } = useTheme();
  const mark = (
    <View style={styles.row}>
      <BrandMark size={Math.round(0.84 * size)} />
      <Text
        numberOfLines={1}
        allowFontScaling={false}
        style={{
          fontFamily: LOGO_FONT,
          fontSize: size,
          lineHeight: 1.35 * size,
          color: text,
          paddingRight: 3,
        }}
      >
        Kivo
      </Text>
      {chevron && (
        <View style={styles.chevron}>
          <Icon name="chevron-down" size={17} strokeWidth={2.4} color={text} />
        </View>
      )}
    </View>
  );
  if (!onPress) return mark;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Kivo"
      hitSlop={8}
      onPress={onPress}
      style={styles.button}
    >
      {mark}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { flexShrink: 0 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 5, flexShrink: 0 },
  chevron: { transform: [{ translateX: -1 }, { translateY: 3 }] },
});
