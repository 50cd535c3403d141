import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { covering } from '#/components/chat/ChatPhotoBg';
import { FastImage } from '#/components/media/FastImage';
import { AppModal } from '#/components/overlay/AppModal';
import { Touchable } from '#/components/Touchable';
import { useFingers, useWheelPinch, type FingerGesture } from '#/components/twoFingers';
import { BRAND_LINE } from '#/lib/brand';
import type { ChatPhotoPlacement, PickedChatPhoto } from '#/lib/chat/chatPhotos';
import { useFileAddress } from '#/platform/files';
import { NATIVE } from '#/platform/motion';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { useFrameSize, type FrameSize } from '#/platform/window';

interface Props {
  open: boolean;
  photo: PickedChatPhoto | null;
  place: ChatPhotoPlacement | null;
  /** The photo is the chat's already. */
  hasSaved: boolean;
  onCancel: () => void;
  onDone: (place: ChatPhotoPlacement) => void;
  onRemove: () => void;
}

const MIN_S = 0.4;
const MAX_S = 10;
const RADIANS = Math.PI / 180;

/** Places a photo behind a sample of the chat, just as the chat will show it. */
export function ChatPhotoEditor({ open, photo, onCancel, ...rest }: Props) {
  const frame = useFrameSize();
  return (
    <AppModal
      visible={open && photo !== null}
      animationType="fade"
      statusBarTranslucent
      onRequestClose={onCancel}
    >
      {photo && (
        <Editor
          key={`${frame.width} ${frame.height}`}
          {...rest}
          photo={photo}
          frame={frame}
          onCancel={onCancel}
        />
      )}
    </AppModal>
  );
}

interface EditorProps extends Omit<Props, 'open' | 'photo'> {
  photo: PickedChatPhoto;
  frame: FrameSize;
}

function Editor({ photo, frame, place, hasSaved, onCancel, onDone, onRemove }: EditorProps) {
  const insets = useSafeAreaInsets();
  const address = useFileAddress(photo.uri);
  const [placing] = useState(() => createPlacing(frame, place));
  useWheelPinch(placing.gesture);
  const fingers = useFingers(placing.gesture);
  return (
    <View style={styles.page}>
      <View {...fingers} style={[StyleSheet.absoluteFill, OWN_TOUCHES]}>
        <Animated.View
          style={[covering(photo, { w: frame.width, h: frame.height }), { transform: placing.transform }]}
        >
          <FastImage source={{ uri: address }} style={StyleSheet.absoluteFill} />
        </Animated.View>
        <View style={[StyleSheet.absoluteFill, styles.scrim]} />
      </View>
      <View style={[styles.sample, { bottom: insets.bottom + (hasSaved ? 126 : 108) }]}>
        <Bubble>omg this photo as our chat 😍</Bubble>
        <Bubble mine>right?? i just set it</Bubble>
        <Bubble>keeping it forever</Bubble>
      </View>
      <Animated.View style={[styles.hint, { top: 0.42 * frame.height, opacity: placing.hint }]}>
        <Text style={styles.hintText}>Drag, pinch and twist to place it</Text>
      </Animated.View>
      <View style={[styles.top, { top: insets.top + 10 }]}>
        <Pill title="Cancel" onPress={onCancel} />
        <Pill title="Reset" onPress={placing.reset} />
      </View>
      <View style={[styles.bottom, { bottom: insets.bottom + 16 }]}>
        <Touchable label="Set as chat background" onPress={() => onDone(placing.result())}>
          <LinearGradient colors={BRAND_LINE} start={{ x: 0, y: 0 }} end={{ x: 1, y: 1 }} style={styles.done}>
            <Text style={styles.doneText}>Set as chat background</Text>
          </LinearGradient>
        </Touchable>
        {hasSaved && (
          <Touchable reach={6} onPress={onRemove} style={styles.remove}>
            <Text style={styles.removeText}>Remove my photo</Text>
          </Touchable>
        )}
      </View>
    </View>
  );
}

/** The photo's place as fingers change it, kept out of the drawing. */
function createPlacing({ width, height }: FrameSize, place: ChatPhotoPlacement | null) {
  const { tx, ty, s, r } = place ?? { tx: 0, ty: 0, s: 1, r: 0 };
  let now = { x: tx * width, y: ty * height, scale: s, turn: r * RADIANS };
  let base = now;
  const values = {
    x: new Animated.Value(now.x),
    y: new Animated.Value(now.y),
    scale: new Animated.Value(now.scale),
    turn: new Animated.Value(now.turn),
  };
  const hint = new Animated.Value(1);
  const fadeHint = () =>
    Animated.timing(hint, { toValue: 0, duration: 200, useNativeDriver: NATIVE }).start();
  const names = ['x', 'y', 'scale', 'turn'] as const;
  return {
    hint,
    transform: [
      { translateX: values.x },
      { translateY: values.y },
      { rotate: values.turn.interpolate({ inputRange: [-1, 1], outputRange: ['-1rad', '1rad'] }) },
      { scale: values.scale },
    ],
    gesture: {
      onBase() {
        for (const name of names) values[name].stopAnimation();
        base = now;
      },
      onMove(at, from) {
        fadeHint();
        now = {
          x: base.x + at.middle.x - from.middle.x,
          y: base.y + at.middle.y - from.middle.y,
          scale: Math.min(MAX_S, Math.max(MIN_S, (base.scale * at.distance) / from.distance)),
          turn: base.turn + at.angle - from.angle,
        };
        for (const name of names) values[name].setValue(now[name]);
      },
    } satisfies FingerGesture,
    reset() {
      now = { x: 0, y: 0, scale: 1, turn: 0 };
      for (const name of names) {
        Animated.timing(values[name], { toValue: now[name], duration: 220, useNativeDriver: false }).start();
      }
    },
    result: (): ChatPhotoPlacement => ({
      tx: now.x / width,
      ty: now.y / height,
      s: now.scale,
      r: now.turn / RADIANS,
    }),
  };
}

function Bubble({ mine = false, children }: { mine?: boolean; children: string }) {
  const text = <Text style={styles.bubbleText}>{children}</Text>;
  if (!mine) return <View style={[styles.bubble, styles.theirs]}>{text}</View>;
  return (
    <LinearGradient
      colors={BRAND_LINE}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={[styles.bubble, styles.mine]}
    >
      {text}
    </LinearGradient>
  );
}

function Pill({ title, onPress }: { title: string; onPress: () => void }) {
  return (
    <Touchable reach={6} onPress={onPress} style={styles.pill}>
      <Text style={styles.pillText}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#000000', overflow: 'hidden' },
  scrim: { backgroundColor: 'rgba(0,0,0,0.22)', pointerEvents: 'none' },
  sample: { position: 'absolute', left: 14, right: 14, gap: 8, pointerEvents: 'none' },
  bubble: { maxWidth: '76%', borderRadius: 18, paddingHorizontal: 14, paddingVertical: 9 },
  theirs: { alignSelf: 'flex-start', backgroundColor: 'rgba(24,22,30,0.86)' },
  mine: { alignSelf: 'flex-end' },
  bubbleText: { color: '#ffffff', fontSize: 14, lineHeight: 19 },
  hint: {
    position: 'absolute',
    alignSelf: 'center',
    borderRadius: 18,
    paddingHorizontal: 16,
    paddingVertical: 9,
    backgroundColor: 'rgba(0,0,0,0.6)',
    pointerEvents: 'none',
  },
  hintText: { color: '#ffffff', fontSize: 13.5, fontWeight: '600' },
  top: { position: 'absolute', left: 14, right: 14, flexDirection: 'row', justifyContent: 'space-between' },
  pill: { borderRadius: 18, paddingHorizontal: 16, paddingVertical: 9, backgroundColor: 'rgba(0,0,0,0.5)' },
  pillText: { color: '#ffffff', fontSize: 14, fontWeight: '600' },
  bottom: { position: 'absolute', left: 16, right: 16 },
  done: { height: 52, borderRadius: 26, alignItems: 'center', justifyContent: 'center' },
  doneText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
  // The photo beneath may be of any colour, red included.
  remove: {
    alignSelf: 'center',
    marginTop: 10,
    borderRadius: 16,
    paddingHorizontal: 14,
    paddingVertical: 7,
    backgroundColor: 'rgba(0,0,0,0.7)',
  },
  removeText: { color: '#ff5a6e', fontSize: 14, fontWeight: '700' },
});
