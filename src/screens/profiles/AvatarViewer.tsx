import { useEffect, useRef } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { PopupModal } from '#/components/overlay/AppModal';
import { Backdrop } from '#/components/overlay/Backdrop';
import { Avatar, type AvatarProps } from '#/components/person/Avatar';
import { useFingers, useWheelPinch, type FingerGesture } from '#/components/twoFingers';
import { NATIVE } from '#/platform/motion';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { useFrameSize } from '#/platform/window';

interface Props extends Pick<AvatarProps, 'name' | 'uri' | 'avatarKind' | 'avatarRef' | 'ring'> {
  open: boolean;
  onClose: () => void;
}

const MOST_ZOOM = 4;
/** Up to here a finger neither drags the picture nor holds off a tap. */
const AT_REST = 1.02;
const NATURAL = { scale: 1, x: 0, y: 0 };
const SNAPS_BACK = 1.05;
const TAP = 6;
const LARGEST = 320;

/** Somebody's picture, large: pinched up to four times its size, closed by a tap. */
export function AvatarViewer({ open, ...shown }: Props) {
  return open && <Viewer {...shown} />;
}

function Viewer({ onClose, ...person }: Omit<Props, 'open'>) {
  const motion = {
    scale: useAnimatedValue(0.5),
    x: useAnimatedValue(0),
    y: useAnimatedValue(0),
    backdrop: useAnimatedValue(0),
  };
  const { scale, backdrop } = motion;
  useEffect(() => {
    Animated.parallel([spring(scale, 1, 80), timing(backdrop, 1, 150)]).start();
  }, [scale, backdrop]);
  function close() {
    Animated.parallel([timing(scale, 0.5, 140), timing(backdrop, 0, 140)]).start(onClose);
  }
  return (
    <PopupModal onRequestClose={close}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, { opacity: backdrop }]} />
      <Backdrop onPress={close} />
      <View style={styles.middle}>
        <Picture {...person} {...motion} onTap={close} />
      </View>
    </PopupModal>
  );
}

interface PictureProps extends Omit<Props, 'open' | 'onClose'> {
  scale: Animated.Value;
  x: Animated.Value;
  y: Animated.Value;
  onTap: () => void;
}

function Picture({ scale, x, y, onTap, ...person }: PictureProps) {
  const { width } = useFrameSize();
  const place = useRef(NATURAL);
  const start = useRef(NATURAL);
  const gesture = useRef({ pinches: false, moved: false });
  const zooming: FingerGesture = {
    onBase({ count }) {
      start.current = place.current;
      if (count > 1) gesture.current.pinches = true;
    },
    onMove(now, from) {
      const held = gesture.current;
      const [dx, dy] = [now.middle.x - from.middle.x, now.middle.y - from.middle.y];
      if (Math.max(Math.abs(dx), Math.abs(dy)) >= TAP) held.moved = true;
      if (now.count > 1) {
        const pinched = (start.current.scale * now.distance) / from.distance;
        place.current = { ...place.current, scale: Math.min(MOST_ZOOM, Math.max(1, pinched)) };
        scale.setValue(place.current.scale);
      } else if (!held.pinches && place.current.scale > AT_REST) {
        place.current = { ...place.current, x: start.current.x + dx, y: start.current.y + dy };
        x.setValue(place.current.x);
        y.setValue(place.current.y);
      }
    },
    onEnd() {
      const { pinches, moved } = gesture.current;
      gesture.current = { pinches: false, moved: false };
      if (!pinches && !moved && place.current.scale <= AT_REST) return onTap();
      if (place.current.scale > SNAPS_BACK) return;
      place.current = NATURAL;
      Animated.parallel([spring(scale, 1), spring(x, 0), spring(y, 0)]).start();
    },
  };
  useWheelPinch(zooming);
  const hands = useFingers(zooming);

  // A ring's art stands out around the picture.
  const size = Math.min(LARGEST, width * (person.ring ? 0.6 : 0.74));
  const ground = { borderRadius: size / 2, backgroundColor: person.ring ? undefined : '#000000' };
  return (
    <Animated.View
      {...hands}
      accessibilityRole="image"
      accessibilityLabel={`${person.name || 'Profile'}, large picture`}
      style={[ground, OWN_TOUCHES, { transform: [{ translateX: x }, { translateY: y }, { scale }] }]}
    >
      <Avatar {...person} size={size} />
    </Animated.View>
  );
}

function spring(value: Animated.Value, toValue: number, tension = 40) {
  return Animated.spring(value, { toValue, friction: 7, tension, useNativeDriver: NATIVE });
}

function timing(value: Animated.Value, toValue: number, duration: number) {
  return Animated.timing(value, { toValue, duration, useNativeDriver: NATIVE });
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: 'rgba(0,0,0,0.93)' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', pointerEvents: 'box-none' },
});
