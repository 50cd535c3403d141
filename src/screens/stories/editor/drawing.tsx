import { useEffect, useRef } from 'react';
import { StyleSheet, View, type GestureResponderEvent } from 'react-native';
import { Drawing } from '#/components/canvas/Drawing';
import { Icon } from '#/components/icons/Icon';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import type { OverlayStroke } from '#/contract/overlays';
import type { Box } from '#/lib/stories/records';
import { createStore, useStore, type Store } from '#/lib/store';
import { OWN_TOUCHES } from '#/platform/ownTouches';
import { Chip, Choice, Colors, DonePill } from './controls';

export type BrushStyle = Pick<OverlayStroke, 'color' | 'brush'>;

const BRUSHES = [
  { brush: 'pen', label: 'Pen', width: 6 },
  { brush: 'marker', label: 'Marker', width: 22 },
  { brush: 'crayon', label: 'Crayon', width: 12 },
] as const;

/** The stroke under the finger: drawn once a frame, however many points come, and part of the layers when it ends. */
export interface LiveStroke {
  readonly shown: Store<OverlayStroke | null>;
  start(point: [number, number], style: BrushStyle): void;
  add(point: [number, number]): void;
  /** Null for a touch that never moved. */
  end(): OverlayStroke | null;
}

export function createLiveStroke(): LiveStroke {
  const shown = createStore<OverlayStroke | null>(null);
  let stroke: OverlayStroke | null = null;
  let frame = 0;
  return {
    shown,
    start(point, style) {
      const width = BRUSHES.find(({ brush }) => brush === style.brush)?.width ?? 6;
      stroke = { pts: [point], ...style, width };
    },
    add(point) {
      if (!stroke) return;
      stroke.pts.push(point);
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        if (stroke) shown.set({ ...stroke });
      });
    },
    end() {
      cancelAnimationFrame(frame);
      frame = 0;
      const ended = stroke;
      stroke = null;
      shown.set(null);
      return ended && ended.pts.length > 1 ? ended : null;
    },
  };
}

export function StrokeInHand({ live, box }: { live: LiveStroke; box: Box }) {
  const stroke = useStore(live.shown);
  useEffect(() => () => void live.end(), [live]);
  return stroke && <Drawing strokes={[stroke]} box={box} />;
}

interface CatcherProps {
  live: LiveStroke;
  box: Box;
  style: BrushStyle;
  onStroke: (stroke: OverlayStroke) => void;
}

/** Takes every touch over the canvas while the user draws. */
export function DrawCatcher({ live, box, style, onStroke }: CatcherProps) {
  const held = useRef({ finger: '', left: 0, top: 0 });
  const pointAt = (pageX: number, pageY: number): [number, number] => [
    part(pageX - held.current.left, box.w),
    part(pageY - held.current.top, box.h),
  ];
  const end = () => {
    const stroke = live.end();
    if (stroke) onStroke(stroke);
  };
  return (
    <View
      testID="drawing"
      style={[StyleSheet.absoluteFill, OWN_TOUCHES]}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={({ nativeEvent }: GestureResponderEvent) => {
        const { identifier, pageX, pageY, locationX, locationY } = nativeEvent;
        held.current = { finger: String(identifier), left: pageX - locationX, top: pageY - locationY };
        live.start(pointAt(pageX, pageY), style);
      }}
      onResponderMove={({ nativeEvent }: GestureResponderEvent) => {
        // A second finger draws nothing.
        const finger = nativeEvent.touches.find(
          ({ identifier }) => String(identifier) === held.current.finger,
        );
        if (finger) live.add(pointAt(finger.pageX, finger.pageY));
      }}
      onResponderRelease={end}
      onResponderTerminate={end}
    />
  );
}

/** Finer than any screen shows: layers are sent as text, which has its limit. */
function part(at: number, length: number): number {
  return Math.round(Math.min(1, Math.max(0, at / length)) * 10_000) / 10_000;
}

interface PanelProps {
  open: boolean;
  style: BrushStyle;
  onStyle: (style: BrushStyle) => void;
  onUndo: () => void;
  onDone: () => void;
}

export function DrawPanel({ open, style, onStyle, onUndo, onDone }: PanelProps) {
  const panel = useOwnFocus(open);
  return (
    <View ref={panel} tabIndex={-1} role="group" aria-label="Drawing" style={styles.panel}>
      <View style={styles.brushes}>
        <Choice label="Brush">
          {BRUSHES.map(({ brush, label }) => (
            <Chip
              key={brush}
              text={label}
              chosen={brush === style.brush}
              onPress={() => onStyle({ ...style, brush })}
            />
          ))}
        </Choice>
        <Chip label="Undo" onPress={onUndo}>
          {(ink) => <Icon name="undo" size={18} color={ink} />}
        </Chip>
      </View>
      <Colors chosen={style.color} onPick={(color) => onStyle({ ...style, color })} />
      <DonePill onPress={onDone} />
    </View>
  );
}

const styles = StyleSheet.create({
  // Strokes go on between the buttons.
  panel: { alignItems: 'center', gap: 10, width: '100%', pointerEvents: 'box-none' },
  brushes: { flexDirection: 'row', gap: 10, pointerEvents: 'box-none' },
});
