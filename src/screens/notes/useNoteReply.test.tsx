// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { UserNote } from '#/contract/notes';
import { NoAnswer } from '#/lib/insist';
import { leadElsewhere } from '#/lib/overlayCount';
import { social } from '#/social';
import { useNoteReply } from './useNoteReply';

const toast = vi.hoisted(() => vi.fn());
vi.mock('#/lib/toastBus', () => ({ showToast: toast }));
vi.mock('#/lib/sendTiming', () => ({ reportTiming: () => undefined }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const author = { user_id: 'u2', username: 'bo', name: 'Bo' };
const note = { id: 'n1', kind: 'text', text: 'Soup?', author } as UserNote;
const onClose = vi.fn();
let reply: ReturnType<typeof useNoteReply>;

function Popup({ tell }: { tell: (now: typeof reply) => void }) {
  tell(useNoteReply({ open: true, note, token: 'a long token', me: 'anna', onClose, onReplied() {} }));
  return null;
}
async function open() {
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Popup tell={(now) => (reply = now)} />));
  return () => act(async () => root.unmount());
}

test.each([
  ['is refused', new Error('Not today'), /your reply to Bo. Not today$/],
  ['gets no answer', new NoAnswer('No network'), /^Not sent yet. Your reply waits in the chat with @bo$/],
])('a reply that %s once its author was led away stands in the chat alone', async (_, failure, told) => {
  for (const name of ['dmOpen', 'dmPeek', 'dmList', 'groupList'] as const)
    vi.spyOn(social, name).mockRejectedValue(new Error('away'));
  let fail = (_: Error) => {};
  vi.spyOn(social, 'dmSend').mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  toast.mockClear();
  const close = await open();
  await act(async () => reply.write('With bread'));
  await act(async () => reply.send());
  leadElsewhere();
  await close();
  await act(async () => fail(failure));
  expect(toast.mock.calls.map(([text]) => text as string)).toEqual([expect.stringMatching(told)]);

  const closeAgain = await open();
  expect(reply.text).toBe('');
  await closeAgain();
});

test('the note stays open for whoever writes on right after a reply was sent', async () => {
  const message = { id: 's1', from: 'me', kind: 'text', text: 'Yes', created_at: 1 };
  const sent = { thread_id: 't1', message, waiting_accept: false } as never;
  vi.spyOn(social, 'dmSend').mockResolvedValue(sent);
  vi.useFakeTimers();
  const close = await open();
  const say = async (more: string) => {
    await act(async () => reply.write('Yes'));
    await act(async () => reply.send());
    expect(reply.status).toBe('Sent');
    if (more) await act(async () => reply.write(more));
    await act(() => vi.advanceTimersByTimeAsync(2_000));
  };
  await say('And');
  expect([onClose.mock.calls.length, reply.text]).toEqual([0, 'And']);
  await say('');
  expect(onClose).toHaveBeenCalledOnce();
  await close();
  vi.useRealTimers();
});
