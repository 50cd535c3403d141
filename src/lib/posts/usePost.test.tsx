// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NoAnswer } from '../insist';
import { emitServerBack } from '../serverBack';
import type { MarkedPost } from './marks';
import { usePost } from './usePost';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const record: MarkedPost = { id: 'p1', liked: false, saved: false, comments: 0, shares: 0, views: 0 };
const load = vi.fn<(token: string, id: string) => Promise<MarkedPost>>();
let root: Root;
let page: HTMLElement;
beforeEach(() => {
  load.mockReset();
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => act(() => root.unmount()));

function Post() {
  const { post, missing } = usePost(load, 'token', 'p1');
  return post?.id ?? missing;
}

test('a post that the server was not reached for is not called gone, and comes once it is back', async () => {
  load.mockRejectedValueOnce(new NoAnswer('offline')).mockResolvedValueOnce(record);
  await act(async () => root.render(<Post />));
  expect(page.textContent).toBe('unreached');
  await act(async () => emitServerBack());
  expect(page.textContent).toBe('p1');
});

test('a post that the server refuses is gone', async () => {
  load.mockRejectedValueOnce(new Error('No such post'));
  await act(async () => root.render(<Post />));
  expect(page.textContent).toBe('gone');
});
