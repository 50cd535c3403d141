import { useState, type ReactNode } from 'react';
import { StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import type { MomentEdit } from '#/contract/overlays';
import { framingTransform, type Box } from '#/lib/stories/records';
import { PlainLayers } from './PlainLayers';

interface Props {
  edit: MomentEdit | null | undefined;
  /** The frame's size, where it is known beforehand: otherwise it is measured. */
  size?: Box;
  /** The media, which fills the frame. */
  children: ReactNode;
}

/** A Moment's photo or video as its author framed it, with what they laid over it. Fills its parent. */
export function EditedFrame({ edit, size, children }: Props) {
  const [measured, measure] = useBox();
  const box = size ?? measured;
  const layers = edit?.overlays?.filter((layer) => layer.type !== 'crop');
  return (
    <View style={styles.frame} onLayout={size ? undefined : measure}>
      <View
        style={[
          StyleSheet.absoluteFill,
          edit?.crop && box && { transform: framingTransform(edit.crop, box) },
          // It isn't shown bare meanwhile: nobody is to see what is covered or cut off.
          !box && (edit?.crop || layers?.length) ? styles.unseen : null,
        ]}
      >
        {children}
      </View>
      {box && <PlainLayers overlays={layers} box={box} pointerEvents="none" />}
    </View>
  );
}

/** The size of a view, once it has one. Half a point of difference is no news. */
export function useBox(): [Box | null, (event: LayoutChangeEvent) => void] {
  const [box, setBox] = useState<Box | null>(null);
  return [
    box,
    ({ nativeEvent: { layout } }) => {
      const now = { w: layout.width, h: layout.height };
      setBox((before) =>
        before && Math.abs(before.w - now.w) < 0.5 && Math.abs(before.h - now.h) < 0.5 ? before : now,
      );
    },
  ];
}

const styles = StyleSheet.create({
  frame: { width: '100%', height: '100%', overflow: 'hidden' },
  unseen: { opacity: 0 },
});
