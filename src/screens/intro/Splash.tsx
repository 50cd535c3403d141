import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { restartOnReturn } from '#/platform/page';

/** Stands while the app's font loads. */
export function Splash() {
  useEffect(restartOnReturn, []);
  return <View style={styles.page} />;
}

/** Stands until the stored session has been read. */
export const BootSplash = Splash;

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: '#0a0b0f' } });
