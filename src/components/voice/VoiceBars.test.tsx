// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import type { PressableProps } from 'react-native';
import { expect, test, vi } from 'vitest';
import { VoiceBars } from './VoiceBars';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const shown = vi.hoisted(() => ({ props: {} as PressableProps }));
vi.mock('react-native', () => ({
  Pressable: (props: PressableProps) => {
    shown.props = props;
    return null;
  },
}));
vi.mock('react-native-svg', () => ({ default: () => null, Path: () => null }));
vi.mock('../Reach', () => ({ Reach: () => null }));

test.each([
  ['a browser, where a story shows the row twice as large', { offsetX: 40 }],
  ['a phone', {}],
])('a tap goes to its place in the voice in %s', (_, press) => {
  const onSeek = vi.fn();
  act(() => createRoot(document.createElement('div')).render(<VoiceBars width={160} onSeek={onSeek} />));
  const isPhone = !('offsetX' in press);
  shown.props.onPressIn?.({ nativeEvent: { locationX: isPhone ? 40 : 80 } } as never);
  shown.props.onPress?.({ nativeEvent: press } as never);
  expect(onSeek).toHaveBeenCalledExactlyOnceWith(0.25);
});
