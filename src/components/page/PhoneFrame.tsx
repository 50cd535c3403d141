import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { clipped } from '#/platform/clip';
import { useFrameSize } from '#/platform/window';

/**
 * Everything the app draws stands in here; in a wide browser window that is a phone's width, centred. What lies around
 * it then, and its edge, are the page's own.
 */
export function PhoneFrame({ children }: { children: ReactNode }) {
  const { width } = useFrameSize();
  return (
    <View style={styles.window}>
      <View role="main" style={[styles.frame, { width }]}>
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, alignItems: 'center' },
  frame: { flex: 1, ...clipped },
});
