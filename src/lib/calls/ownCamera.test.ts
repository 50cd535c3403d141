import { expect, test, vi } from 'vitest';
import type * as Rtc from '#/platform/rtc';
import { createStore } from '../store';
import { createOwnCamera } from './ownCamera';

vi.mock('#/platform/rtc', async (original) => ({
  ...(await original<typeof Rtc>()),
  flipCamera: () => Promise.reject(new Error('Could not start video source')),
}));

test('a camera that was lost as it was turned to the other side reads as off', async () => {
  const track = Object.assign(new EventTarget(), { readyState: 'ended' });
  const stream = { getVideoTracks: () => [track] } as unknown as MediaStream;
  const view = createStore({ cameraOn: true, front: true, error: '' });
  const show = (changes: object) => view.set((held) => ({ ...held, ...changes }));
  const camera = createOwnCamera({
    view,
    show,
    isOpen: () => true,
    media: () => ({ stream, connections: [] }),
    turned: () => undefined,
    lost: () => show({ cameraOn: false }),
  });
  await camera.flip();
  expect(view.get()).toEqual({ cameraOn: false, front: true, error: '' });
});
