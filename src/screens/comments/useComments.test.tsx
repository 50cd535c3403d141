// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { CommentsApi } from '#/lib/comments/adapters';
import { createStore } from '#/lib/store';
import type { Outgoing } from '#/lib/voice/take';
import { useComments } from './useComments';

const take = vi.hoisted(() => ({ engine: {} as Record<string, unknown> }));
vi.mock('#/social', () => ({ social: {} }));
vi.mock('#/media/upload', () => ({ uploadMedia: async () => ({ media_id: 'm1' }) }));
vi.mock('#/platform/recorder', () => ({ dropTake: vi.fn() }));
vi.mock('#/lib/voice/useTake', () => ({ useTake: () => take.engine }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test.each([
  ['keeps its key when it is sent as it came back', false],
  ['gets a key of its own when it was recorded anew', true],
])('a voice comment that failed %s', async (_, isNew) => {
  const state = createStore({ phase: 'take', seconds: 2, message: '' });
  const phase = (next: string) => act(async () => state.set((held) => ({ ...held, phase: next })));
  take.engine = {
    state,
    handOver() {
      state.set((held) => ({ ...held, phase: 'empty' }));
      return { seconds: 2, shape: null, file: Promise.resolve({ uri: 'a', mimeType: 'audio/mp4' }) };
    },
    putBack: async (_back: Outgoing) => state.set((held) => ({ ...held, phase: 'take' })),
  };
  const add = vi.fn<CommentsApi['add']>().mockRejectedValue(new Error('away'));
  const api = { list: async () => ({ comments: [] }), add } as unknown as CommentsApi;
  let comments: ReturnType<typeof useComments> | undefined;
  function Sheet() {
    comments = useComments({ token: 't', postId: 'p', me: 'ann', api, open: true, onWritten() {} });
    return null;
  }
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Sheet />));
  await act(async () => comments?.send());
  await vi.waitFor(() => expect(state.get().phase).toBe('take'), 15_000);
  if (isNew) {
    await phase('empty');
    await phase('recording');
    await phase('take');
  }
  await act(async () => comments?.send());
  const [first, second] = add.mock.calls.map(([, , , , extras]) => extras.client_id);
  expect(second).toBeDefined();
  expect(second !== first).toBe(isNew);
  await act(async () => root.unmount());
});
