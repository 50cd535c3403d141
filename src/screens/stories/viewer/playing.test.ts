import { expect, test } from 'vitest';
import type { StoryItem } from '#/contract/stories';
import { ageText } from '#/lib/ageText';
import { dateText, kindOf, layersOf, lengthOf, placeAmong, visibleItems } from './playing';

const story = (fields: object = {}) => ({ kind: 'image', overlays: null, ...fields }) as StoryItem;
const voice = (seconds: number, media_id = 'v') => ({ type: 'voice', media_id, duration_s: seconds });
const card = (kind: string, more = {}) => ({ type: 'share', kind, audio_id: 'shared', ...more });

test('a story stays until its sound has been heard, for a minute at most', () => {
  const cases: [object, number][] = [
    [{}, 5_000],
    [{ kind: 'audio' }, 15_000],
    [{ overlays: [voice(3)] }, 5_000],
    [{ overlays: [{ type: 'text' }, voice(20)] }, 20_600],
    [{ kind: 'audio', overlays: [voice(70)] }, 60_000],
    [{ overlays: [card('moment', { duration_s: 30 }), card('voice', { duration_s: 9 })] }, 9_600],
    [{ overlays: [{ type: 'voice', durationMs: 8_000 }, voice(20)] }, 8_600],
  ];
  expect(cases.map(([fields]) => lengthOf(story(fields)))).toEqual(cases.map(([, length]) => length));
  expect([kindOf(story({ kind: undefined })), kindOf(story({ kind: 'video' }))]).toEqual(['image', 'video']);
});

test('a story goes after its day, and the viewer keeps its place', () => {
  const now = 1_000_000_000;
  const at = (age: number) => story({ created_at: now / 1000 - age });
  const items = [at(86_400), at(86_399), at(50), story()];
  const [gone, first, second, timeless] = items as [StoryItem, StoryItem, StoryItem, StoryItem];
  const visible = visibleItems(items, false, now);
  expect(visible).toEqual([first, second, timeless]);
  expect(visibleItems(items, true, now)).toContain(gone);

  // One before it is gone; it is gone itself; all after it are, too.
  expect(placeAmong(visible, items, 2)).toBe(1);
  expect(placeAmong([second, timeless], items, 1)).toBe(0);
  expect(placeAmong([first], items, 2)).toBe(-1);
});

test('layers that take touches lie apart with all that lies over them, and a shared voice isn’t played twice', () => {
  const below = { type: 'text', text: 'Below' };
  const above = { type: 'sticker' };
  const drawing = { type: 'draw' };
  const overlays = [{ type: 'crop' }, below, card('voice'), voice(2, 'shared'), voice(2), above, drawing];
  const { still, live, caption } = layersOf(story({ overlays, caption: 'Words' }));
  expect(still).toEqual([below, drawing]);
  expect(live).toEqual([overlays[2], overlays[4], above]);
  expect(caption).toBe('');
  expect(layersOf(story({ overlays: [above, drawing] })).still).toEqual([above, drawing]);
  expect(layersOf(story({ overlays: [card('voice')], caption: 'Words' })).caption).toBe('Words');
});

test('ages and dates', () => {
  const now = 1_700_000_000_000;
  const ages = [-5, 59, 3_599, 86_399, 90_000].map((age) => ageText(now / 1000 - age, now));
  expect(ages).toEqual(['now', 'now', '59m', '23h', '1d']);
  expect([dateText(new Date(2026, 2, 5).getTime() / 1000), dateText(0)]).toEqual(['March 5', '']);
});
