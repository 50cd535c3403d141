// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import type { CustomFeed } from '#/contract/feeds';
import { leadElsewhere } from '#/lib/overlayCount';
import { FeedMenu } from './FeedMenu';

vi.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('the menu of a feed doesn’t come back over the page that its user is led to while they rename it', async () => {
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  const kitchen = { id: 'kitchen', name: 'Kitchen', genres: ['food'] } as CustomFeed;
  function Feeds() {
    const [feed, setFeed] = useState<CustomFeed | null>(kitchen);
    const nothing = () => undefined;
    const menu = { onClose: () => setFeed(null), onRename: nothing, onGenres: nothing, onDelete: nothing };
    return <FeedMenu feed={feed} {...menu} />;
  }
  await act(async () => root.render(<OverlayHost>{<Feeds />}</OverlayHost>));
  const open = () => Array.from(page.querySelectorAll('[aria-modal=true]'), ({ textContent }) => textContent);
  expect(open()).toEqual([expect.stringContaining('Edit topics')]);
  const rename = Array.from(page.querySelectorAll('button')).find((it) => it.textContent === 'Rename');
  await act(async () => rename?.click());
  expect(open()).toEqual([expect.stringContaining('Rename feed')]);
  await act(async () => leadElsewhere());
  expect(open()).toEqual([]);
  await act(async () => root.unmount());
});
