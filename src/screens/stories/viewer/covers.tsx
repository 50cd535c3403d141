import { LinearGradient } from 'expo-linear-gradient';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';

/** Over a photo or video that hasn't come yet. */
export function Waiting() {
  return (
    <View style={[styles.whole, styles.untouched]}>
      <ActivityIndicator color="#fff" accessibilityLabel="Loading" />
    </View>
  );
}

export function Caption({ children }: { children: string }) {
  return <Text style={styles.caption}>{children}</Text>;
}

export function SensitiveCover({ onReveal }: { onReveal: () => void }) {
  return (
    <Touchable pressedOpacity={1} onPress={onReveal} style={[styles.whole, styles.cover]}>
      <Icon name="eye-off" size={34} color="#fff" />
      <Text style={styles.coverTitle}>Sensitive content</Text>
      <Text style={styles.coverText}>This story may contain sensitive content, based on your Settings.</Text>
      <Text style={styles.coverLink}>Tap to view</Text>
    </Touchable>
  );
}

/** Make what is written at the top and at the bottom readable. */
export function Shades() {
  const { top } = useSafeAreaInsets();
  return (
    <>
      <LinearGradient
        colors={['rgba(0,0,0,0.45)', 'rgba(0,0,0,0)']}
        style={[styles.shade, { top: 0, height: top + 110 }]}
      />
      <LinearGradient
        colors={['rgba(0,0,0,0)', 'rgba(0,0,0,0.5)']}
        style={[styles.shade, { bottom: 0, height: 180 }]}
      />
    </>
  );
}

const styles = StyleSheet.create({
  whole: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  untouched: { pointerEvents: 'none' },
  caption: {
    position: 'absolute',
    left: 24,
    right: 24,
    bottom: 120,
    textAlign: 'center',
    color: '#fff',
    fontSize: 16,
    lineHeight: 22,
    textShadowColor: 'rgba(0,0,0,0.9)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 3,
    pointerEvents: 'none',
  },
  cover: { gap: 8, paddingHorizontal: 44, backgroundColor: '#000' },
  coverTitle: { color: '#fff', fontSize: 17, fontWeight: '700', marginTop: 6 },
  coverText: { color: 'rgba(255,255,255,0.72)', fontSize: 14, lineHeight: 20, textAlign: 'center' },
  coverLink: {
    color: '#fff',
    fontSize: 15,
    fontWeight: '600',
    textDecorationLine: 'underline',
    marginTop: 10,
  },
  shade: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
});
