// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { beforeEach, expect, test, vi } from 'vitest';
import { NoAnswer } from '#/lib/insist';
import { leadElsewhere } from '#/lib/overlayCount';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { useEditor } from './useEditor';

vi.mock('./VoiceBio', () => ({ LONGEST_S: 60 }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const session = { token: 'token', user: { user_id: 'u1', username: 'ada' } } as Session;
const saved = { user_id: 'u1', username: 'ada', name: 'Ada', bio: '' };

const server = { fail: () => {}, answer: () => {} };
const editor = {} as { now: ReturnType<typeof useEditor> };
function Editor({ open, tell }: { open: boolean; tell: (now: typeof editor.now) => void }) {
  tell(useEditor({ open, session, onSaved: () => {}, onClose: () => {} }));
  return null;
}
let root: Root;
const show = (opening: number, open = true) =>
  act(async () => root.render(<Editor key={opening} open={open} tell={(now) => (editor.now = now)} />));
beforeEach(() => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  vi.spyOn(social, 'profile').mockResolvedValue(saved as never);
  vi.spyOn(social, 'updateProfile').mockReturnValue(
    new Promise((resolve, reject) => {
      server.fail = () => reject(new NoAnswer('offline'));
      server.answer = () => resolve(saved as never);
    }),
  );
  root = createRoot(document.createElement('div'));
});

test('words and a picture that could not be saved after their author closed the page are there at its next opening', async () => {
  await show(1);
  await act(async () => editor.now.edit({ bio: 'I sing.' }));
  await act(async () => editor.now.setAvatar({ avatar_kind: 'builtin', avatar_ref: 'fox' }));
  await act(async () => void editor.now.save());
  await show(1, false);
  await act(async () => server.fail());
  await show(2);
  expect([editor.now.fields.bio, editor.now.picture.avatar_ref]).toEqual(['I sing.', 'fox']);
  // Whoever closes it without saving gives them up.
  await show(2, false);
  await show(3);
  expect([editor.now.fields.bio, editor.now.picture.avatar_ref]).toEqual(['', null]);
});

test('a picture that is chosen while the one before is still being saved stays', async () => {
  await show(1);
  await act(async () => editor.now.setAvatar({ avatar_kind: 'builtin', avatar_ref: 'fox' }));
  await act(async () => void editor.now.save());
  await show(1, false);
  await show(2);
  await act(async () => editor.now.setAvatar({ avatar_kind: 'builtin', avatar_ref: 'owl' }));
  await act(async () => server.answer());
  expect(editor.now.picture.avatar_ref).toBe('owl');
});

test('words written in the next opening while the ones before are being saved are kept when a banner leads away', async () => {
  await show(1);
  await act(async () => editor.now.edit({ bio: 'I sing.' }));
  await act(async () => void editor.now.save());
  await show(1, false);
  await show(2);
  await act(async () => editor.now.edit({ bio: 'I sing at night.' }));
  await act(async () => server.answer());
  await act(async () => leadElsewhere());
  await show(2, false);
  await show(3);
  expect(editor.now.fields.bio).toBe('I sing at night.');
});
