import { Animated, Image, StyleSheet, View, type ImageSourcePropType } from 'react-native';
import ringSheet from '../../../assets/kivo-forming/sheet.png';
import wordSheet from '../../../assets/kivo-write/sheet.png';
import {
  RING_CELL_SCALE,
  RING_COLS,
  RING_FRAMES,
  WRITE_COLS,
  WRITE_FRAME_H,
  WRITE_FRAME_W,
  WRITE_FRAMES,
} from './logoGeometry';
import { steps } from './steps';

interface MarkProps {
  size?: number;
  /** 0 to 1: the mark fades in. */
  dot: Animated.Value;
  /** 0 to 1: the ring forms around the dot. */
  ring: Animated.Value;
}

/** The logo's ring as far as it has formed. */
export function FormingMark({ size = 52, dot, ring }: MarkProps) {
  const cell = size * RING_CELL_SCALE;
  const out = (size - cell) / 2;
  return (
    <View style={{ width: size, height: size }}>
      <Sprite
        sheet={ringSheet}
        width={cell}
        height={cell}
        columns={RING_COLS}
        frames={RING_FRAMES}
        // The whole ring stands only at the very end.
        parts={RING_FRAMES - 1}
        progress={ring}
        opacity={dot.interpolate({ inputRange: [0, 0.2], outputRange: [0, 1], extrapolate: 'clamp' })}
        place={{ position: 'absolute', left: out, top: out }}
      />
    </View>
  );
}

interface WriteProps {
  width?: number;
  /** 0 to 1: the word is written. */
  progress: Animated.Value;
}

/** The app's name as far as it is written. */
export function KivoWrite({ width = 150, progress }: WriteProps) {
  return (
    <Sprite
      sheet={wordSheet}
      width={width}
      height={(width * WRITE_FRAME_H) / WRITE_FRAME_W}
      columns={WRITE_COLS}
      frames={WRITE_FRAMES}
      parts={WRITE_FRAMES}
      progress={progress}
      // Never quite gone, so that the picture is ready when the writing starts.
      opacity={progress.interpolate({
        inputRange: [0, 0.0001],
        outputRange: [0.002, 1],
        extrapolate: 'clamp',
      })}
    />
  );
}

interface SpriteProps {
  sheet: ImageSourcePropType;
  width: number;
  height: number;
  columns: number;
  frames: number;
  parts: number;
  progress: Animated.Value;
  opacity: Animated.AnimatedInterpolation<number>;
  place?: { position: 'absolute'; left: number; top: number };
}

/** A window onto one frame of a sheet; frames follow each other without blending. */
function Sprite({ sheet, width, height, columns, frames, parts, progress, opacity, place }: SpriteProps) {
  const shift = (placeOf: (frame: number) => number) =>
    progress.interpolate(steps({ frames, parts }, (frame) => -placeOf(frame)));
  const rows = Math.ceil(frames / columns);
  return (
    <Animated.View
      renderToHardwareTextureAndroid
      needsOffscreenAlphaCompositing
      style={[styles.window, place, { width, height, opacity }]}
    >
      <Animated.View
        style={{
          width: columns * width,
          height: rows * height,
          transform: [
            { translateX: shift((frame) => (frame % columns) * width) },
            { translateY: shift((frame) => Math.floor(frame / columns) * height) },
          ],
        }}
      >
        {/* A phone halves what is wider than 2,048 pixels, and the writing would blur. */}
        <Image
          source={sheet}
          fadeDuration={0}
          resizeMethod="none"
          resizeMode="stretch"
          style={styles.sheet}
        />
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  window: { overflow: 'hidden' },
  sheet: { width: '100%', height: '100%' },
});
