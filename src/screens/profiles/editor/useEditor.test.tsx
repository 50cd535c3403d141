// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { NoAnswer } from '#/lib/insist';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { useEditor } from './useEditor';

vi.mock('./VoiceBio', () => ({ LONGEST_S: 60 }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const session = { token: 'token', user: { user_id: 'u1', username: 'ada' } } as Session;
const saved = { user_id: 'u1', username: 'ada', name: 'Ada', bio: '' };

test('words and a picture that could not be saved after their author closed the page are there at its next opening', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  vi.spyOn(social, 'profile').mockResolvedValue(saved as never);
  let fail = () => {};
  vi.spyOn(social, 'updateProfile').mockReturnValue(
    new Promise((_, reject) => (fail = () => reject(new NoAnswer('offline')))),
  );
  let editor!: ReturnType<typeof useEditor>;
  function Editor({ open }: { open: boolean }) {
    editor = useEditor({ open, session, onSaved: () => {}, onClose: () => {} });
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const show = (opening: number, open = true) =>
    act(async () => root.render(<Editor key={opening} open={open} />));
  await show(1);
  await act(async () => editor.edit({ bio: 'I sing.' }));
  await act(async () => editor.setAvatar({ avatar_kind: 'builtin', avatar_ref: 'fox' }));
  await act(async () => void editor.save());
  await show(1, false);
  await act(async () => fail());
  await show(2);
  expect([editor.fields.bio, editor.picture.avatar_ref]).toEqual(['I sing.', 'fox']);
  // Whoever closes it without saving gives them up.
  await show(2, false);
  await show(3);
  expect([editor.fields.bio, editor.picture.avatar_ref]).toEqual(['', null]);
});
