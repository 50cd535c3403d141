import type { GestureResponderEvent, View } from 'react-native';
import { isFromKeys } from '#/platform/keys';
import { frameLeft } from '#/platform/window';
import { measureInFrame } from './measure';

export interface Point {
  x: number;
  y: number;
}

/** Where a touch lies within a view, whatever part of it was touched. Keys press in the middle. */
export async function pointIn(view: View | null, event: GestureResponderEvent): Promise<Point> {
  // Phones empty the event as soon as its handler has returned.
  const fromKeys = isFromKeys(event);
  const { pageX, pageY, locationX = 0, locationY = 0 } = event.nativeEvent;
  const box = await measureInFrame(view);
  if (fromKeys) return { x: (box?.w ?? 0) / 2, y: (box?.h ?? 0) / 2 };
  return box ? { x: pageX - frameLeft() - box.x, y: pageY - box.y } : { x: locationX, y: locationY };
}
