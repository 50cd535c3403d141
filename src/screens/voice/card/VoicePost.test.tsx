// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { toPostView } from '#/api/postView';
import type { VoicePostRecord } from '#/contract/voice';
import { VoicePost } from './VoicePost';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const stop = vi.hoisted(() => vi.fn(async () => undefined));
vi.mock('#/lib/voice/audio', () => ({
  playUri: async () => ({ stop, setRate: vi.fn(), seekTo: vi.fn() }),
  preloadUri: vi.fn(),
}));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('react-native-svg', () => ({ default: 'svg', Path: 'path' }));
vi.mock('react-native-safe-area-context', () => ({}));
vi.mock('./AuthorRow', () => ({ AuthorRow: () => null }));
vi.mock('./ActionRow', () => ({ ActionRow: () => null }));
vi.mock('./CardSheets', () => ({ CardSheets: () => null }));

test('a voice falls silent when the server’s answer covers it', async () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  const draw = (blurred: boolean) => {
    const record = { id: 'p', author: { username: 'ana' }, media_id: 'm', topic: '', created_at: 0, blurred };
    const post = toPostView(record as VoicePostRecord);
    return act(async () => root.render(<VoicePost post={post} token="t" me="me" onOpenUser={vi.fn()} />));
  };
  await draw(false);
  await act(async () => page.querySelector<HTMLElement>('[aria-label=Play]')!.click());
  expect(page.querySelector('[aria-label=Pause]')).not.toBeNull();
  expect(stop).not.toHaveBeenCalled();
  await draw(true);
  expect(stop).toHaveBeenCalledOnce();
});
