import { expect, test } from 'vitest';
import { videoEntries } from './videoEntries';
import { quickTimes } from './videoFrames';

const word = (value: number) => [value >>> 24, (value >> 16) & 255, (value >> 8) & 255, value & 255];
const box = (name: string, ...content: number[][]) => {
  const inner = content.flat();
  return [...word(8 + inner.length), ...Buffer.from(name), ...inner];
};
const element = (name: string, ...content: number[][]) => {
  const inner = content.flat();
  return [
    ...Buffer.from(name, 'hex'),
    ...[0x10 | (inner.length >> 24), ...word(inner.length).slice(1)],
    ...inner,
  ];
};
const entriesOf = (file: number[]) =>
  videoEntries(async (from, to) => new DataView(new Uint8Array(file.slice(from, to)).buffer));

test('a file says where its video can be entered', async () => {
  const clock = box('mdhd', word(0), word(0), word(0), word(10), word(0));
  // Four pictures of half a second, then ones of a whole second.
  const lengths = box('stts', word(0), word(2), word(4), word(5), word(90), word(10));
  const sound = box('trak', box('mdia', clock, box('minf', box('stbl', lengths))));
  const whole = box('stss', word(0), word(3), word(1), word(4), word(7));
  const pictures = box('trak', box('mdia', clock, box('minf', box('stbl', lengths, whole))));
  const mp4 = [...box('ftyp', word(0)), ...box('mdat', Array(5000).fill(7)), ...box('moov', sound, pictures)];
  expect(await entriesOf(mp4)).toEqual([0, 1.5, 4]);

  const parts = (cuesAt: number) =>
    element('114d9b74', element('4dbb', element('53ab', word(0x1c53bb6b)), element('53ac', word(cuesAt))));
  const film = element('1f43b675', Array(5000).fill(7));
  const cues = element('1c53bb6b', ...[0, 4000].map((ms) => element('bb', element('b3', word(ms)))));
  const segment = element('18538067', parts(parts(0).length + film.length), film, cues);
  expect(await entriesOf([...element('1a45dfa3', word(0)), ...segment])).toEqual([0, 4]);
});

test('a damaged file is given up', async () => {
  const nowhere = [...word(1), ...Buffer.from('free'), ...word(0), ...word(0)];
  let reads = 0;
  const read = () => {
    reads += 1;
    if (reads > 9) throw new Error('It is read for ever');
    return Promise.resolve(new DataView(new Uint8Array(nowhere).buffer));
  };
  await expect(videoEntries(read)).rejects.toThrow('damaged');
  await expect(entriesOf(box('moov', nowhere))).rejects.toThrow('damaged');
});

test('pictures are taken where they are quickly reached, if that is near', () => {
  expect(quickTimes([3, 9, 15], [])).toEqual([3, 9, 15]);
  expect(quickTimes([1, 3, 5], [0, 1.5, 8])).toEqual([1.65, 3, 5]);
  // Else at the beginning of a long stretch, which is closer to the entry before.
  expect(quickTimes([3, 9, 15], [0, 4, 5, 20])).toEqual([4.15, 6, 12]);
});
