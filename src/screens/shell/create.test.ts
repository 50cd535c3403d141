import { expect, test, vi } from 'vitest';
import { accountInForce } from '#/lib/accountInForce';
import { storyPosting } from '#/lib/posting/storyPosting';
import { social } from '#/social';
import { createShellCore } from './core';
import { followStoryPosting } from './create';

test('a story that was posted while its author was in another account is over when they are back', async () => {
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'ann' } } } as never);
  vi.spyOn(social, 'createStory').mockResolvedValue({});
  accountInForce.set('ann');
  const stop = followStoryPosting(core);
  const words = { background: 'sunset', media_fit: null, overlays: null };
  storyPosting.start({ token: 'token', story: { ...words, kind: 'audio', refMediaId: 'm1' } });
  stop();
  accountInForce.set('bo');
  await new Promise((resolve) => setTimeout(resolve));

  accountInForce.set('ann');
  expect(storyPosting.get()?.done).toBe(true);
  followStoryPosting(core)();
  expect(storyPosting.get()).toBeNull();
  expect(core.refresh.get().storyRefreshKey).toBe(1);
});
