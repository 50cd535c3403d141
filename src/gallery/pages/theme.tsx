/*
 * Shows the theme's palettes, the brand colours, a picker for the theme mode, and colours and bars
 * derived from sample texts. Palettes and brand colours share one swatch grid that takes a map
 * from name to colour. The picker runs under its own ThemeProvider and reads both the colours and
 * the mode from there.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ThemeProvider, useTheme, useThemeMode, type ThemeMode } from '#/components/theme';
import { BRAND_LINE, BRAND_RING } from '#/lib/brand';
import { buildBars, hashStr, pastel } from '#/lib/seeded';
import { BothThemes } from '../BothThemes';
import type { GalleryPage } from '../types';

const MODES: ThemeMode[] = ['dark', 'light', 'system'];
const SEEDS = ['', 'abc', 'a post', 'a note'];

/**
 * Names Palettes, Mode and Seeded ahead of their code, which works because function declarations
 * are hoisted; as const arrows they would throw when the module loads.
 */
export const page: GalleryPage = {
  title: 'theme',
  items: [
    { name: 'Palettes', draw: Palettes },
    {
      name: 'Brand colours',
      // Each colour is both key and value, so a swatch is labelled with its own code, and a colour
      // found in both lists is drawn once.
      draw: () => (
        <Swatches
          colors={Object.fromEntries([...BRAND_LINE, ...BRAND_RING].map((color) => [color, color]))}
        />
      ),
    },
    { name: 'Mode, kept on this device', draw: Mode },
    { name: 'Seeded colours and bars', draw: Seeded },
  ],
};

function Palettes() {
  return (
    <BothThemes>
      <Palette />
    </BothThemes>
  );
}

function Palette() {
  // Taken out of the rest because Swatches draws every entry it gets as a colour, and isDark is a
  // flag.
  const { isDark, ...colors } = useTheme();
  return <Swatches colors={colors} ink={isDark ? '#ffffff' : '#000000'} />;
}

/**
 * The grey default serves the brand colours, which are drawn outside BothThemes on whatever ground
 * the page has.
 */
function Swatches({ colors, ink = '#888888' }: { colors: Record<string, string>; ink?: string }) {
  return (
    <View style={styles.row}>
      {Object.entries(colors).map(([name, color]) => (
        <View key={name} style={styles.swatch}>
          <View style={[styles.color, { backgroundColor: color }]} />
          <Text style={[styles.name, { color: ink }]}>{name}</Text>
        </View>
      ))}
    </View>
  );
}

function Mode() {
  // ModePicker is a component of its own because hooks read the nearest provider above the
  // component that calls them; called here, they would miss this ThemeProvider.
  return (
    <View style={styles.provider}>
      <ThemeProvider>
        <ModePicker />
      </ThemeProvider>
    </View>
  );
}

function ModePicker() {
  const theme = useTheme();
  const { mode, setMode } = useThemeMode();
  return (
    <View style={[styles.row, styles.picker, { backgroundColor: theme.bg }]}>
      {MODES.map((each) => (
        <Text
          key={each}
          accessibilityRole="button"
          onPress={() => setMode(each)}
          style={{ color: each === mode ? theme.primary : theme.text }}
        >
          {each}
        </Text>
      ))}
    </View>
  );
}

function Seeded() {
  // The bars come from the hash of the text, the colour from the text itself. A height of 0.5
  // draws a bar of 15, and 1 gives 30, which fits the row's 34.
  return SEEDS.map((text) => (
    <View key={text} style={styles.bars}>
      {buildBars(hashStr(text), 48).map((height, index) => (
        <View key={index} style={[styles.bar, { height: 30 * height, backgroundColor: pastel(text) }]} />
      ))}
    </View>
  ));
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  swatch: { width: 58, alignItems: 'center', gap: 4 },
  color: { width: 40, height: 40, borderRadius: 10, borderWidth: 1, borderColor: '#88888866' },
  name: { fontSize: 10 },
  provider: { height: 60 },
  picker: { padding: 16, gap: 24 },
  bars: { flexDirection: 'row', alignItems: 'center', gap: 3, height: 34 },
  bar: { width: 3, borderRadius: 2 },
});
