import { useEffect, useMemo } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { LOW_END } from '#/lib/device';
import { memo } from '#/lib/memo';
import { onActivity } from '#/platform/appState';
import { NATIVE } from '#/platform/motion';
import { SvgPicture } from '#/platform/picture';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { RING_ART } from './art';
import { FACTOR, type RingLayer } from './kit';
import { fadeOf } from './motion';
import { layerPicture, MARGIN, shownLayers, stillPicture } from './pictures';

const LOOP_MS = 14_000;

/** The profile ring around an avatar of this size, whose box is the parent. Takes no room of its own. */
export const RingKivo = memo(function RingKivo({ ring, size }: { ring?: string | null; size: number }) {
  const art = ring ? RING_ART.get(ring) : undefined;
  const layers = useMemo(() => art && shownLayers(art, size), [art, size]);
  if (!layers) return null;
  const box = size * FACTOR * (1 + (2 * MARGIN) / 100);
  const inset = (size - box) / 2;
  return (
    <View style={[styles.ring, { width: box, height: box, left: inset, top: inset }]}>
      {LOW_END ? <SvgPicture xml={stillPicture(layers)} /> : <MovingLayers key={ring} layers={layers} />}
    </View>
  );
});

/** One value drives all layers; it starts over when the app comes back, since it stood still meanwhile. */
function MovingLayers({ layers }: { layers: readonly RingLayer[] }) {
  const loop = useAnimatedValue(0);
  const motions = useMemo(() => layers.map((layer) => motionOf(layer, loop)), [layers, loop]);

  useEffect(() => {
    const restart = () => {
      loop.stopAnimation();
      loop.setValue(0);
      const turn = { toValue: 1, duration: LOOP_MS, easing: Easing.linear, useNativeDriver: NATIVE };
      Animated.loop(Animated.timing(loop, turn)).start();
    };
    restart();
    const stopListening = onActivity((now) => now === 'active' && restart());
    return () => {
      stopListening();
      loop.stopAnimation();
    };
  }, [loop]);

  return layers.map((layer, index) => (
    <Animated.View
      key={index}
      style={[StyleSheet.absoluteFill, motions[index]]}
      renderToHardwareTextureAndroid
    >
      <SvgPicture xml={layerPicture(layer)} />
    </Animated.View>
  ));
}

function motionOf(layer: RingLayer, loop: Animated.Value) {
  const fade = fadeOf(layer);
  const turns = `${360 * layer.k}deg`;
  return {
    opacity: fade ? loop.interpolate(fade) : 1,
    transform: layer.k
      ? [{ rotate: loop.interpolate({ inputRange: [0, 1], outputRange: ['0deg', turns] }) }]
      : [],
  };
}

const styles = StyleSheet.create({
  // The corners of a turning layer are empty, but would count as content of the list around it.
  ring: { position: 'absolute', overflow: 'hidden', pointerEvents: 'none' },
});
