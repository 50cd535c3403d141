// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { MessageLikes } from '#/contract/chat';
import { NO_LIKES, reactedLikes } from '#/lib/chat/likes';
import { LikersSheet } from './LikersSheet';

const sheet = vi.hoisted(() => ({ open: false }));
vi.mock('../sheets/Sheet', () => ({ Sheet: ({ open }: { open: boolean }) => void (sheet.open = open) }));
vi.mock('../person/Avatar', () => ({ Avatar: () => null }));
vi.mock('../icons/Icon', () => ({ Icon: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('who reacted is no more to see with the last reaction, and doesn’t come up again with the next', () => {
  const liked = reactedLikes(NO_LIKES, { username: 'bo' }, '👍');
  const root = createRoot(document.createElement('div'));
  const nothing = () => undefined;
  function Chat({ likes }: { likes: MessageLikes }) {
    const [isOpen, setOpen] = useState(true);
    const close = () => setOpen(false);
    return (
      <LikersSheet
        likes={isOpen ? likes : undefined}
        onClose={close}
        onOpenProfile={nothing}
        onRemoveMine={nothing}
      />
    );
  }
  const opens = [liked, NO_LIKES, liked].map((likes) => {
    act(() => root.render(<Chat likes={likes} />));
    return sheet.open;
  });
  expect(opens).toEqual([true, false, false]);
  act(() => root.unmount());
});
