// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { toPostView } from '#/api/postView';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import type { VoicePostRecord } from '#/contract/voice';
import { leadElsewhere } from '#/lib/overlayCount';
import { type CardSheet, CardSheets } from './CardSheets';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('../../analytics/AnalyticsScreen', () => ({ AnalyticsScreen: () => null }));
vi.mock('../../comments/CommentsScreen', () => ({ CommentsScreen: () => null }));
vi.mock('../../moderation/ReportScreen', () => ({ ReportScreen: () => null }));
vi.mock('../../sharing/ShareScreen', () => ({ ShareScreen: () => null }));
vi.mock('../playlist/AddToPlaylistSheet', () => ({ AddToPlaylistSheet: () => null }));

test('a voice’s menu doesn’t stay over the page that its author is led to while they are asked about deleting it', async () => {
  const record = { id: 'p', author: { username: 'ana' }, media_id: '', topic: '', created_at: 0, mine: true };
  const post = toPostView(record as VoicePostRecord);
  function Card() {
    const [sheet, setSheet] = useState<CardSheet | null>('menu');
    const nothing = { onOpenUser: vi.fn(), onSpeed: vi.fn(), onDelete: vi.fn(), actions: {} as never };
    const anchor = { current: null };
    return (
      <CardSheets {...{ post, sheet, anchor, ...nothing }} token="t" me="ana" speed={1} onSheet={setSheet} />
    );
  }
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<OverlayHost>{<Card />}</OverlayHost>));
  const press = (name: string) =>
    act(async () => {
      Array.from(page.querySelectorAll('button'))
        .find((it) => it.textContent === name)!
        .click();
    });
  const open = () => page.querySelectorAll('[aria-modal=true]').length;
  await press('Delete post');
  expect(open()).toBe(2);
  await press('Cancel');
  expect(open()).toBe(1);
  await press('Delete post');
  await act(async () => leadElsewhere());
  expect(open()).toBe(0);
});
