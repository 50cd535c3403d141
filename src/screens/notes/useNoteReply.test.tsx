// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { UserNote } from '#/contract/notes';
import { leadElsewhere } from '#/lib/overlayCount';
import { social } from '#/social';
import { useNoteReply } from './useNoteReply';

const toast = vi.hoisted(() => vi.fn());
vi.mock('#/lib/toastBus', () => ({ showToast: toast }));
vi.mock('#/lib/sendTiming', () => ({ reportTiming: () => undefined }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const author = { user_id: 'u2', username: 'bo', name: 'Bo' };
const note = { id: 'n1', kind: 'text', text: 'Soup?', author } as UserNote;
let reply: ReturnType<typeof useNoteReply>;

function Popup({ tell }: { tell: (now: typeof reply) => void }) {
  tell(useNoteReply({ open: true, note, token: 'a long token', me: 'anna', onClose() {}, onReplied() {} }));
  return null;
}
async function open() {
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Popup tell={(now) => (reply = now)} />));
  return () => act(async () => root.unmount());
}

test('an answer that is refused once its author was led away can be changed and sent there', async () => {
  for (const name of ['dmOpen', 'dmPeek', 'dmList', 'groupList'] as const)
    vi.spyOn(social, name).mockRejectedValue(new Error('away'));
  let refuse = (_: Error) => {};
  const send = vi.spyOn(social, 'dmSend').mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  const close = await open();
  await act(async () => reply.write('With bread'));
  await act(async () => reply.send());
  leadElsewhere();
  await close();
  await act(async () => refuse(new Error('Not today')));
  expect(toast.mock.calls).toEqual([[expect.stringMatching(/your reply to Bo. Not today$/), 3_000]]);

  const closeAgain = await open();
  expect(reply.text).toBe('With bread');
  await act(async () => reply.write('With butter'));
  const message = { id: 's1', from: 'me', kind: 'text', text: 'With butter', created_at: 1 };
  send.mockResolvedValue({ thread_id: 't1', message, waiting_accept: false } as never);
  await act(async () => reply.send());
  expect(reply.status).toBe('Sent');
  expect(send.mock.calls.map(([, { text }]) => text)).toEqual(['With bread', 'With butter']);
  await closeAgain();
});
