/*
 * Mounts the same children under two fixed palettes, one after the other, so each copy has state
 * of its own.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { darkPalette, FixedTheme, lightPalette } from '#/components/theme';

/** Draws its content twice, on the background of each theme. */
export function BothThemes({ children }: { children: ReactNode }) {
  // The background colour is the key, so it has to differ between the palettes.
  return [lightPalette, darkPalette].map((palette) => (
    <FixedTheme key={palette.bg} palette={palette}>
      <View style={[styles.ground, { backgroundColor: palette.bg }]}>{children}</View>
    </FixedTheme>
  ));
}

const styles = StyleSheet.create({ ground: { padding: 12, borderRadius: 12 } });
