// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useAppAlert } from '#/lib/appAlert';
import { createStore } from '#/lib/store';
import type { TakeEngine } from '#/lib/voice/take';
import { useNewPost } from './useNewPost';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const wire = vi.hoisted(() => ({ uploadMedia: vi.fn(), createPost: vi.fn() }));
vi.mock('#/media', () => ({ uploadMedia: wire.uploadMedia }));
vi.mock('#/social', () => ({ social: { createPost: wire.createPost } }));
const take = { uri: 'blob:take', mimeType: 'audio/mp4' };
vi.mock('#/lib/voice/useTake', () => ({ useTake: () => engine }));
const engine = {
  state: createStore({ phase: 'take', seconds: 5, take, shape: null, message: '' }),
  preview: { stop: async () => undefined },
  send: (upload: (file: typeof take) => unknown) => upload(take),
  say: () => undefined,
} as unknown as TakeEngine;

test('a voice that fails to go up after its page has gone can be shared again', async () => {
  const page: { now?: ReturnType<typeof useNewPost>; alert?: ReturnType<typeof useAppAlert> } = {};
  function Composer() {
    page.now = useNewPost({ token: 'token', onClose: vi.fn(), onPosted: vi.fn() });
    return null;
  }
  function Alerts() {
    page.alert = useAppAlert();
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const draw = (open: boolean) =>
    act(() =>
      root.render(
        <>
          {open && <Composer />}
          <Alerts />
        </>,
      ),
    );
  draw(true);
  act(() => page.now!.setText({ caption: 'Hello', tags: [], draft: '' }));

  let fail = (_: Error) => {};
  wire.uploadMedia
    .mockReturnValueOnce(new Promise((_, reject) => (fail = reject)))
    .mockResolvedValueOnce({ media_id: 'm1' });
  await act(async () => void page.now!.share());
  draw(false);
  await act(async () => fail(new Error('No connection')));
  expect(page.alert).toMatchObject({ title: 'Voice post not shared', message: 'No connection' });

  await act(async () => page.alert!.buttons.find(({ text }) => text === 'Try again')!.onPress!());
  const post = expect.objectContaining({ caption: 'Hello', audio_ref: 'm1', duration_s: 5 });
  expect(wire.createPost).toHaveBeenCalledExactlyOnceWith('token', post);
  act(() => root.unmount());
});
