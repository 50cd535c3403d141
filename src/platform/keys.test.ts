import type { GestureResponderEvent } from 'react-native';
import { expect, test } from 'vitest';
import type * as Keys from './keys';

test('a press by a screen reader has no place on the phone, a touch has one', async () => {
  const { isFromKeys } = (await import('./keys.ts' as string)) as typeof Keys;
  const press = (nativeEvent: object) => ({ nativeEvent }) as GestureResponderEvent;
  expect(isFromKeys(press({}))).toBe(true);
  expect(isFromKeys(press({ pageX: 0, pageY: 0, touches: [] }))).toBe(false);
});
