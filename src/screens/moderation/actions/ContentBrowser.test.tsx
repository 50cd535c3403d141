// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ContentBrowser } from './ContentBrowser';
import type { AdminActions } from './useAdminActions';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('../admin/AdminMedia', () => ({
  AdminMedia: ({ item }: { item: { id: string } }) => <i>{item.id}</i>,
}));

test('of hundreds of posts a few come at a time, and those looked through so far stay when one is removed', () => {
  const post = (id: string) => ({ id, caption: '', media_id: id });
  const posts = Array.from({ length: 70 }, (_, index) => post(`${index}`));
  const overview = {
    reports_against: 0,
    note: null,
    stories: [post('story')],
    posts,
    moments: [],
    comments: [],
  };
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  const show = (now: object | null) => {
    const actions = { overview: now, error: '', loadOverview: async () => undefined };
    act(() => root.render(<ContentBrowser actions={actions as unknown as AdminActions} />));
  };
  const count = () => page.querySelectorAll('i').length;
  const more = () => page.querySelector<HTMLElement>('[aria-label="Show more: Voice posts"]');

  show(overview);
  expect(count()).toBe(31);
  act(() => more()!.click());
  expect(count()).toBe(61);
  show(null);
  show({ ...overview, posts: posts.slice(1) });
  expect(count()).toBe(61);
  act(() => more()!.click());
  expect([count(), more()]).toEqual([70, null]);
});
