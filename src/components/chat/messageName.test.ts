import { expect, test } from 'vitest';
import type { AlbumRow } from '#/lib/chat/albums';
import { isOneButton, messageName } from './messageName';

const row = (fields: Partial<AlbumRow>) =>
  ({ from: 'them', kind: 'text', text: '', reply: null, likes: { count: 0 }, ...fields }) as AlbumRow;

test('a message names who wrote it, and is one button only where nothing in it is pressed by itself', () => {
  const album = { slots: 3 } as AlbumRow['album'];
  const likes = { count: 1 } as AlbumRow['likes'];
  const cases: [fields: Partial<AlbumRow>, name: string, button: boolean][] = [
    [{ text: 'Bring the chai.' }, 'Leena: Bring the chai.', true],
    [{ from: 'me', text: 'NO.' }, 'You: NO.', true],
    [{ from: 'me', text: 'NO.', state: 'failed' }, 'You: NO.', false],
    [{ text: 'See example.com' }, 'Leena: See example.com', false],
    [{ text: 'Fine', likes }, 'Leena: Fine', false],
    [{ text: '[[giphy:abcdef:1.00:s]]' }, 'Leena: Sticker', false],
    [{ kind: 'voice', text: 'Voice message' }, 'Leena: Voice message', false],
    [{ kind: 'post', text: 'Listen' }, 'Leena: Voice post, Listen', false],
    [{ kind: 'image', album }, 'Leena: 3 photos', false],
    [{ kind: 'image', unsent: true }, 'Leena: Message unsent', true],
  ];
  for (const [fields, name, button] of cases) {
    expect(messageName(row(fields), 'Leena')).toBe(name);
    expect([name, isOneButton(row(fields))]).toEqual([name, button]);
  }
});
