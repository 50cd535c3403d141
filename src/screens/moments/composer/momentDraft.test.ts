import { expect, test, vi } from 'vitest';
import { toPosition, toTime } from './keptTime';
import { editToSend, refusal, tagsToSend, typeTags } from './momentDraft';

vi.mock('#/lib/pictures/pickImage', () => ({ MOMENT_VIDEO_SECS: 1200 }));

const MB = 1024 * 1024;
const file = (kind: 'image' | 'video', seconds: number, size: number) =>
  refusal({ kind, asset: { uri: 'a', duration: seconds * 1000, fileSize: size * MB } as never });

test('files over a limit are refused with both figures', () => {
  expect([file('video', 1200.4, 500), file('image', 0, 40)]).toEqual([null, null]);
  expect(file('video', 1200.6, 1)?.text).toBe('The limit is 20:00 — yours is 20:01');
  expect(file('video', 3725, 1)?.text).toBe('The limit is 20:00 — yours is 62:05');
  expect(file('video', 9, 500.3)?.text).toBe('The limit is 500 MB — yours is 500 MB');
  expect(file('image', 0, 41)?.title).toBe('Photo is too big');
});

test('tags are made while typing, and only those go out that the caption lacks and that fit', () => {
  expect(typeTags('', [], 'one two,')).toEqual({ extra: ['one', 'two'], draft: '' });
  expect(typeTags('', [], '##Summer')).toEqual({ extra: [], draft: 'Summer' });
  expect(tagsToSend('#sea', { extra: ['sea', 'sun'], draft: 'Summer' })).toEqual(['sun', 'summer']);
  const nine = '#a #b #c #d #e #f #g #h #i';
  expect(tagsToSend(nine, { extra: ['x', 'y', 'z'], draft: '' })).toEqual(['x']);
});

test('a silent video is sent whole, an untouched one without cuts', () => {
  const whole = { cut: null, silent: false, duration: 9 };
  expect(editToSend(null, whole)).toBeNull();
  expect(editToSend({ aspect: 1 }, { ...whole, silent: true })).toEqual({
    aspect: 1,
    video: { segments: [[0, 9]], mute: true },
  });
});

test('positions on the kept pieces and times of the video lead to each other', () => {
  const pieces = [[2, 4, 1, 1] as const, [10, 12, 1, 2] as const].map((piece) => [...piece] as never);
  expect([1, 2, 2.5, 3, 5].map((at) => toTime(pieces, at))).toEqual([3, 4, 11, 12, 11.95]);
  expect([7, 11, 13].map((at) => toPosition(pieces, at))).toEqual([2, 2.5, 3]);
  expect(toTime(null, 7)).toBe(7);
});
