import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';

const HEIGHT = 72;
const PLACES = [0, 0.12, 0.3, 0.52, 0.76, 1] as const;

/** The messages fade into what lies behind the upper end of their list. */
export function MaskedFade({ color }: { color: string }) {
  const [, hex] = /^#?([0-9a-f]{6})$/i.exec(color) ?? [];
  const at = (alpha: string) => (hex ? `#${hex}${alpha}` : color);
  const colors = [at('ff'), at('fa'), at('e0'), at('9e'), at('47'), at('00')] as const;
  return <LinearGradient colors={colors} locations={PLACES} style={styles.fade} />;
}

const styles = StyleSheet.create({ fade: { height: HEIGHT, pointerEvents: 'none' } });
