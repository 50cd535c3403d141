// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { uploadMedia } from '#/media';
import { social } from '#/social';
import { useRegister } from './useRegister';

vi.mock('#/media', () => ({ uploadMedia: vi.fn() }));
vi.mock('#/sessionStore', () => ({ saveSession: async () => undefined }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('who skips a photo that is still on its way up enters the app without it', async () => {
  let arrive = () => {};
  vi.mocked(uploadMedia).mockReturnValue(
    new Promise((resolve) => (arrive = () => resolve({ media_id: 'm1' } as never))),
  );
  const update = vi.spyOn(social, 'updateProfile').mockResolvedValue({} as never);
  const onAuthed = vi.fn();
  let flow!: ReturnType<typeof useRegister>;
  function Flow() {
    flow = useRegister({ go: () => {}, onAuthed, serverUrl: '' });
    return null;
  }
  await act(async () => createRoot(document.createElement('div')).render(<Flow />));
  flow.client.registerComplete = async () => ({ token: 'token', user: {} }) as never;
  await act(() => flow.createAccount());
  await act(async () => flow.setAvatar({ kind: 'photo', asset: {} as never }));
  await act(async () => void flow.finishAvatar(false));
  await act(async () => void flow.finishAvatar(true));
  expect(flow.step).toBe('done');
  await act(() => flow.enter());
  expect(onAuthed).toHaveBeenCalledOnce();
  await act(async () => arrive());
  expect(update).not.toHaveBeenCalled();
});
