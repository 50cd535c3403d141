import { useEffect, useState } from 'react';
import {
  Animated,
  Easing,
  Pressable,
  StyleSheet,
  Text,
  View,
  type GestureResponderEvent,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OnTop } from '#/components/overlay/OnTop';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { NATIVE } from '#/platform/motion';
import { frameSize } from '#/platform/window';
import { onBanner, onChatOpened, type BannerItem } from './banners';

type Way = 'up' | 'left' | 'right';

const SHOWN_MS = 4000;
const SHOWN_AFTER_DRAG_MS = 2000;
const DRAG_BEGINS = 8;

/** Announces what has just arrived, for a moment. */
export function InAppBanner() {
  // Counted, so that each banner drops in anew, also while another is up.
  const [shown, setShown] = useState<{ item: BannerItem; count: number } | null>(null);
  useEffect(() => {
    let count = 0;
    return onBanner((item) => setShown({ item, count: ++count }));
  }, []);
  return (
    shown && (
      <OnTop>
        <Card
          key={shown.count}
          item={shown.item}
          onGone={() => setShown((now) => (now === shown ? null : now))}
        />
      </OnTop>
    )
  );
}

function Card({ item, onGone }: { item: BannerItem; onGone: () => void }) {
  const [motion] = useState(() => createMotion(onGone));
  useEffect(() => {
    motion.enter();
    return motion.stop;
  }, [motion]);
  const { chatWith } = item;
  useEffect(
    () => onChatOpened((userId) => (userId === chatWith ? motion.dismiss('up') : undefined)),
    [motion, chatWith],
  );
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const [start, setStart] = useState({ x: 0, y: 0 });
  const moved = ({ nativeEvent }: GestureResponderEvent) => ({
    dx: nativeEvent.pageX - start.x,
    dy: nativeEvent.pageY - start.y,
  });
  const note = ({ nativeEvent }: GestureResponderEvent) => {
    setStart({ x: nativeEvent.pageX, y: nativeEvent.pageY });
    motion.touch();
    return false;
  };
  const claims = (event: GestureResponderEvent) => {
    const { dx, dy } = moved(event);
    return Math.abs(dx) > DRAG_BEGINS || dy < -DRAG_BEGINS;
  };
  function press() {
    if (!motion.takesPress()) return;
    motion.dismiss('up');
    item.onPress?.();
  }

  const { x, y } = motion;
  return (
    <Animated.View
      accessibilityLiveRegion="polite"
      onStartShouldSetResponderCapture={note}
      onMoveShouldSetResponderCapture={claims}
      onResponderGrant={motion.grab}
      onResponderMove={(event) => motion.drag(moved(event))}
      onResponderRelease={(event) => motion.release(moved(event))}
      onResponderTerminate={() => motion.release({ dx: 0, dy: 0 })}
      style={[styles.place, { top: insets.top + 6, transform: [{ translateX: x }, { translateY: y }] }]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${item.name} ${item.body}`}
        onPress={press}
        style={[styles.card, { backgroundColor: theme.sheet || theme.card, borderColor: theme.hairline }]}
      >
        <Avatar size={40} name={item.name} avatarKind={item.avatarKind} avatarRef={item.avatarRef} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
            {item.name}
          </Text>
          <Text numberOfLines={1} style={[styles.body, { color: theme.text2 }]}>
            {item.body}
          </Text>
        </View>
      </Pressable>
    </Animated.View>
  );
}

function createMotion(onGone: () => void) {
  const x = new Animated.Value(0);
  const y = new Animated.Value(-160);
  let timer: ReturnType<typeof setTimeout> | undefined;
  let leaving = false;
  let dragged = false;
  const spring = (value: Animated.Value) =>
    Animated.spring(value, { toValue: 0, bounciness: 6, speed: 16, useNativeDriver: NATIVE }).start();

  const motion = {
    x,
    y,
    /** Not while the card leaves, after a first tap; nor for the click by which a mouse ends its drag. */
    takesPress: () => !leaving && !dragged,
    touch() {
      dragged = false;
    },
    enter() {
      spring(y);
      timer = setTimeout(() => motion.dismiss('up'), SHOWN_MS);
    },
    dismiss(way: Way) {
      clearTimeout(timer);
      leaving = true;
      const { width } = frameSize();
      const toValue = { up: -200, left: -width, right: width }[way];
      const run = { toValue, duration: 200, easing: Easing.inOut(Easing.ease), useNativeDriver: NATIVE };
      Animated.timing(way === 'up' ? y : x, run).start(({ finished }) => finished && onGone());
    },
    grab() {
      clearTimeout(timer);
      leaving = false;
      dragged = true;
    },
    drag({ dx, dy }: { dx: number; dy: number }) {
      if (Math.abs(dx) >= Math.abs(dy)) x.setValue(dx);
      else y.setValue(Math.min(0, dy));
    },
    release({ dx, dy }: { dx: number; dy: number }) {
      if (dx < -50) motion.dismiss('left');
      else if (dx > 50) motion.dismiss('right');
      else if (dy < -30) motion.dismiss('up');
      else {
        spring(x);
        spring(y);
        timer = setTimeout(() => motion.dismiss('up'), SHOWN_AFTER_DRAG_MS);
      }
    },
    stop: () => clearTimeout(timer),
  };
  return motion;
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 10, right: 10, zIndex: 200, elevation: 30 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 20,
    borderWidth: StyleSheet.hairlineWidth,
    shadowColor: '#000000',
    shadowOpacity: 0.18,
    shadowRadius: 16,
    shadowOffset: { width: 0, height: 6 },
    elevation: 12,
  },
  texts: { flex: 1 },
  // Both lines begin beside the picture, also a name from right to left.
  name: { fontSize: 14.5, fontWeight: '700', textAlign: 'left' },
  body: { fontSize: 13, marginTop: 1, textAlign: 'left' },
});
