import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import { accountInForce, tokenInForce } from '#/lib/accountInForce';
import { useAppAlert } from '#/lib/appAlert';
import { NoAnswer } from '#/lib/insist';
import { storyPosting } from '#/lib/posting/storyPosting';
import { emitServerBack } from '#/lib/serverBack';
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

test('the alert of a story that turns out to be posted goes; so does that of one whose author leaves', async () => {
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'ann' } } } as never);
  accountInForce.set('ann');
  tokenInForce.set('token');
  const alert = () => renderToStaticMarkup(createElement(() => useAppAlert()?.title));
  vi.spyOn(social, 'postSent').mockResolvedValue({ sent: { kind: 'story', id: 's1' } });
  const words = { background: 'sunset', media_fit: null, overlays: null };
  for (const leaves of [true, false]) {
    vi.spyOn(social, 'createStory').mockRejectedValueOnce(new NoAnswer('slow')).mockResolvedValue({});
    const stop = followStoryPosting(core);
    storyPosting.start({ token: 'token', story: { ...words, kind: 'audio', refMediaId: 'm1' } });
    await vi.waitFor(() => expect(alert()).toBe('Story not posted'));
    if (leaves) stop();
    else emitServerBack();
    await vi.waitFor(() => expect(alert()).toBe(''));
    expect(storyPosting.get()?.error).toBe(leaves ? 'slow' : undefined);
    storyPosting.clear();
  }
});
