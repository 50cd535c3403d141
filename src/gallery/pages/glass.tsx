/*
 * Shows the glass parts: bare surfaces, glass that blurs a picture, the disperse effect, buttons
 * and a sliding bubble. Every item goes through Both, which draws its component under BothThemes.
 * Most are still samples; the blur can be paused by a tap, and the slide moves its bubble to the
 * place tapped. In the slide, the component keeps the current slot while the hook moves the
 * bubble, so a press has to tell both.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Disperse } from '#/components/glass/Disperse';
import { GlassButton, GlassIconButton } from '#/components/glass/buttons';
import { useLiquidSlide } from '#/components/glass/liquidSlide';
import { BlurTarget, Glass } from '#/components/glass/Glass';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import { BothThemes } from '../BothThemes';
import type { GalleryPage } from '../types';

/**
 * Can stand above the components it names because function declarations are hoisted; `styles` is a
 * const, but isn't read before something renders.
 */
export const page: GalleryPage = {
  title: 'glass',
  items: [
    { name: 'Surfaces: plain, raised, small', draw: () => <Both of={Surfaces} /> },
    { name: 'Over a picture: tap to pause the blur', draw: () => <Both of={OverPicture} /> },
    { name: 'Disperse at 0, 0.5 and 1', draw: () => <Both of={Dispersed} /> },
    { name: 'Buttons', draw: () => <Both of={Buttons} /> },
    { name: 'Slide: tap a place', draw: () => <Both of={Slide} /> },
  ],
};

/**
 * The prop is renamed with a capital, as JSX would take a lowercase name for a built-in tag.
 * Rendering it as a component, not calling it, lets each copy keep its own hooks.
 */
function Both({ of: Widget }: { of: () => React.ReactNode }) {
  return (
    <BothThemes>
      <Widget />
    </BothThemes>
  );
}

/**
 * The two small surfaces leave out the radius, which shows what the default does at 44 by 44 and
 * at 60 by 20.
 */
function Surfaces() {
  return (
    <View style={styles.column}>
      <Glass radius={26} style={styles.wide} />
      <Glass radius={26} raised style={styles.wide} />
      <View style={styles.row}>
        <Glass style={{ width: 44, height: 44 }} />
        <Glass style={{ width: 60, height: 20 }} raised />
      </View>
    </View>
  );
}

function OverPicture() {
  // Links the glass to what it blurs. The glass is a sibling of the target, not its child, so it
  // isn't part of the picture behind itself, and it comes later so that it is painted on top.
  const target = useRef<View>(null);
  const [paused, setPaused] = useState(false);
  return (
    <View>
      <BlurTarget ref={target}>
        <LinearGradient colors={['#ffb13d', '#ff5c7a', '#4f6bff']} start={[0, 0]} end={[1, 1]}>
          <Text style={styles.picture}>Words behind the glass, words behind the glass, words behind it</Text>
        </LinearGradient>
      </BlurTarget>
      <Glass radius={26} blurTarget={target} blurPaused={paused} style={styles.over}>
        <Text onPress={() => setPaused(!paused)} style={styles.caption}>
          {paused ? 'paused' : 'blurred'}
        </Text>
      </Glass>
    </View>
  );
}

function Dispersed() {
  // New Animated values on each render do no harm here, as each holds a fixed amount and nothing
  // animates it. One that moved would have to be kept between renders.
  const { text } = useTheme();
  return (
    <View style={styles.row}>
      {[0, 0.5, 1].map((amount) => (
        <Disperse
          key={amount}
          amount={new Animated.Value(amount)}
          color={text}
          render={(color) => <Icon name="search" size={40} color={color} />}
        />
      ))}
    </View>
  );
}

/**
 * The icon takes its colour from the button through `render`, not from the theme.
 */
function Buttons() {
  return (
    <View style={styles.column}>
      <GlassButton label="Continue" onPress={() => undefined} />
      <GlassButton label="Delete" destructive onPress={() => undefined} />
      <GlassButton label="Not now" disabled onPress={() => undefined} />
      <GlassIconButton
        label="Close"
        onPress={() => undefined}
        render={(color) => <Icon name="close" size={18} color={color} />}
      />
    </View>
  );
}

function Slide() {
  const { text } = useTheme();
  const [slot, setSlot] = useState(0);
  const { go, bubbleStyle } = useLiquidSlide();
  // The bubble comes before the numbers, so they are painted over it, and it is placed absolutely,
  // so it takes up no slot in the row.
  return (
    <View style={styles.slots}>
      <Animated.View style={[styles.bubble, bubbleStyle]}>
        <Glass raised radius={20} style={styles.slot} />
      </Animated.View>
      {[0, 1, 2, 3].map((index) => (
        <Text
          key={index}
          accessibilityRole="button"
          style={[styles.slot, styles.caption, { color: text }]}
          onPress={() => {
            // The 70 must equal the width of `styles.slot`, or the bubble stops beside the number.
            // `slot` still holds the place being left: from 0 to the fourth number this is go(210,
            // 3).
            go(index * 70, Math.abs(index - slot));
            setSlot(index);
          }}
        >
          {index + 1}
        </Text>
      ))}
    </View>
  );
}

/**
 * The caption's line height equals the slot's height of 40, which centres the numbers vertically.
 */
const styles = StyleSheet.create({
  column: { gap: 12 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 24 },
  wide: { height: 52 },
  picture: { fontSize: 22, fontWeight: '700', color: '#ffffff', padding: 12 },
  over: { position: 'absolute', left: 12, right: 12, top: 20, height: 52, justifyContent: 'center' },
  caption: { textAlign: 'center', lineHeight: 40, color: '#ffffff' },
  slots: { flexDirection: 'row' },
  slot: { width: 70, height: 40 },
  bubble: { position: 'absolute' },
});
