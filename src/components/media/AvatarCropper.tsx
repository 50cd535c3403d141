/*
 * Lets the user frame a picked photo under a round window and answers the request with the crop.
 * The host passes the asset of the request in the store to `Cropper`, which needs the photo's size
 * before it can lay it out. Fingers, wheel, keys and the Rotate button all end in `show` of
 * `useFraming`, which clamps the framing, keeps it in a ref and moves the animated values without
 * a new render. Done reads that ref and turns it into a crop.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Circle, Path } from 'react-native-svg';
import { cropRequest, hostCropper, type PickedAsset } from '#/lib/pictures/avatarCropper';
import {
  clampFraming,
  cropOf,
  layoutFactor,
  pinchFraming,
  UPRIGHT,
  type Framing,
  type Photo,
  type Pinch,
  type Point,
} from '#/lib/pictures/cropMath';
import { useStore } from '#/lib/store';
import { NATIVE } from '#/platform/motion';
import { answering } from '#/platform/keys';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { pictureSize } from '#/platform/picture';
import { useFrameSize } from '#/platform/window';
import { PHOTO_GROUND } from '#/shared/photoGround';
import { nudgeKeys, type Nudge } from '../nudgeKeys';
import { AppModal } from '../overlay/AppModal';
import { Touchable } from '../Touchable';
import { useFingers, useWheelPinch, type FingerGesture, type Fingers } from '../twoFingers';
import { FastImage } from './FastImage';

const BAR = 56;
const ACCENT = '#ff7a4d';
const CLOCKWISE = 'M19.6 14.5a8 8 0 1 1-1.9-8.1l2.8 2.8M20.5 4v5.2h-5.2';

/** Stands once at the root of the app and shows the cropper whenever an avatar photo was picked. */
export function AvatarCropHost() {
  // Null means that no photo waits, and the modal is hidden. Each request is answered through its
  // own `answer`, with null for a cancel; the cropper is keyed by the photo's address, so another
  // photo starts with fresh state.
  const request = useStore(cropRequest);
  useEffect(() => hostCropper(), []);
  return (
    <AppModal
      visible={request !== null}
      animationType="fade"
      statusBarTranslucent
      onRequestClose={() => request?.answer(null)}
    >
      {request && (
        <Cropper
          key={request.asset.uri}
          asset={request.asset}
          onDone={request.answer}
          onCancel={() => request.answer(null)}
        />
      )}
    </AppModal>
  );
}

interface CropperProps {
  asset: PickedAsset;
  /**
   * Gets the asset with its crop, or just as it was picked if its size is still unknown.
   */
  onDone: (asset: PickedAsset) => void;
  onCancel: () => void;
}

export function Cropper({ asset, onDone, onCancel }: CropperProps) {
  const { width, height } = useFrameSize();
  const insets = useSafeAreaInsets();
  const photo = usePhotoSize(asset);
  // The ground goes behind the photo only after it has loaded; until then no plain rectangle shows
  // in its place.
  const [isThere, setThere] = useState(false);
  // Leaves 24 on each side up to a diameter of 340: a width of 360 gives 312, a width of 400 gives
  // 340.
  const circle = Math.min(width - 48, 340);
  const centre = { x: width / 2, y: (height - insets.bottom - 90 + insets.top + BAR) / 2 };
  const framing = useFraming(photo, circle, centre);

  function done() {
    // No crop can be worked out without a size, so the photo goes on unframed instead of holding
    // up the user.
    if (!photo) return onDone(asset);
    // `photo` is spread after `asset`, so the size that the crop was worked out from replaces the
    // picker's.
    onDone({ ...asset, ...photo, crop: cropOf(framing.current(), photo, circle) });
  }

  // The page's rectangle and, from its leftmost point, the circle in two half arcs. Under the
  // even-odd rule the area inside both outlines stays unpainted, which leaves the round window
  // clear.
  const hole = `M0 0H${width}V${height}H0ZM${centre.x - circle / 2} ${centre.y}a${circle / 2} ${circle / 2} 0 1 0 ${circle} 0a${circle / 2} ${circle / 2} 0 1 0 ${-circle} 0Z`;
  const laidOut = photo && layoutFactor(photo, circle);
  return (
    <View style={styles.page}>
      {photo && laidOut && (
        <Animated.View
          style={[
            styles.photo,
            { width: photo.width * laidOut, height: photo.height * laidOut },
            { left: centre.x - (photo.width * laidOut) / 2, top: centre.y - (photo.height * laidOut) / 2 },
            { transform: framing.transform },
          ]}
        >
          <FastImage
            source={{ uri: asset.uri }}
            resizeMode="stretch"
            onLoad={() => setThere(true)}
            style={[styles.fill, isThere && styles.ground]}
          />
        </Animated.View>
      )}
      <Svg width={width} height={height} style={StyleSheet.absoluteFill} pointerEvents="none">
        <Path d={hole} fill="rgba(28,28,30,0.78)" fillRule="evenodd" />
        <Circle
          cx={centre.x}
          cy={centre.y}
          r={circle / 2}
          fill="none"
          stroke="rgba(255,255,255,0.9)"
          strokeWidth={1.5}
        />
      </Svg>
      <View
        testID="framing"
        role="group"
        aria-label="Photo"
        style={[StyleSheet.absoluteFill, OWN_TOUCHES]}
        {...answering(nudgeKeys(framing.nudge))}
        {...framing.touches}
      />

      <View style={[styles.bar, { height: insets.top + BAR, paddingTop: insets.top }]}>
        <Touchable givesWay onPress={onCancel} style={styles.side}>
          <Text style={styles.text}>Cancel</Text>
        </Touchable>
        <Text accessibilityRole="header" style={styles.title}>
          Move and scale
        </Text>
        <Touchable givesWay onPress={done} style={[styles.side, styles.right]}>
          <Text style={[styles.text, styles.done]}>Done</Text>
        </Touchable>
      </View>
      <Touchable
        label="Rotate"
        onPress={framing.quarterTurn}
        style={[styles.rotate, { bottom: insets.bottom + 62 }]}
      >
        <Svg width={18} height={18} viewBox="0 0 24 24">
          <Path
            d={CLOCKWISE}
            fill="none"
            stroke="#ffffff"
            strokeWidth={2.2}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
        <Text style={styles.text}>Rotate</Text>
      </Touchable>
      <Text pointerEvents="none" style={[styles.hint, { bottom: insets.bottom + 30 }]}>
        Drag, pinch or twist with two fingers
      </Text>
    </View>
  );
}

/** The photo's size: as the picker tells it at first, as the file says in the end. */
function usePhotoSize({ uri, width, height }: PickedAsset): Photo | null {
  // A missing or zero side counts as unknown, and nothing is laid out until the file's own size
  // arrives.
  const [photo, setPhoto] = useState<Photo | null>(width && height ? { width, height } : null);
  // If the file's size can't be read, the failure is swallowed and the picker's size stays in use.
  useEffect(() => {
    let shown = true;
    pictureSize(uri).then(
      (size) => {
        if (!shown || !size.width || !size.height) return;
        // Keeping the old object when the size is the same matters: a new one would run the effect
        // in `useFraming` that resets the framing, and undo what the user has done so far.
        setPhoto((before) => (before?.width === size.width && before.height === size.height ? before : size));
      },
      () => undefined,
    );
    // An answer that comes after unmounting, or for an earlier address, is dropped.
    return () => {
      shown = false;
    };
  }, [uri]);
  return photo;
}

function useFraming(photo: Photo | null, circle: number, centre: Point) {
  // Created once and kept for the component's life, because the transform below is bound to these
  // very values.
  const [values] = useState(() => ({
    x: new Animated.Value(UPRIGHT.x),
    y: new Animated.Value(UPRIGHT.y),
    scale: new Animated.Value(UPRIGHT.scale),
    angle: new Animated.Value(UPRIGHT.angle),
  }));
  // The framing last asked for, in plain numbers. During an animated turn the values on screen lag
  // behind it, so all sums start from here.
  const framing = useRef<Framing>(UPRIGHT);
  // The framing at the moment a gesture took its base; moves are counted from it.
  const base = useRef<Framing>(UPRIGHT);

  const show = (next: Framing, isAnimated = false) => {
    // Everything shown passes through here, so once the size is known the ref holds only clamped
    // framings, and `done` can use it as it is. Before that there is nothing to clamp against.
    framing.current = photo ? clampFraming(next, photo, circle) : next;
    for (const name of ['x', 'y', 'scale', 'angle'] as const) {
      const toValue = framing.current[name];
      // `setValue` also stops an animation still running on the value, so a finger can take over
      // in the middle of a turn.
      if (isAnimated)
        Animated.timing(values[name], { toValue, duration: 220, useNativeDriver: NATIVE }).start();
      else values[name].setValue(toValue);
    }
  };

  // Runs when the size is first known and again when the file corrects it. Offset and scale go
  // back to the start, since they belonged to the other size; a turn already made is kept.
  useEffect(() => {
    if (photo) show({ ...UPRIGHT, angle: framing.current.angle });
    // eslint-disable-next-line react-hooks/exhaustive-deps -- a photo of another size starts afresh
  }, [photo]);

  // The framing is counted from the middle of the circle, the touches from the page's corner. With
  // the centre at (180, 395), fingers around (200, 395) become (20, 0).
  const fromCentre = ({ middle, distance, angle }: Fingers): Pinch => ({
    middle: { x: middle.x - centre.x, y: middle.y - centre.y },
    distance,
    angle,
  });
  const gesture: FingerGesture = {
    onBase: () => {
      base.current = framing.current;
    },
    // Worked out from the stored base and not from the previous move, so clamping along the way
    // doesn't add up: dragging past the limit and back follows the finger again.
    onMove: (now, from) => show(pinchFraming(base.current, fromCentre(from), fromCentre(now))),
  };
  // Wheel and fingers feed the same gesture object, and so share one base.
  useWheelPinch(gesture);
  const touches = useFingers(gesture);

  // The translation stands before scale and rotation in the transform, so x and y remain distances
  // on the page however large or turned the photo is.
  return {
    touches,
    // Plays a key press as a pinch from the circle's middle. A factor of 1.25 reads as fingers
    // moving from distance 1 to 1.25; parts left out change nothing.
    nudge({ x = 0, y = 0, factor = 1 }: Nudge) {
      const held = { middle: { x: 0, y: 0 }, distance: 1, angle: 0 };
      show(pinchFraming(framing.current, held, { middle: { x, y }, distance: factor, angle: 0 }));
    },
    current: () => framing.current,
    // Adds to the framing asked for, not to the angle on screen, so a second press during the
    // animation still counts as a full quarter.
    quarterTurn: () => show({ ...framing.current, angle: framing.current.angle + Math.PI / 2 }, true),
    transform: [
      { translateX: values.x },
      { translateY: values.y },
      { scale: values.scale },
      {
        // Turns add up without end; the text of an angle must not stop at one.
        rotate: values.angle.interpolate({ inputRange: [0, Math.PI * 2], outputRange: ['0deg', '360deg'] }),
      },
    ],
  };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#1c1c1e', overflow: 'hidden' },
  photo: { position: 'absolute' },
  fill: { width: '100%', height: '100%' },
  ground: { backgroundColor: PHOTO_GROUND },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
  },
  side: { flex: 1, height: BAR, justifyContent: 'center' },
  right: { alignItems: 'flex-end' },
  text: { color: '#ffffff', fontSize: 16 },
  title: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
  done: { color: ACCENT, fontWeight: '700' },
  rotate: {
    position: 'absolute',
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 18,
    paddingVertical: 8,
    borderRadius: 20,
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  hint: {
    position: 'absolute',
    alignSelf: 'center',
    color: 'rgba(255,255,255,0.7)',
    fontSize: 13,
  },
});
