import { useEffect, useEffectEvent, useMemo } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { FastImage } from '../media/FastImage';
import type { ScreenRect } from '../measure';
import { WindowLayer } from '../overlay/AppModal';
import { cutTiles, type Tile } from './shatterTiles';
import { useAnimatedValue } from './useAnimatedValue';

interface Props {
  /** The card; each new one breaks once. */
  rect: ScreenRect | null | undefined;
  color: string;
  /** Of the card's corners. */
  radius?: number;
  /** A picture on the card, placed from its top left. */
  image?: { uri: string; x: number; y: number; w: number; h: number } | null;
  onDone?: () => void;
}

const RUN_MS = 950;
/** From a tile's first movement to the top of its jump, as a part of the run. */
const JUMP = 0.14;

/** A deleted card breaks into tiles that jump and fall out of the window. The card hides itself meanwhile. */
export function Shatter({ rect, ...look }: Props) {
  if (!rect) return null;
  return (
    <WindowLayer open={false}>
      <Tiles {...look} rect={rect} />
    </WindowLayer>
  );
}

function Tiles({ rect, color, radius = 22, image, onDone }: Props & { rect: ScreenRect }) {
  const { height } = useFrameSize();
  const run = useAnimatedValue(0);
  const tiles = useMemo(() => cutTiles(rect, height), [rect, height]);
  const done = useEffectEvent(() => onDone?.());

  useEffect(() => {
    run.setValue(0);
    const fall = Animated.timing(run, {
      toValue: 1,
      duration: RUN_MS,
      easing: Easing.linear,
      useNativeDriver: NATIVE,
    });
    // Also when the fall is cut short: the owner waits for its end.
    fall.start(() => done());
    return () => fall.stop();
  }, [rect, run]);

  return (
    <View style={[styles.card, { left: rect.x, top: rect.y, width: rect.w, height: rect.h }]}>
      {tiles.map((tile, index) => (
        <Animated.View
          key={index}
          style={[
            styles.tile,
            { left: tile.x, top: tile.y, width: tile.w + 0.5, height: tile.h + 0.5, backgroundColor: color },
            tile.corner && { [`border${tile.corner}Radius`]: radius },
            flight(tile, run),
          ]}
        >
          {image && (
            <FastImage
              source={image}
              style={{
                position: 'absolute',
                left: image.x - tile.x,
                top: image.y - tile.y,
                width: image.w,
                height: image.h,
              }}
            />
          )}
        </Animated.View>
      ))}
    </View>
  );
}

function flight({ delay, up, fall, dx, spin }: Tile, run: Animated.Value) {
  const top = delay + JUMP;
  const falling = [0.2, 0.4, 0.6, 0.8, 1];
  const along = (inputRange: number[], outputRange: number[]) => run.interpolate({ inputRange, outputRange });
  return {
    opacity: along([0, 0.55, 1], [1, 0.9, 0]),
    transform: [
      { translateX: along([0, top, 1], [0, 0, dx]) },
      {
        translateY: along(
          [0, delay, top, ...falling.map((part) => top + (1 - top) * part)],
          [0, 0, -up, ...falling.map((part) => (fall + up) * part ** 2 - up)],
        ),
      },
      { rotate: run.interpolate({ inputRange: [0, top, 1], outputRange: ['0deg', '0deg', `${spin}deg`] }) },
      { scale: along([0, delay, delay + 0.1, 1], [1, 1, 0.94, 0.7]) },
    ],
  };
}

const styles = StyleSheet.create({
  card: { position: 'absolute', pointerEvents: 'none' },
  tile: {
    position: 'absolute',
    overflow: 'hidden',
    borderRadius: 2,
    borderWidth: 0.5,
    borderColor: 'rgba(255,255,255,0.10)',
  },
});
