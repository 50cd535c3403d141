import { StyleSheet, View } from 'react-native';

/** Stands while the app's font loads. */
export function Splash() {
  return <View style={styles.page} />;
}

/** Stands until the stored session has been read. */
export const BootSplash = Splash;

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: '#0a0b0f' } });
