import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import { accountInForce, tokenInForce } from '#/lib/accountInForce';
import { dismissAppAlert, useAppAlert } from '#/lib/appAlert';
import { NoAnswer } from '#/lib/insist';
import { storyPosting } from '#/lib/posting/storyPosting';
import { clearVisualPost, getVisualPosting, startVisualPost } from '#/lib/posting/visualPosting';
import { emitServerBack } from '#/lib/serverBack';
import { useToast } from '#/lib/toastBus';
import { holdPage } from '#/lib/unsavedWork';
import { social } from '#/social';
import { change, createShellCore } from './core';
import { followMomentPosting, followStoryPosting, shareToStory } from './create';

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

const alert = () => renderToStaticMarkup(createElement(() => useAppAlert()?.title));
const toast = () => renderToStaticMarkup(createElement(() => useToast()?.text));

test('a story that turns out to be posted is told to be out, in place of its alert, which also goes when its author leaves', async () => {
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'ann' } } } as never);
  accountInForce.set('ann');
  tokenInForce.set('token');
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
    expect(toast()).toBe(leaves ? '' : 'Story posted');
    expect(storyPosting.get()?.error).toBe(leaves ? 'slow' : undefined);
    storyPosting.clear();
  }
});

test('a Moment that fails is told of where its author is, unless they see its card', async () => {
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'ann' } } } as never);
  accountInForce.set('ann');
  const stop = followMomentPosting(core);
  for (const tab of ['feeds', 'home'] as const) {
    change(core, { tab });
    startVisualPost({
      token: 'token',
      asset: { uri: 'gone:photo', type: 'image' } as never,
      kind: 'image',
      caption: 'Lake',
      tags: [],
      duration_s: 0,
    });
    await vi.waitFor(() => expect(getVisualPosting()?.error).toBeTruthy());
    expect(alert()).toBe(tab === 'feeds' ? '' : 'Moment not posted');
  }
  // Over another account's app it would try nothing again.
  stop();
  expect(alert()).toBe('');
  clearVisualPost();
});

test('what waits in a composer gives way to a shared post only when its author says so', () => {
  const core = createShellCore({ session: { token: 'token', user: { user_id: 'ann' } } } as never);
  change(core, { createFlow: 'newpost' });
  const letGo = holdPage(true);
  shareToStory(core, { post_id: 'p1' } as never);
  expect(core.state.get().createFlow).toBe('newpost');
  expect(alert()).toBe('Add to your story?');
  dismissAppAlert();
  letGo();
  // A recording that waits in a chat stays there.
  holdPage();
  shareToStory(core, { post_id: 'p1' } as never);
  expect(core.state.get().createFlow).toBe('story');
});
