// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { accountInForce, tokenInForce } from '#/lib/accountInForce';
import { useAppAlert } from '#/lib/appAlert';
import { NoAnswer } from '#/lib/insist';
import { createStore } from '#/lib/store';
import type { TakeEngine } from '#/lib/voice/take';
import { useNewPost } from './useNewPost';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const wire = vi.hoisted(() => ({ uploadMedia: vi.fn(), createPost: vi.fn(), takeBack: vi.fn() }));
vi.mock('#/media', () => ({ uploadMedia: wire.uploadMedia }));
vi.mock('#/social', () => ({ social: { createPost: wire.createPost, takeBack: wire.takeBack } }));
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

test.each(['leave', 'giveUp'] as const)('a voice that may be out is taken back by "%s"', async (way) => {
  accountInForce.set('ann');
  tokenInForce.set('token');
  wire.uploadMedia.mockResolvedValueOnce({ media_id: 'm1' });
  wire.createPost.mockReset().mockRejectedValueOnce(new NoAnswer('The connection is slow'));
  wire.takeBack.mockReset().mockResolvedValue({});
  let page!: ReturnType<typeof useNewPost>;
  function Composer() {
    page = useNewPost({ token: 'token', onClose: vi.fn(), onPosted: vi.fn() });
    return null;
  }
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<Composer />));
  act(() => page.setText({ caption: 'Hello', tags: [], draft: '' }));
  await act(() => page.share());
  expect(wire.takeBack).not.toHaveBeenCalled();
  act(() => page[way]());
  const { client_id } = wire.createPost.mock.calls[0]![1] as { client_id: string };
  await vi.waitFor(() => expect(wire.takeBack).toHaveBeenCalledExactlyOnceWith('token', client_id));
  act(() => root.unmount());
});
