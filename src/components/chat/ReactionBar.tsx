import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Path } from 'react-native-svg';
import { useLayerBack } from '#/lib/backLayers';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { HEART } from '#/lib/chat/likes';
import { getAnchor } from '#/lib/touchAnchor';
import { hideKeyboard } from '#/platform/keyboard';
import { NATIVE } from '#/platform/motion';
import { vibrate } from '#/platform/vibrate';
import { useFrameSize } from '#/platform/window';
import { firstEmoji } from '#/shared/firstEmoji';
import type { ScreenRect } from '../measure';
import { WindowLayer } from '../overlay/AppModal';
import { OnTop } from '../overlay/OnTop';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';
import { QUICK_EMOJIS } from './emojis';
import { BAR_H, barTop, reactionArch } from './reactionArch';

/** A message that is held, and where it stands. */
export interface MessageShot {
  row: ChatRow;
  rect: ScreenRect | null;
}

interface Props {
  shot: MessageShot | null;
  /** Rows and groups of the menu that opens beside it. */
  menu: { rows: number; groups: number };
  onPick: (row: ChatRow, emoji: string) => void;
  onClose: () => void;
  /** The keyboard opens for another emoji: the menu beside it goes. */
  onTyping: () => void;
}

/** Quick reactions over a held message. The plus takes any emoji of the keyboard. */
export function ReactionBar({ shot, menu, onPick, onClose, onTyping }: Props) {
  const [typingFor, setTypingFor] = useState<ChatRow | null>(null);
  function pick(row: ChatRow, emoji: string) {
    vibrate(8);
    onPick(row, emoji);
  }
  if (typingFor) {
    const end = () => {
      hideKeyboard();
      setTypingFor(null);
    };
    return (
      <EmojiKeyboard
        onClose={() => {
          end();
          onClose();
        }}
        onPick={(emoji) => {
          end();
          pick(typingFor, emoji);
        }}
      />
    );
  }
  if (!shot) return null;
  return (
    <OnTop>
      <Bar
        key={shot.row._key}
        shot={shot}
        menu={menu}
        onPick={(emoji) => pick(shot.row, emoji)}
        onMore={() => {
          setTypingFor(shot.row);
          onTyping();
        }}
      />
    </OnTop>
  );
}

interface BarProps extends Pick<Props, 'menu'> {
  shot: MessageShot;
  onPick: (emoji: string) => void;
  onMore: () => void;
}

function Bar({ shot, menu, onPick, onMore }: BarProps) {
  const theme = useTheme();
  const frame = useFrameSize();
  const { top, bottom } = useSafeAreaInsets();
  const [place] = useState(() =>
    barTop({ height: frame.height, top, bottom }, getAnchor(), menu, shot.rect?.y),
  );
  const { width, disc, middles, outer, inner } = reactionArch(frame.width);
  const { bar, discs } = useEntry(middles.length);
  const { likes } = shot.row;
  const current = likes?.mine ? likes.mine_emoji || HEART : null;
  const edge = theme.isDark ? 'rgba(255,255,255,0.14)' : 'rgba(0,0,0,0.06)';
  const [emojiGround, plusGround] = theme.isDark
    ? ['rgba(255,255,255,0.07)', 'rgba(255,255,255,0.12)']
    : ['rgba(0,0,0,0.05)', 'rgba(0,0,0,0.08)'];
  const box = disc + 8;
  return (
    <View style={styles.layer}>
      <Animated.View
        style={[
          styles.bar,
          { top: place, left: Math.round((frame.width - width) / 2), width },
          {
            opacity: bar.interpolate({ inputRange: [0, 0.3], outputRange: [0, 1], extrapolate: 'clamp' }),
            transform: [
              { translateY: bar.interpolate({ inputRange: [0, 1], outputRange: [12, 0] }) },
              { scale: bar.interpolate({ inputRange: [0, 1], outputRange: [0.86, 1] }) },
            ],
          },
        ]}
      >
        <Svg width={width} height={BAR_H} style={StyleSheet.absoluteFill}>
          <Path d={outer} fill={theme.sheet} stroke={edge} strokeWidth={1} strokeLinejoin="round" />
          <Path d={inner} fill={theme.group} stroke={edge} strokeWidth={1} strokeLinejoin="round" />
        </Svg>
        {middles.map(({ x, y }, index) => {
          const emoji = QUICK_EMOJIS[index];
          const value = discs[index];
          return (
            <Animated.View
              key={index}
              style={[
                styles.spot,
                { left: x - box / 2, top: y - box / 2, width: box, height: box },
                {
                  opacity: value,
                  transform: [
                    { scale: value?.interpolate({ inputRange: [0, 1], outputRange: [0.3, 1] }) ?? 1 },
                  ],
                },
              ]}
            >
              <Touchable
                label={emoji ? `React with ${emoji}` : 'Another emoji'}
                aria-selected={emoji !== undefined && emoji === current}
                reach={4}
                pressedOpacity={1}
                onPress={() => (emoji ? onPick(emoji) : onMore())}
                style={({ pressed }) => [
                  styles.disc,
                  { width: disc, height: disc, borderRadius: disc / 2 },
                  { backgroundColor: emoji ? emojiGround : plusGround },
                  emoji !== undefined && emoji === current && { backgroundColor: theme.primary },
                  pressed && styles.pressed,
                ]}
              >
                {emoji ? (
                  <Text style={{ fontSize: 0.56 * disc }}>{emoji}</Text>
                ) : (
                  <Text
                    style={[
                      styles.plus,
                      { fontSize: 0.7 * disc, lineHeight: 0.86 * disc, color: theme.text2 },
                    ]}
                  >
                    +
                  </Text>
                )}
              </Touchable>
            </Animated.View>
          );
        })}
      </Animated.View>
    </View>
  );
}

/** The bar springs up, and its discs one after another. */
function useEntry(count: number) {
  const [values] = useState(() => ({
    bar: new Animated.Value(0),
    discs: Array.from({ length: count }, () => new Animated.Value(0)),
  }));
  useEffect(() => {
    const spring = (value: Animated.Value, damping: number) =>
      Animated.spring(value, { toValue: 1, stiffness: 420, damping, mass: 0.7, useNativeDriver: NATIVE });
    const run = Animated.parallel([
      spring(values.bar, 26),
      Animated.stagger(
        34,
        values.discs.map((disc) => spring(disc, 15)),
      ),
    ]);
    run.start();
    return () => run.stop();
  }, [values]);
  return values;
}

const FOCUS_AFTER_MS = 60;

function EmojiKeyboard({ onPick, onClose }: { onPick: (emoji: string) => void; onClose: () => void }) {
  const { isDark } = useTheme();
  const { top } = useSafeAreaInsets();
  const field = useRef<TextInput>(null);
  const place = useLayerBack(true, onClose);
  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), FOCUS_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <WindowLayer place={place}>
      <Touchable
        label="Close"
        pressedOpacity={1}
        around
        onPress={onClose}
        style={[
          StyleSheet.absoluteFill,
          { backgroundColor: isDark ? 'rgba(0,0,0,0.5)' : 'rgba(0,0,0,0.25)' },
        ]}
      />
      <Text style={[styles.hint, { top: top + 56 }]}>Tap an emoji on your keyboard</Text>
      <TextInput
        ref={field}
        accessibilityLabel="Emoji"
        autoCorrect={false}
        autoCapitalize="none"
        caretHidden
        onChangeText={(text) => {
          const emoji = firstEmoji(text);
          if (emoji) onPick(emoji);
        }}
        style={styles.field}
      />
    </WindowLayer>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, pointerEvents: 'box-none' },
  bar: { position: 'absolute', height: BAR_H, pointerEvents: 'box-none' },
  spot: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  disc: { alignItems: 'center', justifyContent: 'center' },
  pressed: { transform: [{ scale: 1.18 }] },
  plus: { fontWeight: '300', textAlign: 'center' },
  hint: {
    position: 'absolute',
    left: 0,
    right: 0,
    textAlign: 'center',
    color: '#fff',
    fontSize: 15,
    fontWeight: '600',
  },
  field: { position: 'absolute', top: 0, left: 0, width: 2, height: 2, opacity: 0 },
});
