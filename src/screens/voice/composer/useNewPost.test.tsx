// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { accountInForce, tokenInForce } from '#/lib/accountInForce';
import { Alert, dismissAppAlert, useAppAlert } from '#/lib/appAlert';
import { NoAnswer } from '#/lib/insist';
import { forgetPosts, hasUnfinishedPosts } from '#/lib/posting/publication';
import { unsharedVoices } from '#/lib/posting/unsharedVoices';
import { voiceProcessing } from '#/lib/posting/voicePosting';
import { emitServerBack } from '#/lib/serverBack';
import { createStore } from '#/lib/store';
import { showToast, useToast } from '#/lib/toastBus';
import type { TakeEngine } from '#/lib/voice/take';
import { holdPage, isMaking } from '#/lib/unsavedWork';
import { useNewPost } from './useNewPost';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
const wire = vi.hoisted(() => ({
  uploadMedia: vi.fn(),
  createPost: vi.fn(),
  takeBack: vi.fn(),
  postSent: vi.fn(),
}));
vi.mock('#/media', () => ({ uploadMedia: wire.uploadMedia }));
vi.mock('#/social', () => ({ social: wire }));
const take = { uri: 'blob:take', mimeType: 'audio/mp4' };
vi.mock('#/lib/voice/useTake', () => ({ useTake: () => engine }));
const engine = {
  state: createStore({ phase: 'take', seconds: 5, take, shape: null, message: '' }),
  preview: { stop: async () => undefined },
  send: (upload: (file: typeof take) => unknown) => upload(take),
  say: () => undefined,
} as unknown as TakeEngine;

/** The composer, beneath the app's alerts. */
function openComposer() {
  const page: {
    now?: ReturnType<typeof useNewPost>;
    alert?: ReturnType<typeof useAppAlert>;
    toast?: ReturnType<typeof useToast>;
  } = {};
  function Composer() {
    page.now = useNewPost({ token: 'token', onClose: vi.fn(), onPosted: vi.fn() });
    return null;
  }
  function Alerts() {
    page.alert = useAppAlert();
    page.toast = useToast();
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const draw = (open: boolean) =>
    act(() =>
      root.render(
        <>
          {open && <Composer />}
          <Alerts />
        </>,
      ),
    );
  draw(true);
  act(() => page.now!.setText({ caption: 'Hello', tags: [], draft: '' }));
  onTestFinished(() => act(() => root.unmount()));
  return {
    page,
    close: () => draw(false),
    share: () => act(async () => void page.now!.share()),
    answer: (text: string) =>
      act(async () => {
        const { onPress } = page.alert!.buttons.find((button) => button.text === text)!;
        dismissAppAlert();
        onPress?.();
      }),
  };
}

const lost = new NoAnswer('The connection is slow');

beforeEach(() => {
  dismissAppAlert();
  accountInForce.set('ann');
  tokenInForce.set('token');
  wire.uploadMedia.mockReset().mockResolvedValue({ media_id: 'm1' });
  wire.createPost.mockReset().mockResolvedValue({ id: 'p1' });
  wire.takeBack.mockReset().mockResolvedValue({});
});

test('a voice that fails to go up after its page has gone can be shared again', async () => {
  const { page, close, share, answer } = openComposer();
  let fail = (_: Error) => {};
  wire.uploadMedia.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  await share();
  close();
  expect(hasUnfinishedPosts('ann')).toBe(true);
  await act(async () => fail(new Error('No connection')));
  expect(page.alert).toMatchObject({ title: 'Voice post not shared', message: 'No connection' });

  await answer('Try again');
  const post = expect.objectContaining({ caption: 'Hello', audio_ref: 'm1', duration_s: 5 });
  expect(wire.createPost).toHaveBeenCalledExactlyOnceWith('token', post);
  expect(hasUnfinishedPosts('ann')).toBe(false);
  expect(voiceProcessing.get()).toMatchObject({ id: 'p1', done: false });
});

test.each([
  ['its author has a newer session', 'ann', 'a newer token', 'Voice post shared'],
  ['another account is in force, which hears nothing of it', 'bo', 'token', undefined],
])('a failed voice goes out for its author when %s', async (_, inForce, expected, told) => {
  showToast('', 0);
  const { page, close, share } = openComposer();
  let fail = (__: Error) => {};
  wire.uploadMedia.mockReturnValueOnce(new Promise((__, reject) => (fail = reject)));
  await share();
  close();
  await act(async () => fail(new Error('Session expired. Log in again.')));
  act(() => accountInForce.set(inForce));
  tokenInForce.set('a newer token');
  await act(async () => unsharedVoices.get()[0]!.answer(true));
  expect(wire.uploadMedia).toHaveBeenLastCalledWith(expected, expect.anything());
  expect(wire.createPost).toHaveBeenCalledExactlyOnceWith(expected, expect.anything());
  expect(page.toast?.text || undefined).toBe(told);
});

test('the question about a failed voice is for its author alone: it waits while another account is in force', async () => {
  const { page, close, share, answer } = openComposer();
  let fail = (_: Error) => {};
  wire.uploadMedia.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  await share();
  close();
  act(() => accountInForce.set('bo'));
  await act(async () => fail(new Error('No connection')));
  const asked = (inForce: string) => {
    act(() => accountInForce.set(inForce));
    return page.alert?.title;
  };
  const title = 'Voice post not shared';
  expect(['bo', 'ann', 'bo', 'ann'].map(asked)).toEqual([undefined, title, undefined, title]);
  await answer('Not now');
  expect(['bo', 'ann'].map(asked)).toEqual([undefined, undefined]);
  await act(async () => unsharedVoices.get()[0]!.answer(false));
});

test('a change of accounts takes nothing from a voice that is being shared, only from one that came back', async () => {
  // As the recorder does for its take.
  onTestFinished(holdPage());
  let fail = (_: Error) => {};
  wire.uploadMedia.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const { share } = openComposer();
  expect(isMaking()).toBe(true);
  await share();
  expect(isMaking()).toBe(false);
  await act(async () => fail(new Error('No connection')));
  expect(isMaking()).toBe(true);
});

test.each([
  ['shared', true],
  ['given up', false],
])('a failed voice whose question another alert replaces is %s from its author’s home', async (_, again) => {
  const { close, share } = openComposer();
  let fail = (__: Error) => {};
  wire.createPost.mockReturnValueOnce(new Promise((__, reject) => (fail = reject)));
  await share();
  close();
  await act(async () => fail(lost));
  act(() => Alert.alert('Something else'));
  expect(unsharedVoices.get()).toMatchObject([{ owner: 'ann', error: lost.message }]);

  await act(async () => unsharedVoices.get()[0]!.answer(again));
  expect(unsharedVoices.get()).toEqual([]);
  if (!again) return expectTakenBack();
  const [first, second] = wire.createPost.mock.calls.map(([, post]) => post as { client_id: string });
  expect(second).toEqual(first);
  expect(hasUnfinishedPosts('ann')).toBe(false);
});

type Composer = ReturnType<typeof openComposer>;
test.each<[string, (composer: Composer) => unknown]>([
  ['leaving', ({ page }) => act(() => page.now!.leave())],
  ['another recording', ({ page }) => act(() => page.now!.giveUp())],
  [
    'a switch to another account',
    ({ close }) => {
      accountInForce.set('bo');
      tokenInForce.set('token of bo');
      close();
    },
  ],
  ['a log-out', () => forgetPosts('ann')],
])('a voice that may have been published is taken back by %s', async (_, end) => {
  wire.createPost.mockRejectedValueOnce(lost);
  const composer = openComposer();
  await composer.share();
  expect(wire.takeBack).not.toHaveBeenCalled();
  end(composer);
  await expectTakenBack();
});

test('a voice whose page has gone is taken back by a log-out', async () => {
  let fail = (_: Error) => {};
  wire.createPost.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const { page, close, share } = openComposer();
  await share();
  close();
  forgetPosts('ann');
  await act(async () => fail(lost));
  expect(page.alert).toBeNull();
  await expectTakenBack();
});

test('“Not now” leaves a failed voice on its author’s home; once the server says that it is out, nothing asks about it', async () => {
  for (const answers of [['Not now'], []]) {
    let fail = (_: Error) => {};
    wire.createPost.mockClear().mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
    const { page, close, share, answer } = openComposer();
    await share();
    close();
    await act(async () => fail(lost));
    expect(page.alert?.title).toBe('Voice post not shared');
    for (const text of answers) await answer(text);
    expect(unsharedVoices.get()).toMatchObject([{ owner: 'ann', error: lost.message }]);

    wire.postSent.mockResolvedValueOnce({ sent: null }).mockResolvedValue({ sent: { id: 'p1' } });
    await act(async () => emitServerBack());
    expect(unsharedVoices.get()).toHaveLength(1);
    await act(async () => emitServerBack());
    expect([unsharedVoices.get(), page.alert, hasUnfinishedPosts('ann')]).toEqual([[], null, false]);
    const [first, second] = wire.createPost.mock.calls.map(([, post]) => post as { client_id: string });
    expect(second).toEqual(first);
    expect(wire.takeBack).not.toHaveBeenCalled();
  }
});

async function expectTakenBack() {
  const { client_id } = wire.createPost.mock.calls[0]![1] as { client_id: string };
  await vi.waitFor(() => expect(wire.takeBack).toHaveBeenCalledExactlyOnceWith('token', client_id));
  expect(hasUnfinishedPosts('ann')).toBe(false);
}

test('a caption is not left behind unasked, also before there is a voice', () => {
  const { close } = openComposer();
  expect(isMaking()).toBe(true);
  close();
  expect(isMaking()).toBe(false);
});
