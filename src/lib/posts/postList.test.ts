import { expect, test, vi } from 'vitest';
import { tellNewLook } from '../newLooks';
import { emitServerBack } from '../serverBack';
import { createStore } from '../store';
import type { MarkedPost } from './marks';
import { notifyPostReturned } from './postEvents';
import { createPostList, type ListState, NO_POSTS, type Page, type PageAsk } from './postList';

const posts = (letters: string): MarkedPost[] =>
  Array.from(letters, (id) => ({ id, liked: false, saved: false, comments: 0, shares: 0, views: 0 }));

function listOf(pages: (Page<MarkedPost> | null)[]) {
  const asks: PageAsk[] = [];
  let held: Promise<void> | undefined;
  const state = createStore<ListState<MarkedPost>>(NO_POSTS);
  const list = createPostList<MarkedPost, ListState<MarkedPost>>({
    state,
    token: () => 'token',
    endsOnRepeats: true,
    async ask(page) {
      asks.push(page);
      const answer = pages.shift();
      const wait = held;
      held = undefined;
      await wait;
      if (!answer) throw new Error('offline');
      return answer;
    },
  });
  const shown = () =>
    state
      .get()
      .posts?.map(({ id }) => id)
      .join('');
  /** The next answer comes only when the returned function is called. */
  function hold() {
    let goOn = () => {};
    held = new Promise((resolve) => (goOn = resolve));
    return goOn;
  }
  return { list, state, asks, shown, hold };
}

test('pages follow by their cursor, and a page without anything new is the last', async () => {
  const { list, state, asks, shown } = listOf([
    { posts: posts('ab'), more: true, next: '7' },
    null,
    { posts: posts('bc'), more: true, next: '5' },
    { posts: posts('ca'), more: true, next: '3' },
  ]);
  await list.load();
  for (let page = 0; page < 5; page += 1) await list.loadMore();
  expect(asks.map(({ before }) => before)).toEqual([null, '7', '7', '5']);
  expect(shown()).toBe('abc');
  expect(state.get().more).toBe(false);
});

test('what was taken out stays away, what was just published stands first and once', async () => {
  const { list, shown } = listOf([
    { posts: posts('abc'), more: true },
    { posts: posts('bnd'), more: true },
    { posts: posts('nabc'), more: true },
  ]);
  await list.load();
  list.remove('b');
  list.addFirst(posts('n')[0]!);
  await list.loadMore();
  expect(shown()).toBe('nacd');
  await list.load();
  expect(shown()).toBe('nac');
});

test('what was published stays through a first page that was asked for before it', async () => {
  const { list, asks, shown, hold } = listOf([
    { posts: posts('ab'), more: true },
    { posts: posts('cab'), more: true },
    { posts: posts('cab'), more: true },
  ]);
  await list.load();
  const answer = hold();
  const loading = list.load();
  await vi.waitFor(() => expect(asks).toHaveLength(2));
  list.addFirst(posts('n')[0]!);
  answer();
  await loading;
  expect(shown()).toBe('ncab');
  await list.load();
  expect(shown()).toBe('cab');
});

test('a first page that comes after one asked for later takes nothing from it', async () => {
  const { list, asks, shown, hold } = listOf([
    { posts: posts('ab'), more: true },
    { posts: posts('cd'), more: true },
  ]);
  const answer = hold();
  const late = list.load();
  await vi.waitFor(() => expect(asks).toHaveLength(1));
  await list.load();
  answer();
  await late;
  expect(shown()).toBe('cd');
});

test('posts of somebody who was unblocked come with the next page', async () => {
  const { list, asks, shown } = listOf([
    { posts: posts('abc'), more: true },
    { posts: posts('bd'), more: true },
  ]);
  await list.load();
  list.remove('b');
  notifyPostReturned('b');
  await list.loadMore();
  expect(asks[1]?.exclude).toEqual(['a', 'c']);
  expect(shown()).toBe('acbd');
});

test('a page asked for before its author took another name has the new one', async () => {
  const who = { user_id: 'u', name: 'Mara', avatar_kind: null, avatar_ref: null, ring: null };
  const post = { ...posts('a')[0]!, author: { ...who, username: 'mara' } };
  const { list, state, hold } = listOf([{ posts: [post], more: true }]);
  const answer = hold();
  const loading = list.load();
  await new Promise((resolve) => setTimeout(resolve, 0));
  tellNewLook({ ...who, username: 'mara.k' });
  answer();
  await loading;
  expect(state.get().posts).toMatchObject([{ author: { username: 'mara.k' }, handle: 'mara.k' }]);
});

test('a list that never came says so; one that came once stays through a failure', async () => {
  const { list, state, shown } = listOf([null, { posts: posts('a'), more: false }, null]);
  expect(await list.load()).toBe(false);
  expect(state.get()).toMatchObject({ posts: [], missed: true });
  expect(await list.load()).toBe(true);
  expect(await list.load()).toBe(false);
  expect(shown()).toBe('a');
  expect(state.get().missed).toBe(false);
});

test('a list that couldn’t be loaded again after another feed says so, and comes once the server is back', async () => {
  const { list, state, shown } = listOf([
    { posts: posts('a'), more: false },
    null,
    null,
    { posts: posts('b'), more: false },
  ]);
  await list.load();
  state.set(NO_POSTS);
  await list.load();
  await list.load();
  expect(state.get()).toMatchObject({ posts: [], missed: true });
  emitServerBack();
  await vi.waitFor(() => expect(shown()).toBe('b'), 15_000);
});

test('a further page that the list was loaded anew before is not mixed into it', async () => {
  const { list, asks, shown, hold } = listOf([
    { posts: posts('abc'), more: true, next: '3' },
    { posts: posts('gh'), more: true, next: '1' },
    { posts: posts('nab'), more: true, next: '4' },
    { posts: posts('cd'), more: true, next: '2' },
  ]);
  await list.load();
  const goOn = hold();
  const late = list.loadMore();
  await list.load();
  goOn();
  await late;
  expect(shown()).toBe('nab');
  await list.loadMore();
  expect(asks.at(-1)?.before).toBe('4');
  expect(shown()).toBe('nabcd');
});
