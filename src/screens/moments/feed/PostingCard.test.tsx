// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { getVisualPosting, startVisualPost } from '#/lib/posting/visualPosting';
import { PostingCard } from './PostingCard';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

interface Drawn {
  done: boolean;
  onFinished: () => void;
}
const card = vi.hoisted(() => ({ drawn: {} as Drawn }));
vi.mock('#/components/feed/PostingProgressCard', () => ({
  PostingProgressCard(props: Drawn) {
    card.drawn = props;
    return null;
  },
}));
vi.mock('#/media', () => ({ uploadMediaExact: async () => ({ media_id: 'photo', kind: 'image' }) }));
vi.mock('#/social', () => ({
  social: { createVisualPost: async (_: string, { caption }: { caption: string }) => ({ id: caption }) },
}));

test('a Moment that is shared while the one before says "Posted!" goes on', async () => {
  const asset = { uri: 'photo', width: 1, height: 1, type: 'image' as const };
  const share = (caption: string) =>
    startVisualPost({ token: 'ann', asset, kind: 'image', caption, tags: [], duration_s: 0 });
  const onPosted = vi.fn();
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<PostingCard onPosted={onPosted} onStuck={vi.fn()} />));
  await act(async () => share('first'));
  await vi.waitFor(() => expect(card.drawn.done).toBe(true));
  const { onFinished } = card.drawn;

  // Ids are made of the time.
  await new Promise((resolve) => setTimeout(resolve, 5));
  await act(async () => {
    share('second');
    onFinished();
  });
  expect(onPosted).toHaveBeenCalledWith({ id: 'first' });
  expect(getVisualPosting()).not.toBeNull();
  await vi.waitFor(() => expect(getVisualPosting()?.post).toEqual({ id: 'second' }));
  act(() => root.unmount());
});
