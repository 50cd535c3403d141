import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { StoryOverlay } from '#/contract/overlays';
import type { Box } from '#/lib/stories/records';
import { Canvas, Placed } from './Canvas';
import { Drawing } from './Drawing';
import { isPicture, LayerPicture } from './LayerPicture';

interface Props {
  overlays: readonly StoryOverlay[] | null | undefined;
  box: Box;
  /** "none": not even layers with buttons take touches. */
  pointerEvents?: 'box-none' | 'none';
  /** Draws the layers that do more than show a picture. */
  draw?: (layer: StoryOverlay) => ReactNode;
}

/** Drawings lie beneath all others; of those later ones lie on top. */
export function PlainLayers({ overlays, box, pointerEvents = 'box-none', draw }: Props) {
  if (!overlays?.length || !(box.w > 0)) return null;
  return (
    <View style={[styles.box, { width: box.w, height: box.h }, styles[pointerEvents]]}>
      {overlays.map(
        (layer, index) =>
          layer.type === 'draw' && <Drawing key={index} strokes={layer.strokes ?? []} box={box} />,
      )}
      <Canvas box={box}>
        {overlays.map((layer, index) => {
          if (layer.type === 'draw' || layer.type === 'crop') return null;
          const picture = isPicture(layer);
          const drawn = picture ? <LayerPicture layer={layer} box={box} /> : draw?.(layer);
          return (
            drawn && (
              <Placed key={index} place={layer} box={box} touchable={!picture && pointerEvents !== 'none'}>
                {drawn}
              </Placed>
            )
          );
        })}
      </Canvas>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { position: 'absolute', left: 0, top: 0 },
  // A browser knows "box-none" from here only, not from a style that is made while drawing.
  'box-none': { pointerEvents: 'box-none' },
  none: { pointerEvents: 'none' },
});
