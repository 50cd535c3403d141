import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import { AccessibilityInfo, Animated, StyleSheet, useColorScheme, View } from 'react-native';
import { countLightStart, loadThemeMode, saveThemeMode, toThemeMode, type ThemeMode } from '#/lib/themeMode';
import { NATIVE } from '#/platform/motion';
import { colourSurroundings } from '#/platform/page';
import { useAnimatedValue } from './motion/useAnimatedValue';
import { setCoverScrimMax } from './page/depth';

export type { ThemeMode };

export interface ThemePalette {
  /** Screens and bars. */
  bg: string;
  text: string;
  /** Secondary text. */
  text2: string;
  /** Hints, inactive icons. */
  text3: string;
  /** Separators and borders. */
  hairline: string;
  /** Filled controls and chips. */
  fill: string;
  fillPress: string;
  /** The accent of buttons and highlights. */
  primary: string;
  /** Badges, destructive actions, errors. */
  notify: string;
  /** Hashtags and links in post text. */
  link: string;
  /** Cards and text fields. */
  card: string;
  sheet: string;
  /** Grouped rows inside a sheet. */
  group: string;
  /** Something good: a method is on, a name is free. */
  friend: string;
  isDark: boolean;
}

export interface ThemeModeControl {
  mode: ThemeMode;
  setMode: (mode: ThemeMode) => void;
}

export const lightPalette: ThemePalette = {
  bg: '#ffffff',
  text: '#0a0a0a',
  text2: '#737373',
  text3: '#a8a8a8',
  hairline: '#dbdbdb',
  fill: '#efefef',
  fillPress: '#dcdcdc',
  primary: '#ff7a4d',
  notify: '#ff2d4b',
  link: '#00376b',
  card: '#f6f6f8',
  sheet: '#f2f2f7',
  group: '#ffffff',
  friend: '#12a150',
  isDark: false,
};

export const darkPalette: ThemePalette = {
  bg: '#1a1a1c',
  text: '#ffffff',
  text2: '#b0b0b0',
  text3: '#7a7a7a',
  hairline: '#333335',
  fill: '#27272a',
  fillPress: '#343437',
  primary: '#ff7a4d',
  notify: '#ff2d4b',
  link: '#e0f1ff',
  card: '#212124',
  sheet: '#1e1e21',
  group: '#29292c',
  friend: '#12a150',
  isDark: true,
};

const PaletteContext = createContext(darkPalette);
const ModeContext = createContext<ThemeModeControl>({ mode: 'dark', setMode: () => undefined });

export function useTheme(): ThemePalette {
  return useContext(PaletteContext);
}

export function useThemeMode(): ThemeModeControl {
  return useContext(ModeContext);
}

/** Around the whole app. Draws nothing of it until the stored mode is known, so no screen changes colour at start. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const [mode, setMode] = useState<ThemeMode | null>(null);
  const phoneScheme = useColorScheme();
  const isLight = mode === 'light' || (mode === 'system' && phoneScheme === 'light');

  useEffect(() => {
    let shown = true;
    void loadThemeMode().then((stored) => shown && setMode(stored));
    return () => {
      shown = false;
    };
  }, []);
  useEffect(() => (isLight ? countLightStart() : undefined), [isLight]);

  const control = useMemo(
    () =>
      mode && {
        mode,
        setMode(chosen: ThemeMode) {
          const next = toThemeMode(chosen);
          setMode(next);
          saveThemeMode(next);
        },
      },
    [mode],
  );
  if (!control) return <View style={styles.blank} />;
  return (
    <ModeContext.Provider value={control}>
      <Colours palette={isLight ? lightPalette : darkPalette}>{children}</Colours>
    </ModeContext.Provider>
  );
}

/** The app changes its colours beneath a sheet, which comes up over the old ones and leaves the new ones behind. */
function Colours({ palette, children }: { palette: ThemePalette; children: ReactNode }) {
  const [shown, setShown] = useState(palette);
  const [covered, setCovered] = useState(false);
  if (shown !== palette && !covered) setCovered(true);
  const { isDark } = shown;
  setCoverScrimMax(isDark ? 0.4 : 0);
  useEffect(() => colourSurroundings(!isDark), [isDark]);

  const opacity = useAnimatedValue(0);
  useEffect(() => {
    if (!covered) return undefined;
    let current = true;
    const isNew = shown === palette;
    const way = isNew ? { toValue: 0, duration: 120 } : { toValue: 1, duration: 80 };
    const fade = Animated.timing(opacity, { ...way, useNativeDriver: NATIVE });
    const goOn = () => (isNew ? setCovered(false) : setShown(palette));
    void AccessibilityInfo.isReduceMotionEnabled().then((reduced) => {
      if (!current) return;
      if (reduced) goOn();
      else fade.start(({ finished }) => finished && goOn());
    });
    return () => {
      current = false;
      fade.stop();
    };
  }, [covered, shown, palette, opacity]);
  return (
    <>
      <FixedTheme palette={shown}>{children}</FixedTheme>
      {covered && <Animated.View style={[styles.sheet, { backgroundColor: palette.bg, opacity }]} />}
    </>
  );
}

/** Keeps its colours while `frozen`, so that a hidden part of the app doesn't redraw when the theme changes. */
export function FrozenTheme({ frozen, children }: { frozen: boolean; children: ReactNode }) {
  const current = useTheme();
  const [passedOn, setPassedOn] = useState(current);
  if (!frozen && passedOn !== current) setPassedOn(current);
  return <FixedTheme palette={frozen ? passedOn : current}>{children}</FixedTheme>;
}

/** Draws its children in one palette whatever the mode is. */
export function FixedTheme({ palette, children }: { palette: ThemePalette; children: ReactNode }) {
  return <PaletteContext.Provider value={palette}>{children}</PaletteContext.Provider>;
}

const styles = StyleSheet.create({
  blank: { flex: 1, backgroundColor: '#0a0b0f' },
  sheet: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
