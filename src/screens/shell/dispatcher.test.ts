import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { toPostView } from '#/api/postView';
import type { DmMessageEvent, PollEvent } from '#/contract/events';
import type { Named, UserSummary } from '#/contract/user';
import { askedNow } from '#/lib/asked';
import { onIncomingDm } from '#/lib/chat/incomingBus';
import { onTypingStop } from '#/lib/chat/liveSignals';
import { onOpenGroup } from '#/lib/chat/openGroup';
import { groupThreadKey, threadKey } from '#/lib/chat/threadCache';
import { followingNow, setFollowingFor } from '#/lib/followStore';
import { leadElsewhere } from '#/lib/overlayCount';
import { dropPostsOf, type MarkedPost } from '#/lib/posts/marks';
import { onPostDeleted } from '#/lib/posts/postEvents';
import { createPostList, type ListState, NO_POSTS } from '#/lib/posts/postList';
import { shellSlots, type NotificationInput } from '#/lib/shellSlots';
import { createStore } from '#/lib/store';
import { social } from '#/social';
import { onBanner, type BannerItem } from './banners';
import { begin, change, createShellCore, type ShellCore } from './core';
import { dispatchPollEvent } from './dispatcher';
import { routeNotification, takeTaps } from './notificationRouter';

const keyboard = vi.hoisted(() => ({ isUp: false }));
vi.mock('#/lib/overlayCount', { spy: true });
vi.mock('#/platform/keyboard', () => ({ hideKeyboard: () => (keyboard.isUp = false) }));

const bodil = { user_id: 'u2', username: 'bodil', name: 'Bodil', avatar_kind: null, avatar_ref: null };

let core: ShellCore;
let banners: BannerItem[];
let heard: string[];
const at = () => core.state.get();

beforeEach(() => {
  vi.useFakeTimers();
  vi.restoreAllMocks();
  const user = { user_id: 'u1', username: 'anna' };
  core = createShellCore({ session: { token: 'token', user } } as never);
  banners = [];
  heard = [];
  const ends = [
    begin(core),
    onBanner((banner) => banners.push(banner)),
    onIncomingDm(({ message }) => heard.push(message.id)),
    onTypingStop((userId, immediate) => heard.push(`${userId} stopped${immediate ? ' at once' : ''}`)),
  ];
  vi.spyOn(social, 'dmPeek').mockRejectedValue(new Error('away'));
  vi.spyOn(social, 'groupOpen').mockRejectedValue(new Error('away'));
  return () => {
    ends.forEach((end) => end());
    vi.useRealTimers();
  };
});

const dm = (fields: Partial<DmMessageEvent> = {}) =>
  ({
    type: 'dm',
    thread_id: 't1',
    from: 'u2',
    kind: 'text',
    sender: bodil,
    message: { id: 'm1', from: 'them', kind: 'text', text: 'Hi' },
    muted: false,
    ...fields,
  }) as PollEvent;

describe('a message that arrives', () => {
  test.each([
    ['from somebody else', {}, ['u2 stopped at once', 'm1'], ['Sent a message']],
    ['in a muted chat', { muted: true }, ['u2 stopped at once', 'm1'], []],
    ['about a call', { kind: 'call' as const }, ['u2 stopped at once', 'm1'], []],
    ['sent by oneself on another phone', { from: 'u1' }, [], []],
    ['without a sender', { from: undefined }, [], []],
  ])('%s', async (_, fields, signals, told) => {
    await dispatchPollEvent(core, dm(fields));
    expect(heard).toEqual(signals);
    expect(banners.map(({ body }) => body)).toEqual(told);
  });

  test('is not announced in its own open chat; elsewhere its banner opens the chat above all, without the keyboard', async () => {
    change(core, { convo: { thread_id: 't1', user: bodil } });
    await dispatchPollEvent(core, dm());
    expect(banners).toEqual([]);
    change(core, { convo: null, nav: 'settings', profileUser: { username: 'carl' } });
    await dispatchPollEvent(core, dm());
    keyboard.isUp = true;
    banners[0]?.onPress?.();
    expect(keyboard.isUp).toBe(false);
    expect(at()).toMatchObject({ convo: { thread_id: 't1', user: bodil }, nav: null, profileUser: null });
  });
});

test('stories, presence settings and unknown events', async () => {
  await dispatchPollEvent(core, { type: 'story_new' });
  await dispatchPollEvent(core, { type: 'presence', user_id: 'u2', online: true, last_seen: null });
  expect(core.refresh.get()).toMatchObject({ storyRefreshKey: 1, messagesRefreshKey: 0 });
  const changed = { type: 'presence', user_id: 'u2', online: false, last_seen: 5, settings: true } as const;
  await dispatchPollEvent(core, changed);
  await dispatchPollEvent(core, { type: 'toString' } as never);
  expect(core.refresh.get().messagesRefreshKey).toBe(1);
});

test('a new name is taken over: by the session on the other phones of an account, by posts and whom one follows', async () => {
  const onSessionChange = vi.fn();
  core.host = { ...core.host, onSessionChange };
  const record = { author: bodil, liked: false, saved: false, comments: 0, shares: 0, views: 0 };
  const posts: MarkedPost[] = [{ ...record, id: 'p1' }, toPostView({ ...record, id: 'p2' } as never)];
  const state = createStore<ListState<MarkedPost>>(NO_POSTS);
  const ask = async () => ({ posts, more: false });
  const list = createPostList({ state, token: () => 'token', ask });
  await list.load();
  setFollowingFor('u2', true);

  const user = { ...bodil, username: 'bo', name: 'Bo', ring: 'neon' } as UserSummary;
  await dispatchPollEvent(core, { type: 'person', user });
  expect(state.get().posts).toMatchObject([
    { author: user, handle: 'bo' },
    { handle: 'bo', authorName: 'Bo', authorRing: 'neon', people: ['Bo'] },
  ]);
  expect(followingNow('u2')).toBe(true);
  const { posts: held } = state.get();
  const gone: string[] = [];
  onTestFinished(onPostDeleted((id) => gone.push(id)));
  dropPostsOf('u2', askedNow());
  expect(gone).toEqual(['p1', 'p2']);

  expect(onSessionChange).not.toHaveBeenCalled();
  const me = { ...user, user_id: 'u1', username: 'ann' };
  const early = askedNow();
  await dispatchPollEvent(core, { type: 'person', user: me });
  // What was asked for before that is answered late.
  await dispatchPollEvent(core, { type: 'person', user: { ...me, username: 'anna' } }, early);
  expect(core.host.session.user).toMatchObject({ user_id: 'u1', username: 'ann' });
  expect(state.get().posts).toBe(held);
  list.dispose();
});

describe('a tapped notification leads to', () => {
  const go = async (input: NotificationInput) => {
    change(core, { tab: 'profile', nav: 'settings', convo: { thread_id: null, user: bodil } });
    routeNotification(core, input);
    await vi.advanceTimersByTimeAsync(1600);
  };

  test.each([
    ['before the page listens', 500],
    ['once, also when its user has left it at once', 0],
  ])('the group’s chat, asked for %s', async (_, listensAfter) => {
    const asked: string[] = [];
    let stop = () => undefined as void;
    setTimeout(() => (stop = onOpenGroup(({ group_id }) => asked.push(group_id))), listensAfter);
    await go({ type: 'group', group_id: 'g1', name: 'Trip' });
    stop();
    expect(asked).toEqual(['g1']);
    expect(at()).toMatchObject({ nav: 'messages', convo: null });
  });

  test('the conversation, with the pushed message told to it as it opens', async () => {
    const message = { id: 'm9', from: 'them', kind: 'text', text: 'Hi' } as never;
    await go({ type: 'dm', username: 'bodil', from: 'u2', message, thread_id: 't1' });
    expect(at()).toMatchObject({ convo: { thread_id: 't1', user: { username: 'bodil' } }, nav: null });
    expect(heard).toEqual(['m9', 'm9', 'm9']);
  });

  test.each<[string, NotificationInput, string[]]>([
    ['a chat of two', { type: 'dm', username: 'bodil', from: 'u2' }, [threadKey('token', 'u2')]],
    ['a group', { type: 'group', group_id: 'g1' }, [groupThreadKey('token', 'g1')]],
    ['a person', { type: 'follow', actor: 'bodil' }, []],
  ])('%s, and away from all other chats that are open', async (_, input, stay) => {
    await go(input);
    const [staysOpen] = vi.mocked(leadElsewhere).mock.lastCall!;
    const chats = [threadKey('token', 'u2'), threadKey('token', 'u3'), groupThreadKey('token', 'g1')];
    expect(chats.filter((chat) => staysOpen!(chat))).toEqual(stay);
  });

  test('only what was tapped last, over every page that was open', async () => {
    change(core, { nav: 'settings', settingsPage: 'security' });
    // Older servers told the name alone: whose it is by now must be asked for first.
    vi.mocked(social.dmPeek).mockImplementation(
      async (_, whom) => ({ user: { ...(whom as Named), user_id: 'u3' } }) as never,
    );
    routeNotification(core, { type: 'dm', username: 'bodil', from: 'u2' });
    routeNotification(core, { type: 'dm', username: 'carl' });
    await vi.advanceTimersByTimeAsync(1600);
    const open = {
      convo: { user: { user_id: 'u3', username: 'carl' } },
      nav: null,
      settingsPage: null,
    };
    expect(at()).toMatchObject(open);

    const asked: string[] = [];
    const stop = onOpenGroup(({ group_id }) => asked.push(group_id));
    routeNotification(core, { type: 'group', group_id: 'g1' });
    await vi.advanceTimersByTimeAsync(500);
    routeNotification(core, { type: 'group', group_id: 'g2' });
    await vi.advanceTimersByTimeAsync(500);
    change(core, { nav: null });
    await vi.advanceTimersByTimeAsync(1600);
    stop();
    expect(asked).toEqual(['g1', 'g2']);
  });

  test('the notifications page with the post, again at each tap', async () => {
    const like = { type: 'like', target: 'voice', post_id: 'p1', actor: 'bodil' } as const;
    await go(like);
    const first = at().launch;
    expect(at().nav).toBe('notifications');
    expect(first?.n).toMatchObject({ target: 'voice', post_id: 'p1', actor: { username: 'bodil' } });
    await go(like);
    expect(at().launch?.k).not.toBe(first?.k);
  });

  test('its page when it waited for a shell, also for one that is soon built anew', async () => {
    shellSlots.pendingNotification = { type: 'follow', to: 'u1', actor: 'bodil' };
    const end = takeTaps(core);
    await vi.advanceTimersByTimeAsync(500);
    end();
    await vi.advanceTimersByTimeAsync(1000);
    expect(at().profileUser).toBeNull();
    const endNext = takeTaps(core);
    await vi.advanceTimersByTimeAsync(1000);
    endNext();
    expect(at().profileUser).toMatchObject({ username: 'bodil' });
    expect(shellSlots.pendingNotification).toBeNull();
  });

  test.each([
    ['the own stories', { items: [{ id: 's1' }], author: bodil }, { storyViewer: { mine: true }, nav: null }],
    ['the liker when there are none', null, { storyViewer: null, profileUser: { username: 'bodil' } }],
  ])('%s', async (_, group, place) => {
    vi.spyOn(social, 'storyOfUser').mockResolvedValue({ group } as never);
    await go({ type: 'story_like', target: 'story', actor: bodil as UserSummary });
    expect(at()).toMatchObject(place);
  });

  test('no stories that come when their author has gone elsewhere', async () => {
    let answer = (_: unknown) => {};
    vi.spyOn(social, 'storyOfUser').mockReturnValue(new Promise((resolve) => (answer = resolve as never)));
    await go({ type: 'story_like', target: 'story', actor: bodil as UserSummary });
    change(core, { nav: 'messages' });
    answer({ group: { items: [{ id: 's1' }], author: bodil } });
    await vi.advanceTimersByTimeAsync(500);
    expect(at()).toMatchObject({ nav: 'messages', storyViewer: null });
  });

  test.each([
    [
      'the follower',
      { type: 'follow', actor: 'bodil' },
      { profileUser: { username: 'bodil' }, nav: null, convo: null },
    ],
    ['the notifications page for a notice from the app', { type: 'removed' }, { nav: 'notifications' }],
  ] as const)('%s', async (_, input, place) => {
    await go(input);
    expect(at()).toMatchObject(place);
  });
});
