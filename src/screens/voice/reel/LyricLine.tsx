import { type RefObject, useEffect, useRef } from 'react';
import {
  Animated,
  Easing,
  type GestureResponderEvent,
  Pressable,
  StyleSheet,
  Text,
  type TextStyle,
} from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { CaptionWord } from '#/contract/voice';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import { LYRIC_LINE_FADE, LYRIC_LINE_HEIGHT, textOf } from './lyricLines';
import { WipeWord } from './WipeWord';

interface Props {
  index: number;
  words: CaptionWord[];
  /** The place of the first word among all. */
  base: number;
  /** From the line being spoken, -3 to 3. */
  distance: number;
  /** The place of the word being spoken, -1 before the first; null on every other line. */
  activeWord: number | null;
  ink: string;
  inkDim: string;
  time: RefObject<number>;
  playing: boolean;
  speed: number;
  onHeight: (line: number, height: number) => void;
  onWordPress: (event: GestureResponderEvent, word: CaptionWord) => void;
  onHoldStart: () => void;
  onHoldEnd: () => void;
}

const MOVE_MS = 320;

export const LyricLine = memo(function LyricLine({
  index,
  words,
  base,
  distance,
  activeWord,
  ink,
  inkDim,
  time,
  playing,
  speed,
  onHeight,
  onWordPress,
  onHoldStart,
  onHoldEnd,
}: Props) {
  const look = useLineLook(Math.abs(distance));
  return (
    <Animated.View
      onLayout={({ nativeEvent }) => onHeight(index, nativeEvent.layout.height)}
      style={[styles.line, look]}
    >
      {words.map((word, place) => {
        const at = base + place;
        return (
          <Pressable
            key={at}
            // Words come and go all the time; the Tab key passes them by.
            tabIndex={-1}
            onPress={(event) => onWordPress(event, word)}
            onLongPress={onHoldStart}
            onPressOut={onHoldEnd}
            style={styles.word}
          >
            {at === activeWord ? (
              <WipeWord {...{ word, ink, inkDim, time, playing, speed }} style={lyricText} />
            ) : (
              <Text style={[lyricText, { color: activeWord === null || at < activeWord ? ink : inkDim }]}>
                {textOf(word)}
              </Text>
            )}
          </Pressable>
        );
      })}
    </Animated.View>
  );
});

/** Lines fade and shrink with their distance. */
function useLineLook(distance: number) {
  const fade = LYRIC_LINE_FADE[Math.min(3, distance)] ?? 1;
  const size = distance === 0 ? 1 : 0.9;
  const opacity = useAnimatedValue(fade);
  const scale = useAnimatedValue(size);
  const drawn = useRef(distance);
  useEffect(() => {
    if (drawn.current === distance) return;
    drawn.current = distance;
    const move = (value: Animated.Value, toValue: number) =>
      Animated.timing(value, {
        toValue,
        duration: MOVE_MS,
        easing: Easing.out(Easing.cubic),
        useNativeDriver: NATIVE,
      });
    Animated.parallel([move(opacity, fade), move(scale, size)]).start();
  }, [distance, fade, size, opacity, scale]);
  return { opacity, transform: [{ scale }] };
}

const lyricText: TextStyle = {
  fontSize: 29,
  lineHeight: LYRIC_LINE_HEIGHT,
  fontWeight: '800',
  letterSpacing: -0.5,
};

const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', paddingVertical: 7, transformOrigin: 'left center' },
  word: { marginRight: 8, maxWidth: '100%' },
});
