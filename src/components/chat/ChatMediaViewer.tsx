import { useEffect, useRef } from 'react';
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { NATIVE } from '#/platform/motion';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { useFrameSize } from '#/platform/window';
import { IconButton } from '../IconButton';
import { FastImage } from '../media/FastImage';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { AppModal } from '../overlay/AppModal';
import { useFingers, useWheelPinch, type FingerGesture } from '../twoFingers';
import { ChatVideo } from './ChatVideo';
import { saveMedia } from './saveMedia';
import { FITTED, ZOOMED, zoomed, type Zoom } from './zoom';

export interface ViewerItem {
  uri: string;
  kind: 'image' | 'video';
  /** What the download button saves; null while the message is being sent. */
  download: string | null;
}

/** One photo or video of a chat over everything else, to be zoomed and saved. */
export function ChatMediaViewer({ item, onClose }: { item: ViewerItem | null; onClose: () => void }) {
  return (
    <AppModal
      visible={item !== null}
      label={item?.kind === 'video' ? 'Video' : 'Photo'}
      transparent
      hides
      statusBarTranslucent
      onRequestClose={onClose}
    >
      {item && <Viewer key={item.uri} item={item} onClose={onClose} />}
    </AppModal>
  );
}

function Viewer({ item, onClose }: { item: ViewerItem; onClose: () => void }) {
  const { top } = useSafeAreaInsets();
  const there = useAnimatedValue(0);
  useEffect(() => {
    Animated.spring(there, {
      toValue: 1,
      stiffness: 300,
      damping: 24,
      mass: 0.9,
      useNativeDriver: NATIVE,
    }).start();
  }, [there]);
  const { handlers, style } = useZoom();
  const scale = there.interpolate({ inputRange: [0, 1], outputRange: [0.9, 1] });
  return (
    <Animated.View style={[styles.fill, { opacity: there, transform: [{ scale }] }]}>
      <View style={[styles.fill, styles.ground]}>
        <Animated.View {...handlers} style={[styles.fill, OWN_TOUCHES, style]}>
          {item.kind === 'video' ? (
            <ChatVideo uri={item.uri} plays style={styles.fill} />
          ) : (
            // Keys and screen readers have the button that closes it.
            <Pressable accessible={false} tabIndex={-1} onPress={onClose} style={styles.fill}>
              <FastImage
                source={{ uri: item.uri }}
                resizeMode="contain"
                accessibilityLabel="Photo"
                style={styles.fill}
              />
            </Pressable>
          )}
        </Animated.View>
      </View>
      <View style={[styles.bar, { top: top + 10 }]}>
        <IconButton icon="close" label="Close" givesWay {...BUTTON} onPress={onClose} />
        <IconButton
          icon="download"
          label="Save"
          {...BUTTON}
          onPress={() => void saveMedia(item.download, item.kind)}
        />
      </View>
    </Animated.View>
  );
}

const BUTTON = { size: 40, iconSize: 20, color: '#fff', ground: 'rgba(0,0,0,0.5)', reach: 12 };
const PAN_OVER = 3;

/** A pinch zooms, and one finger moves what is zoomed; a tap at rest goes through to the picture. */
function useZoom() {
  const frame = useFrameSize();
  const zoom = useRef<Zoom>(FITTED);
  const base = useRef<Zoom>(FITTED);
  const touched = useRef({ x: 0, y: 0 });
  const x = useAnimatedValue(0);
  const y = useAnimatedValue(0);
  const scale = useAnimatedValue(1);
  const gesture: FingerGesture = {
    onBase: () => void (base.current = zoom.current),
    onMove(now, from) {
      zoom.current = zoomed(base.current, from, now, frame);
      x.setValue(zoom.current.x);
      y.setValue(zoom.current.y);
      scale.setValue(zoom.current.scale);
    },
    onEnd() {
      if (zoom.current.scale >= ZOOMED) return;
      zoom.current = FITTED;
      for (const [value, toValue] of [
        [x, 0],
        [y, 0],
        [scale, 1],
      ] as const) {
        Animated.spring(value, { toValue, friction: 8, tension: 120, useNativeDriver: NATIVE }).start();
      }
    },
  };
  useWheelPinch(gesture);
  const fingers = useFingers(gesture);
  const handlers: typeof fingers = {
    ...fingers,
    onStartShouldSetResponder: () => false,
    onStartShouldSetResponderCapture({ nativeEvent: { touches, pageX, pageY } }) {
      touched.current = { x: pageX, y: pageY };
      return touches.length >= 2;
    },
    onMoveShouldSetResponder: () => false,
    onMoveShouldSetResponderCapture({ nativeEvent: { touches, pageX, pageY } }) {
      if (touches.length >= 2) return true;
      const moved = Math.max(Math.abs(pageX - touched.current.x), Math.abs(pageY - touched.current.y));
      return zoom.current.scale > ZOOMED && moved > PAN_OVER;
    },
  };
  return { handlers, style: { transform: [{ translateX: x }, { translateY: y }, { scale }] } };
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  ground: { backgroundColor: '#000' },
  bar: { position: 'absolute', left: 12, right: 12, flexDirection: 'row', justifyContent: 'space-between' },
});
