import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import {
  Animated,
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { CaptionWord } from '#/contract/voice';
import { memo } from '#/lib/memo';
import { clipped, fadeDown } from '#/platform/clip';
import { NATIVE } from '#/platform/motion';
import { LyricLine } from './LyricLine';
import { activeWordAt, blockOffset, breakLines, lineOf, linesAround, textOf, topOf } from './lyricLines';

export interface LyricsProps {
  words: readonly CaptionWord[];
  /** In place of words without their times. */
  fallbackText?: string | null;
  curTimeSec: number;
  /** Each time the page comes on show, the lyrics jump to their place. */
  live: boolean;
  /** Of spoken words. */
  ink: string;
  /** Of words still to come in the line. */
  inkDim: string;
  onWordPress: (event: GestureResponderEvent, word: CaptionWord) => void;
  onHoldStart: () => void;
  onHoldEnd: () => void;
  style?: StyleProp<ViewStyle>;
  playing?: boolean;
  speed?: number;
}

const PLAIN_LINES = 8;
const PLAIN_LINE_HEIGHT = 30;
/** More lines than this at once are a seek. */
const FAR = 2;

/** What is said, lighting up word by word, with the line being spoken always at the same height. */
export function LyricsStage(props: LyricsProps) {
  return props.words.length > 0 ? <TimedLines {...props} /> : <PlainText {...props} />;
}

/** As many whole lines as there is room for. */
function PlainText({ fallbackText, ink, style }: LyricsProps) {
  const [room, setRoom] = useState(PLAIN_LINES);
  return (
    <View
      onLayout={({ nativeEvent }) => setRoom(Math.floor(nativeEvent.layout.height / PLAIN_LINE_HEIGHT))}
      style={[styles.stage, style]}
    >
      {!!fallbackText && (
        <Text
          numberOfLines={Math.max(1, Math.min(PLAIN_LINES, room))}
          style={[styles.fallback, { color: ink }]}
        >
          {fallbackText}
        </Text>
      )}
    </View>
  );
}

function TimedLines({ words, curTimeSec, live, style, playing = false, speed = 1, ...rest }: LyricsProps) {
  const [stageHeight, setStageHeight] = useState(0);
  const [heights, setHeights] = useState<Readonly<Record<number, number>>>({});
  const lines = useMemo(() => breakLines(words), [words]);
  const activeWord = activeWordAt(words, curTimeSec);
  const active = lineOf(lines, activeWord);
  const { first, last } = linesAround(active, lines.length);
  const y = usePlacement({ target: blockOffset(stageHeight, active, heights), active, stageHeight, live });

  const time = useRef(curTimeSec);
  useLayoutEffect(() => {
    time.current = curTimeSec;
  }, [curTimeSec]);
  const onHeight = useCallback(
    (line: number, height: number) =>
      setHeights((held) => (held[line] === height ? held : { ...held, [line]: height })),
    [],
  );
  const callbacks = useSteadyCallbacks(rest);

  return (
    <View
      style={[styles.stage, fadeDown, style]}
      onLayout={({ nativeEvent }) => setStageHeight(Math.round(nativeEvent.layout.height))}
    >
      <WholeText words={words} />
      <Animated.View
        aria-hidden
        style={[styles.block, { transform: [{ translateY: y }] }]}
        {...{ onMouseDown: keepFocus }}
      >
        {first > 0 && <View style={{ height: topOf(first, heights) }} />}
        {lines.slice(first, last + 1).map((line, place) => {
          const index = first + place;
          return (
            <LyricLine
              key={line.start}
              index={index}
              words={line.words}
              base={line.start}
              distance={Math.max(-3, Math.min(3, index - active))}
              activeWord={index === active ? activeWord : null}
              ink={rest.ink}
              inkDim={rest.inkDim}
              time={time}
              playing={playing}
              speed={speed}
              onHeight={onHeight}
              {...callbacks}
            />
          );
        })}
      </Animated.View>
    </View>
  );
}

/** Screen readers read all that is said as one text, whichever lines are drawn. */
const WholeText = memo(function WholeText({ words }: Pick<LyricsProps, 'words'>) {
  return (
    <Text numberOfLines={1} style={styles.whole}>
      {words.map(textOf).join(' ')}
    </Text>
  );
});

/** In a browser a tapped word would take the focus, and screen readers don't know the word. */
const keepFocus = (event: { preventDefault(): void }) => event.preventDefault();

interface Placement {
  target: number;
  active: number;
  stageHeight: number;
  live: boolean;
}

/** Springs from line to line; a seek, and the first place after the page came on show, are jumps. */
function usePlacement({ target, active, stageHeight, live }: Placement): Animated.Value {
  const y = useAnimatedValue(0);
  const placed = useRef(false);
  const before = useRef(active);
  useEffect(() => {
    if (live) placed.current = false;
  }, [live]);
  useEffect(() => {
    if (stageHeight === 0) return;
    const jumps = !placed.current || Math.abs(active - before.current) > FAR;
    placed.current = true;
    before.current = active;
    if (jumps) {
      y.stopAnimation();
      y.setValue(target);
    } else {
      const spring = { damping: 22, stiffness: 130, mass: 1, useNativeDriver: NATIVE };
      Animated.spring(y, { ...spring, toValue: target }).start();
    }
  }, [y, target, active, stageHeight]);
  return y;
}

type Callbacks = Pick<LyricsProps, 'onWordPress' | 'onHoldStart' | 'onHoldEnd'>;

/** The lines get the same functions at each drawing, whatever the page hands in. */
function useSteadyCallbacks({ onWordPress, onHoldStart, onHoldEnd }: Callbacks): Callbacks {
  const latest = useRef<Callbacks>({ onWordPress, onHoldStart, onHoldEnd });
  useEffect(() => {
    latest.current = { onWordPress, onHoldStart, onHoldEnd };
  });
  const press = useCallback<Callbacks['onWordPress']>(
    (event, word) => latest.current.onWordPress(event, word),
    [],
  );
  const holdStart = useCallback(() => latest.current.onHoldStart(), []);
  const holdEnd = useCallback(() => latest.current.onHoldEnd(), []);
  return { onWordPress: press, onHoldStart: holdStart, onHoldEnd: holdEnd };
}

const styles = StyleSheet.create({
  stage: clipped,
  block: { position: 'absolute', left: 0, right: 0, top: 0 },
  whole: { ...StyleSheet.absoluteFill, color: 'transparent', pointerEvents: 'none', userSelect: 'none' },
  fallback: { opacity: 0.85, fontSize: 22, lineHeight: PLAIN_LINE_HEIGHT, fontWeight: '700' },
});
