import { LinearGradient } from 'expo-linear-gradient';
import { createContext, useContext, useRef, type ReactNode } from 'react';
import {
  ScrollView,
  StyleSheet,
  Text,
  View,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { useMouseScroll } from '#/components/motion/useMouseScroll';
import { Touchable, type TouchableProps } from '#/components/Touchable';
import { BRAND_LINE } from '#/lib/brand';
import { fadeAcross } from '#/platform/clip';

export const STORY_COLORS = [
  '#ffffff',
  '#000000',
  '#ff2d4b',
  '#ff7a4d',
  '#ffd23d',
  '#37d67a',
  '#2ea3ff',
  '#7b5cff',
  '#ff5c9d',
  '#00c2b8',
];

export interface Tone {
  ink: string;
  /** Behind icons. */
  ground: string;
  chip: string;
  chosen: string;
  chosenInk: string;
  /** The style of words over the picture. Without it a tool and its name stand on one ground. */
  label?: TextStyle;
}

/** Over pictures. */
export const ON_DARK: Tone = {
  ink: '#ffffff',
  ground: 'rgba(0,0,0,0.42)',
  chip: 'rgba(255,255,255,0.16)',
  chosen: '#ffffff',
  chosenInk: '#000000',
  label: {
    textShadowColor: 'rgba(0,0,0,0.95)',
    textShadowRadius: 3,
    textShadowOffset: { width: 0, height: 0 },
  },
};

/** For chips that lie on the picture itself. */
export const ON_PICTURE: Tone = { ...ON_DARK, chip: ON_DARK.ground };

/** Beside a card on a light page, and a little over it: dark words need more than a glow over a dark photo. */
export const onLight = (ink: string): Tone => ({
  ink,
  ground: '#f0f0f0',
  chip: 'rgba(0,0,0,0.07)',
  chosen: '#111111',
  chosenInk: '#ffffff',
});

export const ToneContext = createContext(ON_DARK);
export const useTone = () => useContext(ToneContext);

interface ChipProps extends Omit<TouchableProps, 'children' | 'style'> {
  text?: string;
  chosen?: boolean;
  textStyle?: StyleProp<TextStyle>;
  children?: (ink: string) => ReactNode;
}

/** With `chosen` it is one of a `Choice`, else a button. */
export function Chip({ text, chosen, textStyle, children, ...props }: ChipProps) {
  const tone = useTone();
  const ink = chosen ? tone.chosenInk : tone.ink;
  return (
    <Touchable
      reach={{ top: 5, bottom: 5 }}
      accessibilityRole={chosen === undefined ? 'button' : 'radio'}
      aria-checked={chosen}
      style={[styles.chip, { backgroundColor: chosen ? tone.chosen : tone.chip }]}
      {...props}
    >
      {children?.(ink) ?? <Text style={[styles.chipText, { color: ink }, textStyle]}>{text}</Text>}
    </Touchable>
  );
}

interface SwatchProps {
  label: string;
  colors: readonly [string, string];
  size?: number;
  /** The ring's colours: while this one is chosen, and while it isn't. */
  rings?: readonly [chosen: string, other: string];
  chosen: boolean;
  onPress: () => void;
}

export function Swatch({ label, colors, size = 28, rings = RINGS, chosen, onPress }: SwatchProps) {
  const round = { width: size, height: size, borderRadius: size / 2 };
  return (
    <Touchable accessibilityRole="radio" aria-checked={chosen} label={label} reach={6} onPress={onPress}>
      <LinearGradient
        colors={colors}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={[round, styles.ring, { borderColor: rings[chosen ? 0 : 1] }]}
      />
    </Touchable>
  );
}

const RINGS = ['#ff7a4d', 'rgba(255,255,255,0.6)'] as const;

const COLOR_NAMES = ['White', 'Black', 'Red', 'Orange', 'Yellow', 'Green', 'Blue', 'Violet', 'Pink', 'Teal'];

export function Colors({ chosen, onPick }: { chosen: string; onPick: (color: string) => void }) {
  return (
    <Strip>
      <Choice label="Color" gap={7}>
        {STORY_COLORS.map((color, index) => (
          <Swatch
            key={color}
            label={COLOR_NAMES[index]!}
            colors={[color, color]}
            chosen={color === chosen}
            onPress={() => onPick(color)}
          />
        ))}
      </Choice>
    </Strip>
  );
}

/** Those side by side of which one is chosen. */
export function Choice({ label, gap = 10, children }: { label: string; gap?: number; children: ReactNode }) {
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel={label} style={[styles.choice, { gap }]}>
      {children}
    </View>
  );
}

/** A row that is pushed sideways when it has no room, and else stands in the middle. */
export function Strip({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  const strip = useRef<ScrollView>(null);
  useMouseScroll(strip);
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="always"
      fadingEdgeLength={20}
      style={[styles.strip, fadeAcross, style]}
      contentContainerStyle={styles.stripContent}
    >
      {children}
    </ScrollView>
  );
}

/** Filled with the app's colours, from corner to corner. */
export function BrandDisc({ size, children }: { size: number; children: ReactNode }) {
  return (
    <LinearGradient
      colors={BRAND_LINE}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={[styles.centred, { width: size, height: size, borderRadius: size / 2 }]}
    >
      {children}
    </LinearGradient>
  );
}

export function DonePill({ onPress, style }: { onPress: () => void; style?: StyleProp<ViewStyle> }) {
  const tone = useTone();
  return (
    <View style={style}>
      <Touchable onPress={onPress} reach={4} style={[styles.done, { backgroundColor: tone.chosen }]}>
        <Text style={[styles.doneText, { color: tone.chosenInk }]}>Done</Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  chip: {
    height: 34,
    paddingHorizontal: 14,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
  },
  chipText: { fontSize: 14, fontWeight: '600' },
  ring: { borderWidth: 2 },
  choice: { flexDirection: 'row', alignItems: 'center', pointerEvents: 'box-none' },
  strip: { flexGrow: 0, maxWidth: '100%' },
  stripContent: {
    flexGrow: 1,
    justifyContent: 'center',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 20,
    paddingVertical: 6,
  },
  centred: { alignItems: 'center', justifyContent: 'center' },
  done: {
    height: 38,
    paddingHorizontal: 18,
    borderRadius: 19,
    justifyContent: 'center',
  },
  doneText: { fontSize: 15, fontWeight: '700' },
});
