import { type RefObject, useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { CaptionWord } from '#/contract/voice';
import { NATIVE } from '#/platform/motion';
import { LYRIC_LINE_HEIGHT, textOf, wipeTimes } from './lyricLines';

interface Props {
  word: CaptionWord;
  ink: string;
  inkDim: string;
  style: TextStyle;
  time: RefObject<number>;
  playing: boolean;
  speed: number;
}

/** Copies of the word over each other; how far each runs ahead of the filled part makes the soft edge. */
const COPIES = [
  { lead: 1, opacity: 0.4 },
  { lead: 0.5, opacity: 0.75 },
  { lead: 0, opacity: 1 },
];

/** A copy must not break where the word itself doesn't. One that is longer than its line breaks like the word. */
const ROOM = 40;

/** The word being spoken: it fills with light from the left in the time that it takes. */
export function WipeWord({ word, ink, inkDim, style, time, playing, speed }: Props) {
  const [{ width, breaks }, setSize] = useState({ width: 0, breaks: false });
  const filled = useAnimatedValue(0);
  const { from, to } = wipeTimes(word);

  useEffect(() => {
    if (width === 0) return;
    const done = Math.min(1, Math.max(0, (time.current - from) / (to - from)));
    filled.setValue(done);
    if (!playing || done === 1) return;
    const fill = Animated.timing(filled, {
      toValue: 1,
      duration: Math.max(30, ((to - from) * (1 - done) * 1000) / Math.max(0.25, speed || 1)),
      easing: Easing.linear,
      useNativeDriver: NATIVE,
    });
    fill.start();
    return () => fill.stop();
  }, [filled, time, width, from, to, playing, speed]);

  const text = textOf(word);
  const farthest = Math.max(10, 0.22 * width);
  return (
    <View>
      <Text
        onLayout={({ nativeEvent: { layout } }) =>
          setSize({ width: Math.ceil(layout.width), breaks: layout.height > 1.5 * LYRIC_LINE_HEIGHT })
        }
        style={[style, { color: inkDim }]}
      >
        {text}
      </Text>
      {width > 0 &&
        COPIES.map(({ lead, opacity }) => {
          // A window as wide as the word comes in from the left, and the word in it stays in place.
          const hidden = width - farthest * lead;
          const slide = (outputRange: number[]) => filled.interpolate({ inputRange: [0, 1], outputRange });
          return (
            <Animated.View
              key={lead}
              aria-hidden
              style={[
                styles.window,
                { width: width + 1, opacity, transform: [{ translateX: slide([-hidden, 0]) }] },
              ]}
            >
              <Animated.Text
                style={[
                  style,
                  {
                    color: ink,
                    width: breaks ? width : width + ROOM,
                    transform: [{ translateX: slide([hidden, 0]) }],
                  },
                ]}
              >
                {text}
              </Animated.Text>
            </Animated.View>
          );
        })}
    </View>
  );
}

const styles = StyleSheet.create({
  window: { ...StyleSheet.absoluteFill, right: undefined, overflow: 'hidden', pointerEvents: 'none' },
});
