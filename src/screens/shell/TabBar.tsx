import { useEffect, useEffectEvent, useId, useRef, useState, type ReactNode, type RefObject } from 'react';
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { Avatar, type AvatarProps } from '#/components/person/Avatar';
import { Disperse } from '#/components/glass/Disperse';
import { Glass } from '#/components/glass/Glass';
import { HomeOutline, MomentsGlyph } from '#/components/icons/glyphs';
import { Icon } from '#/components/icons/Icon';
import { useTheme, type ThemePalette } from '#/components/theme';
import { TAB_H } from '#/lib/brand';
import { LOW_END } from '#/lib/device';
import { memo } from '#/lib/memo';
import { useMyFace } from '#/lib/myFace';
import type { Tab } from '#/lib/shellSlots';
import { createStore, useStore, type Store } from '#/lib/store';
import { holdUpdates } from '#/lib/unsavedWork';
import { passFocus } from '#/platform/focus';
import { createTabBubble, SLOTS, type TabBubble } from './tabBarDrag';

type Slot = Tab | 'messages';

export interface TabBarProps {
  /** What the bar's glass blurs. */
  blurTarget?: RefObject<View | null>;
  tab: Tab;
  onChange: (tab: Tab) => void;
  onOpenMessages: () => void;
  messagesOpen?: boolean;
  msgCount?: number;
  insetBottom?: number;
  /** The user's name. */
  me: string;
  avatarKind?: 'photo' | 'builtin' | null;
  avatarRef?: string | null;
}

const ORDER: { slot: Slot; label: string }[] = [
  { slot: 'home', label: 'Home' },
  { slot: 'feed', label: 'Voices' },
  { slot: 'messages', label: 'Messages' },
  { slot: 'feeds', label: 'Moments' },
  { slot: 'profile', label: 'Profile' },
];
const ABOVE = 2;
const GLASS_H = TAB_H - 6;
const BELOW = TAB_H - GLASS_H - ABOVE;
/** The radius of the glass's ends. */
const ROUND = GLASS_H / 2;
const ASIDE = 14;
/** Without a blur the icons would mix with what scrolls beneath them. */
const GROUND = { dark: 'rgba(26,26,28,0.96)', light: 'rgba(255,255,255,0.95)' };
const FEED_HOLD_MS = 600;
const SECOND_TRY_MS = 450;

export const TabBar = memo(function TabBar(props: TabBarProps) {
  const { blurTarget, tab, messagesOpen = false, insetBottom = 0 } = props;
  const { bg } = useTheme();
  const [width, setWidth] = useState(0);
  const [moving] = useState(() => createStore(false));
  const selected: Slot = messagesOpen ? 'messages' : tab;
  const selectedIndex = ORDER.findIndex(({ slot }) => slot === selected);

  const choose = useEffectEvent((index: number) => {
    const slot = ORDER[index]?.slot ?? 'home';
    if (slot === 'messages') props.onOpenMessages();
    else props.onChange(slot);
  });
  const [bubble] = useState(createTabBubble);
  useEffect(
    () => bubble.attach({ choose: (index) => choose(index), onMoving: moving.set }),
    [bubble, moving],
  );
  useEffect(() => {
    bubble.setWidth(width);
    bubble.moveTo(selectedIndex);
  }, [bubble, width, selectedIndex]);

  return (
    <View style={[styles.bar, { height: TAB_H + insetBottom, paddingBottom: insetBottom }]}>
      {/* Words that pass beneath the glass would come out again below it. The voices' page has colours down to its end. */}
      {selected !== 'feed' && (
        <>
          <View style={[styles.below, { backgroundColor: bg, height: BELOW + insetBottom }]} />
          <Corner color={bg} bottom={BELOW + insetBottom} />
          <Corner color={bg} bottom={BELOW + insetBottom} right />
        </>
      )}
      <BarGlass blurTarget={blurTarget} selected={selected} moving={moving}>
        <View
          accessibilityRole="tablist"
          style={styles.row}
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width / SLOTS)}
        >
          {width > 0 && <Bubble bubble={bubble} width={width} />}
          <Slots
            {...props}
            bubble={width > 0 ? bubble : null}
            width={width}
            selected={selected}
            choose={choose}
          />
          {width > 0 && <TouchLayer bubble={bubble} />}
        </View>
      </BarGlass>
    </View>
  );
});

/** Beside the glass's round end, where a picture that passes beneath would show as a triangle. */
function Corner({ color, bottom, right = false }: { color: string; bottom: number; right?: boolean }) {
  const id = useId();
  return (
    <Svg
      width={ASIDE + ROUND}
      height={ROUND}
      style={[styles.corner, { bottom }, right ? styles.right : styles.left]}
    >
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
          <Stop offset="0" stopColor={color} stopOpacity="0" />
          <Stop offset="0.5" stopColor={color} stopOpacity="1" />
        </LinearGradient>
      </Defs>
      <Path d={`M0 0H${ASIDE}A${ROUND} ${ROUND} 0 0 0 ${ASIDE + ROUND} ${ROUND}H0Z`} fill={`url(#${id})`} />
    </Svg>
  );
}

interface BarGlassProps {
  blurTarget?: RefObject<View | null>;
  selected: Slot;
  moving: Store<boolean>;
  children: ReactNode;
}

/** Blurs nothing while that would cost frames. The slots aren't drawn again for it. */
function BarGlass({ blurTarget, selected, moving, children }: BarGlassProps) {
  const { isDark } = useTheme();
  const holdsFeed = useHold(selected === 'feed');
  const isMoving = useStore(moving);
  return (
    <Glass
      radius={ROUND}
      blurTarget={blurTarget}
      blurIntensity={22}
      blurPaused={holdsFeed || isMoving || selected === 'messages'}
      style={[styles.glass, LOW_END && { backgroundColor: isDark ? GROUND.dark : GROUND.light }]}
    >
      {children}
    </Glass>
  );
}

/** Stays true a little longer than `on`. */
function useHold(on: boolean): boolean {
  const [held, setHeld] = useState(on);
  if (on && !held) setHeld(true);
  useEffect(() => {
    if (on) return undefined;
    const timer = setTimeout(() => setHeld(false), FEED_HOLD_MS);
    return () => clearTimeout(timer);
  }, [on]);
  return held;
}

const Bubble = memo(function Bubble({ bubble, width }: { bubble: TabBubble; width: number }) {
  const { x, stretch, lift } = bubble;
  const between = (value: Animated.Value, end: number) =>
    value.interpolate({ inputRange: [0, 1], outputRange: [1, end] });
  const transform = [
    { translateX: x },
    { scaleX: between(stretch, 1.1) },
    { scaleY: between(stretch, 0.94) },
    { scale: between(lift, 1.1) },
  ];
  return (
    <Animated.View renderToHardwareTextureAndroid style={[styles.bubble, { width, transform }]}>
      <Glass raised flat radius={(GLASS_H - 8) / 2} style={styles.bubbleGlass} />
    </Animated.View>
  );
});

interface SlotsProps extends TabBarProps {
  bubble: TabBubble | null;
  width: number;
  selected: Slot;
  choose: (index: number) => void;
}

/** The icons, and buttons under the touch layer: screen readers and keyboards press those. */
function Slots({ bubble, width, selected, choose, me, avatarKind, avatarRef, msgCount = 0 }: SlotsProps) {
  const [pressed, setPressed] = useState<{ index: number } | null>(null);
  // Once the pressed slot is chosen, the user may leave it again at once.
  if (pressed && ORDER[pressed.index]?.slot === selected) setPressed(null);
  const tryAgain = useEffectEvent((index: number) => {
    if (ORDER[index]?.slot !== selected) choose(index);
  });
  useEffect(() => {
    if (!pressed) return undefined;
    const timer = setTimeout(() => tryAgain(pressed.index), SECOND_TRY_MS);
    return () => clearTimeout(timer);
  }, [pressed]);

  const buttons = useRef(new Map<Slot, View | null>());
  const before = useRef(selected);
  const wanted = useRef<Slot>(null);
  // Where back leads to another tab, the focus goes along. After a press here it may be on its way to the next button.
  useEffect(() => {
    const isPressed = wanted.current === selected;
    if (!isPressed) passFocus(buttons.current.get(before.current), buttons.current.get(selected));
    wanted.current = null;
    before.current = selected;
  }, [selected]);

  function press(index: number) {
    const slot = ORDER[index]?.slot ?? 'home';
    if (slot !== selected) wanted.current = slot;
    bubble?.moveTo(index);
    // A shell that is built anew meanwhile would begin on the tab before.
    const letGo = holdUpdates();
    setTimeout(() => {
      choose(index);
      letGo();
    });
    setPressed({ index });
  }

  return ORDER.map(({ slot, label }, index) => (
    <Pressable
      key={slot}
      ref={(view) => void buttons.current.set(slot, view)}
      accessibilityRole="tab"
      accessibilityLabel={slot === 'messages' && msgCount > 0 ? `${label}, ${msgCount} unread` : label}
      aria-selected={slot === selected}
      onPress={() => press(index)}
      style={styles.slot}
    >
      <SlotIcon {...{ slot, index, bubble, width, me, avatarKind, avatarRef }} />
      {slot === 'messages' && msgCount > 0 && <Badge count={msgCount} />}
    </Pressable>
  ));
}

interface IconProps extends Pick<TabBarProps, 'me' | 'avatarKind' | 'avatarRef'> {
  slot: Slot;
  index: number;
  bubble: TabBubble | null;
  width: number;
}

/** Not drawn again when another slot is chosen: the bubble alone moves its icons. */
const SlotIcon = memo(function SlotIcon({ slot, index, bubble, width, me, ...look }: IconProps) {
  const theme = useTheme();
  const { ring } = useMyFace();
  const face = { ...look, name: me, ring };
  const outline = OUTLINES[slot](theme, face);
  if (!bubble) return outline;
  return (
    <Swap
      {...{ bubble, index, width, color: theme.text, outline }}
      filled={(color) => FILLED[slot](color, theme, face)}
    />
  );
});

interface SwapProps {
  bubble: TabBubble;
  index: number;
  width: number;
  color: string;
  outline: ReactNode;
  filled: (color: string) => ReactNode;
}

/** Turns from outline to filled while the bubble comes over it. */
function Swap({ bubble, index, width, color, outline, filled }: SwapProps) {
  const inputRange = [(index - 1) * width, index * width, (index + 1) * width];
  const weight = (outputRange: number[]) =>
    bubble.x.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });
  const on = weight([0, 1, 0]);
  return (
    <View style={styles.centred}>
      <Animated.View style={{ opacity: weight([1, 0, 1]) }}>{outline}</Animated.View>
      <Animated.View style={[StyleSheet.absoluteFill, styles.centred, { opacity: on }]}>
        <Disperse
          amount={Animated.multiply(on, bubble.stretch) as unknown as Animated.Value}
          color={color}
          spread={2.4}
          lens={0.1}
          render={filled}
        />
      </Animated.View>
    </View>
  );
}

type Face = Omit<AvatarProps, 'size'>;
const OUTLINES: Record<Slot, (theme: ThemePalette, face: Face) => ReactNode> = {
  home: ({ text }) => <HomeOutline size={30} color={text} />,
  feed: ({ text }) => <Icon name="feed" size={30} color={text} fill="none" strokeWidth={1.9} />,
  messages: ({ text }) => <Icon name="comment" size={31} color={text} fill="none" strokeWidth={1.9} />,
  feeds: ({ text, bg }) => <MomentsGlyph size={30} color={text} bg={bg} />,
  profile: (_, face) => (
    <View style={styles.dimmed}>
      <Avatar {...face} size={30} />
    </View>
  ),
};
const FILLED: Record<Slot, (color: string, theme: ThemePalette, face: Face) => ReactNode> = {
  home: (color) => <Icon name="home-fill" size={30} color={color} />,
  feed: (color) => <Icon name="feed-fill" size={30} color={color} fill={color} strokeWidth={1.9} />,
  messages: (color) => <Icon name="comment" size={31} color={color} fill={color} strokeWidth={1.9} />,
  feeds: (color, { bg }) => <MomentsGlyph size={30} color={color} bg={bg} filled />,
  profile: (color, { text }, face) =>
    color === text ? (
      <View>
        <Avatar {...face} size={30} />
        <View style={[StyleSheet.absoluteFill, styles.circle, { borderColor: color }]} />
      </View>
    ) : (
      <View style={[styles.circle, { borderColor: color }]} />
    ),
};

function Badge({ count }: { count: number }) {
  const { bg } = useTheme();
  return (
    <View style={[styles.badge, { borderColor: bg }]}>
      <Text allowFontScaling={false} style={styles.badgeText}>
        {count > 99 ? '99+' : count}
      </Text>
    </View>
  );
}

/** Takes every touch of the bar: a tap chooses a slot, a drag carries the bubble. */
function TouchLayer({ bubble }: { bubble: TabBubble }) {
  return (
    <View
      testID="tab bar"
      aria-hidden
      style={StyleSheet.absoluteFill}
      onStartShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={({ nativeEvent }) => bubble.touch(nativeEvent.locationX, nativeEvent)}
      onResponderMove={({ nativeEvent }) => bubble.drag(nativeEvent)}
      onResponderRelease={bubble.release}
      onResponderTerminate={bubble.cancel}
    />
  );
}

const styles = StyleSheet.create({
  bar: { paddingHorizontal: ASIDE, paddingTop: ABOVE },
  below: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'none' },
  corner: { position: 'absolute', pointerEvents: 'none' },
  left: { left: 0 },
  right: { right: 0, transform: [{ scaleX: -1 }] },
  glass: { height: GLASS_H },
  row: { flex: 1, flexDirection: 'row' },
  slot: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  bubble: { position: 'absolute', left: 0, top: 4, bottom: 4, paddingHorizontal: 5, pointerEvents: 'none' },
  bubbleGlass: { flex: 1 },
  dimmed: { opacity: 0.6 },
  circle: { width: 30, height: 30, borderRadius: 15, borderWidth: 2 },
  badge: {
    position: 'absolute',
    top: (GLASS_H - 31) / 2 - 10,
    right: '50%',
    marginRight: -31 / 2 - 15,
    minWidth: 23,
    height: 23,
    borderRadius: 12,
    borderWidth: 3,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ff3b30',
  },
  badgeText: { color: '#ffffff', fontSize: 12.5, lineHeight: 17, fontWeight: '800' },
});
