import type { ComponentProps, RefObject } from 'react';
import { StyleSheet } from 'react-native';
import { Canvas } from '#/components/canvas/Canvas';
import { Drawing } from '#/components/canvas/Drawing';
import { isPicture, LayerPicture } from '#/components/canvas/LayerPicture';
import { ShareCard } from '#/components/canvas/ShareCard';
import { VoicePill } from '#/components/canvas/VoicePill';
import { Fade } from '#/components/motion/Fade';
import type { EditedLayer, LayerEditor, MovableLayer } from '#/lib/stories/layerEditor';
import type { Box } from '#/lib/stories/records';
import { useStore, type Store } from '#/lib/store';
import { Draggable } from './Draggable';
import { StrokeInHand, type LiveStroke } from './drawing';
import type { Place } from './livePlace';
import type { Hands } from './useHands';

interface Props {
  editor: LayerEditor;
  box: Box;
  stroke: LiveStroke;
  /** The voice that is being heard. */
  playing: string | null;
  inHand: Store<Hands['nudge'] | null>;
  writtenAt: RefObject<Place | null>;
  onRequestEdit: (layer: MovableLayer) => void;
  onDelete: (layer: MovableLayer) => void;
}

/** How fast everything else makes room for a text that is written over it. */
const ASIDE_MS = 120;
/** Around each kind of layer, where it can be touched as well. */
const ROOM = { text: 22, voice: 22, share: 14, sticker: 0, gif: 0 };

/** The layers of a canvas that is being made: drawn as everybody will see them, and in the user's hands. */
export function Layers({ editor, box, stroke, playing, inHand, writtenAt, onRequestEdit, onDelete }: Props) {
  const { layers, selected, editing } = useStore(editor.state);
  const drawing = layers.find((layer) => layer.type === 'draw');
  return (
    <>
      <Fade shown={editing === null} goes={ASIDE_MS} style={styles.strokes}>
        {drawing && <Drawing strokes={drawing.strokes} box={box} />}
        <StrokeInHand live={stroke} box={box} />
      </Fade>
      <Canvas box={box}>
        {layers.filter(isMovable).map((layer) => (
          <Draggable
            key={layer.id}
            layer={layer}
            box={box}
            label={nameOf(layer)}
            selected={layer.id === selected && editing === null}
            hidden={layer.id === editing}
            room={ROOM[layer.type]}
            inHand={inHand}
            writtenAt={writtenAt}
            onCommit={(id: string, place: Place) => editor.change(id, place)}
            onSelect={editor.select}
            onRequestEdit={onRequestEdit}
            onDelete={onDelete}
          >
            {/* The text that was written comes back from there, and has to be seen on its way. */}
            <Fade shown={editing === null || editing === layer.id} goes={ASIDE_MS}>
              <Picture
                layer={layer}
                box={box}
                playing={layer.id === playing}
                onSize={(size) => editor.change(layer.id, size)}
              />
            </Fade>
          </Draggable>
        ))}
      </Canvas>
    </>
  );
}

interface PictureProps extends Pick<ComponentProps<typeof LayerPicture>, 'box' | 'onSize'> {
  layer: MovableLayer;
  playing: boolean;
}

function Picture({ layer, box, playing, onSize }: PictureProps) {
  if (isPicture(layer)) return <LayerPicture layer={layer} box={box} onSize={onSize} />;
  if (layer.type === 'share') return <ShareCard layer={layer} />;
  const { durationMs, duration_s = 0, id } = layer;
  return <VoicePill durationMs={durationMs ?? duration_s * 1000} playing={playing} seed={id} />;
}

function isMovable(layer: EditedLayer): layer is MovableLayer {
  return layer.type !== 'draw' && layer.type !== 'crop' && layer.type !== 'mention';
}

function nameOf(layer: MovableLayer): string {
  if (layer.type === 'text') return `Text: ${layer.text}`;
  if (layer.type === 'sticker') return `Sticker ${layer.emoji}`;
  return { gif: 'GIF', voice: 'Voice note', share: 'Shared post' }[layer.type];
}

const styles = StyleSheet.create({ strokes: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
