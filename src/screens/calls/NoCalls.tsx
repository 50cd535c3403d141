import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';

/** In a build without real-time media. */
export function NoCalls({ onClose }: { onClose: () => void }) {
  return (
    <View style={styles.page}>
      <Icon name="phone" size={44} color="#ffffff" />
      <Text style={styles.title}>Calls need a new build</Text>
      <Text style={styles.line}>
        Voice & video calling uses a native module that isn’t in this build. Rebuild the app to turn calls on.
      </Text>
      <Touchable onPress={onClose} style={styles.close}>
        <Text style={styles.closeText}>Close</Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 36 },
  title: { marginTop: 22, color: '#ffffff', fontSize: 21, fontWeight: '700', textAlign: 'center' },
  line: {
    marginTop: 10,
    color: 'rgba(255,255,255,0.7)',
    fontSize: 15,
    lineHeight: 21,
    textAlign: 'center',
  },
  close: {
    marginTop: 30,
    minHeight: 48,
    paddingHorizontal: 34,
    borderRadius: 24,
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  closeText: { color: '#ffffff', fontSize: 16, fontWeight: '600' },
});
