import type { GestureResponderEvent, View } from 'react-native';
import { measureInFrame } from './measure';
import { frameLeft } from '#/platform/window';

export interface Point {
  x: number;
  y: number;
}

/** Where a touch lies within a view, whatever part of it was touched. */
export async function pointIn(view: View | null, { nativeEvent }: GestureResponderEvent): Promise<Point> {
  const { pageX, pageY, locationX = 0, locationY = 0 } = nativeEvent;
  const box = await measureInFrame(view);
  return box ? { x: pageX - frameLeft() - box.x, y: pageY - box.y } : { x: locationX, y: locationY };
}
