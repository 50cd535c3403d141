// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { emitServerBack } from '#/lib/serverBack';
import { emitNewStoryEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';
import { useStoryRingStatus } from './useStoryRingStatus';

vi.mock('#/social', () => ({ social: { storyRingStatus: vi.fn() } }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const ask = vi.mocked(social.storyRingStatus);
let root: Root;
let page: HTMLElement;

beforeEach(() => {
  ask.mockReset();
  ask.mockResolvedValue({ status: {} });
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => act(() => root.unmount()));

function Rings({ token, ids }: { token: string; ids: (string | null)[] }) {
  return [...useStoryRingStatus(token, ids)]
    .map(([id, { seen }]) => `${id}:${seen ? 'seen' : 'new'}`)
    .join(' ');
}
const draw = (token: string, ids: (string | null)[]) =>
  act(async () => root.render(<Rings token={token} ids={ids} />));

test('asks once for the same people, again for others and when a story appears', async () => {
  ask.mockResolvedValue({ status: { u1: { has_story: true, seen: false } } });
  await draw('token one', ['u1', 'u2']);
  await draw('token one', ['u1', null, 'u2']);
  expect(ask).toHaveBeenCalledExactlyOnceWith('token one', ['u1', 'u2']);
  expect(page.textContent).toBe('u1:new');

  await draw('token one', ['u2', 'u1']);
  expect(ask).toHaveBeenCalledTimes(2);
  ask.mockResolvedValue({ status: { u1: { has_story: true, seen: true } } });
  await act(async () => emitNewStoryEvent());
  expect(page.textContent).toBe('u1:seen');
});

test('asks nothing without a token or without people, and shows what is known when the server fails', async () => {
  await draw('', ['u1']);
  await draw('token two', [null, '']);
  expect(ask).not.toHaveBeenCalled();

  ask.mockRejectedValue(new Error('offline'));
  await draw('token one', ['u1']);
  expect(page.textContent).toBe('u1:seen');
  await draw('another account', ['u1']);
  expect(page.textContent).toBe('');
});

test('asks again once the server is back, unless it has answered', async () => {
  ask.mockRejectedValueOnce(new Error('offline'));
  await draw('token three', ['u3']);
  ask.mockResolvedValue({ status: { u3: { has_story: true, seen: false } } });
  await act(async () => emitServerBack());
  expect(page.textContent).toBe('u3:new');
  await act(async () => emitServerBack());
  expect(ask).toHaveBeenCalledTimes(2);
});

test('avatars that are drawn together ask together, also when a story appears', async () => {
  const row = ['u4', 'u5', 'u4'].map((id, at) => <Rings key={at} token="token four" ids={[id]} />);
  await act(async () => root.render(row));
  expect(ask).toHaveBeenCalledExactlyOnceWith('token four', ['u4', 'u5']);
  ask.mockResolvedValue({ status: { u5: { has_story: true, seen: false } } });
  await act(async () => emitNewStoryEvent());
  expect(ask).toHaveBeenCalledTimes(2);
  expect(page.textContent).toBe('u5:new');
});
