// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { VoicePostRecord } from '#/contract/voice';
import { askPosts, usePostMarks, type MarkedPost } from '#/lib/posts/marks';
import { social } from '#/social';
import { SavedPosts } from './SavedPosts';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ bottom: 0 }) }));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('#/screens/voice/card/VoicePost', () => ({
  VoicePost: ({ post }: { post: MarkedPost }) => `${usePostMarks(post).likes} likes`,
}));

test('a post that was on show before has its newest likes among the saved ones', async () => {
  const post = { id: 'p1', author: { username: 'ana', user_id: 'u1' }, likes: 3 } as VoicePostRecord;
  await askPosts(async () => ({ posts: [post] }));
  vi.spyOn(social, 'savedPosts').mockResolvedValue({ posts: [{ ...post, likes: 12 }] } as never);
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () =>
    root.render(<SavedPosts open token="t" me="me" onOpenUser={vi.fn()} onBack={vi.fn()} />),
  );
  expect(page.textContent).toContain('12 likes');
});
