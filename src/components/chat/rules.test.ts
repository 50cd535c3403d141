import { expect, test } from 'vitest';
import { firstEmoji } from '#/shared/firstEmoji';
import { albumGrid } from './AlbumBubble';
import { barTop, BAR_H, reactionArch } from './reactionArch';
import { FITTED, zoomed } from './zoom';

test('the first emoji of what was typed comes whole', () => {
  const cases: [string, string | null][] = [
    ['so 👍🏽 good', '👍🏽'],
    ['🇩🇰🇳🇴', '🇩🇰'],
    ['👩‍👩‍👧', '👩‍👩‍👧'],
    ['❤️', '❤️'],
    ['👍\u200dh\u200di', '👍'],
    ['just words', null],
    ['1️⃣', null],
  ];
  for (const [text, emoji] of cases) expect(firstEmoji(text)).toBe(emoji);
});

test('the reactions fit into every window and stay clear of the menu beside them', () => {
  for (const width of [320, 390, 430]) {
    const { middles, disc, width: bar } = reactionArch(width);
    expect(bar).toBeLessThanOrEqual(width - 24);
    middles.slice(1).forEach(({ x }, index) => expect(x - (middles[index]?.x ?? 0)).toBeGreaterThan(disc));
  }
  const room = { height: 844, top: 40, bottom: 20 };
  const menu = { rows: 3, groups: 2 };
  const menuHeight = 66 + 150 + 20;
  expect(barTop(room, { x: 0, y: 200 }, menu, undefined)).toBe(182 + menuHeight + 10);
  expect(barTop(room, { x: 0, y: 800 }, menu, undefined)).toBe(844 - 32 - menuHeight - 10 - BAR_H);
  expect(barTop(room, null, { rows: 0, groups: 1 }, 60)).toBe(50);
  // Opened by keys: a sheet of 350 at the lower edge.
  expect(barTop(room, null, { rows: 5, groups: 2 }, 700)).toBeLessThanOrEqual(844 - 350 - BAR_H);
  expect(barTop(room, null, { rows: 5, groups: 2 }, 300)).toBe(300 - BAR_H - 12);
});

test('a pinch keeps what lies between the fingers, and nothing is dragged beyond its edge', () => {
  const size = { width: 400, height: 800 };
  const grip = { count: 2, distance: 100, middle: { x: 300, y: 400 } };
  expect(zoomed(FITTED, grip, { ...grip, distance: 200 }, size)).toEqual({ scale: 2, x: -100, y: 0 });
  expect(zoomed(FITTED, grip, { ...grip, distance: 10 }, size)).toEqual({ scale: 0.7, x: 0, y: 0 });
  const finger = { count: 1, distance: 1, middle: { x: 0, y: 0 } };
  const far = { ...finger, middle: { x: 900, y: -900 } };
  expect(zoomed({ scale: 2, x: 0, y: 0 }, finger, far, size)).toEqual({ scale: 2, x: 200, y: -400 });
});

test('an album draws two photos flat and three with a tall one', () => {
  expect(albumGrid(2, 224)).toMatchObject({
    height: 148,
    cells: [{ width: 111, height: 148 }, { left: 113 }],
  });
  expect(albumGrid(3, 210).cells[0]).toMatchObject({ width: 104, height: 210 });
  expect(albumGrid(7, 210).cells).toHaveLength(4);
});
