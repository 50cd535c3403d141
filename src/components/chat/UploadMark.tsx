import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

/** Over a photo or video on its way: how much of it has been sent. */
export function UploadMark({ percent = 0 }: { percent?: number }) {
  return (
    <View style={styles.place}>
      <View style={styles.disc}>
        <ActivityIndicator size="small" color="#fff" accessibilityLabel="Sending" style={styles.small} />
      </View>
      <Text style={styles.text}>{Math.min(100, Math.max(0, Math.round(percent)))}%</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', right: 8, bottom: 8, alignItems: 'center', gap: 2, pointerEvents: 'none' },
  disc: {
    width: 30,
    height: 30,
    borderRadius: 15,
    backgroundColor: 'rgba(0,0,0,0.55)',
    alignItems: 'center',
    justifyContent: 'center',
  },
  small: { transform: [{ scale: 0.8 }] },
  text: {
    color: '#fff',
    fontSize: 11,
    fontWeight: '700',
    textShadowColor: 'rgba(0,0,0,0.6)',
    textShadowRadius: 3,
  },
});
