// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import type { PressableProps } from 'react-native';
import { expect, test, vi } from 'vitest';
import type * as Keys from '#/platform/keys';
import { SeekArea } from './SeekArea';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const shown = vi.hoisted(() => ({ props: {} as PressableProps }));
vi.mock('react-native', () => ({
  Pressable: (props: PressableProps) => {
    shown.props = props;
    return null;
  },
}));
vi.mock('#/platform/keys', () => vi.importActual<typeof Keys>('../../platform/keys.ts'));
vi.mock('#/platform/window', () => ({ frameLeft: () => 0 }));
vi.mock('../measure', () => ({ measureInFrame: async () => ({ x: 100, y: 300, w: 160, h: 30 }) }));

test('on a phone a touch goes to its place in the voice, and a screen reader’s press plays and stops', async () => {
  const done: unknown[] = [];
  const area = (
    <SeekArea played={0} durationSec={9} onSeek={(to) => done.push(to)} onToggle={() => done.push('toggled')}>
      {null}
    </SeekArea>
  );
  act(() => createRoot(document.createElement('div')).render(area));
  const press = async (nativeEvent: object) => {
    shown.props.onPress?.({ nativeEvent } as never);
    await new Promise(setImmediate);
  };
  shown.props.onLayout?.({ nativeEvent: { layout: { width: 160 } } } as never);
  await press({ pageX: 140, pageY: 310 });
  await press({ target: 12 });
  expect(done).toEqual([0.25, 'toggled']);
});
