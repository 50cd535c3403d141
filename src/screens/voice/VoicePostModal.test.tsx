// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import type { SharedVoicePost } from '#/contract/chat';
import { social } from '#/social';
import { VoicePostModal } from './VoicePostModal';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
vi.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}));
vi.mock('#/components/icons/Icon', () => ({ Icon: () => null }));
vi.mock('react-native-svg', () => ({ default: 'svg', Path: 'path' }));
vi.mock('./card/PlayerRow', () => ({ PlayerRow: () => null }));
vi.mock('./card/AuthorRow', () => ({ AuthorRow: () => null }));
vi.mock('./card/ActionRow', () => ({ ActionRow: () => null }));
vi.mock('./card/CardSheets', () => ({
  CardSheets: ({ onDelete }: { onDelete: () => void }) => <button onClick={onDelete}>Delete</button>,
}));

test('a voice that is deleted late leaves open what its author has opened since', async () => {
  let deleted = () => {};
  vi.spyOn(social, 'postGet').mockReturnValue(new Promise(() => {}));
  vi.spyOn(social, 'deletePost').mockReturnValue(
    new Promise((agree) => (deleted = () => agree({} as never))),
  );
  const author = { user_id: 'ana', username: 'ana' } as SharedVoicePost['author'];
  const voice = (caption: string) => ({ id: caption, caption, media_id: '', duration_s: 0, author });
  let open = (_: SharedVoicePost | null) => {};
  function Chat() {
    const [post, setPost] = useState<SharedVoicePost | null>(voice('Rain'));
    open = setPost;
    return (
      post && <VoicePostModal id={post.id} initial={post} token="t" me="ana" onClose={() => setPost(null)} />
    );
  }
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<OverlayHost>{<Chat />}</OverlayHost>));
  const shown = () => page.querySelector('[aria-modal=true]')?.textContent ?? '';
  expect(shown()).toContain('Rain');
  await act(async () =>
    Array.from(page.querySelectorAll('button'))
      .find((it) => it.textContent === 'Delete')!
      .click(),
  );
  await act(async () => open(voice('Tea')));
  expect(shown()).toContain('Tea');
  await act(async () => deleted());
  expect(shown()).toContain('Tea');
});
