import { Resvg } from '@resvg/resvg-js';
import { expect, test } from 'vitest';
import type { SpritePainter } from '../svg';
import { card } from './card';
import { DEFAULT_NOTE_SCENE, NOTE_SCENES, noteScene } from './catalogue';
import { art, NOTE_SPRITES } from './kit';
import { burst, normKf, playedKf } from './motion';

const UNKNOWN_TO_ANDROID = /<(style|filter|mask|use|image)|style=|NaN|undefined|Infinity/;

function danglingIds(svg: string): string[] {
  const ids = new Set([...svg.matchAll(/ id="([^"]+)"/g)].map(([, id]) => id));
  return [...svg.matchAll(/url\(#([^)]+)\)/g)].map(([, id]) => id!).filter((id) => !ids.has(id));
}

test.each(Object.entries<SpritePainter>(NOTE_SPRITES))(
  '%s can be drawn, in its box, the same each time',
  (_, paint) => {
    const body = paint('#010203', '#040506', '#070809');
    expect(paint('#010203', '#040506', '#070809')).toBe(body);
    expect(body).not.toMatch(UNKNOWN_TO_ANDROID);
    expect(danglingIds(body)).toEqual([]);
    const box = new Resvg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="-20 -20 40 40">${body}</svg>`, {
      font: { loadSystemFonts: false },
    }).getBBox();
    if (!box) return expect(body).toContain('<text');
    const edges = [box.x, box.y, box.x + box.width, box.y + box.height];
    expect(Math.max(...edges.map(Math.abs))).toBeLessThan(23);
  },
);

test('every scene is drawn whole and moves by rows that an animation takes', () => {
  expect(NOTE_SCENES).toHaveLength(51);
  expect(new Set(NOTE_SCENES.map(({ id }) => id)).size).toBe(51);
  for (const { id } of NOTE_SCENES) {
    const scene = noteScene(id)!;
    expect(scene.sprites.length > 0, id).toBe(id !== 'plain_grey');
    expect(() => new Resvg(scene.bg, { font: { loadSystemFonts: false } }), id).not.toThrow();
    expect(scene.bg, id).not.toMatch(UNKNOWN_TO_ANDROID);
    expect(danglingIds(scene.bg), id).toEqual([]);
    for (const { kf } of scene.sprites) {
      const rows = playedKf(kf);
      expect([rows[0]![0], rows.at(-1)![0]], id).toEqual([0, 1]);
      expect(
        rows.every((row, i) => row.every(Number.isFinite) && (!i || row[0] > rows[i - 1]![0])),
        id,
      ).toBe(true);
    }
  }
});

test('an unknown scene is the default one, no id is no scene', () => {
  expect(noteScene('from_a_later_version')!.id).toBe(DEFAULT_NOTE_SCENE);
  expect(noteScene('constructor')!.id).toBe(DEFAULT_NOTE_SCENE);
  expect(noteScene('')).toBeNull();
  expect(art('heart', '#ff0000')).toBe(art('heart', '#ff0000', '#ff0000', '#ff0000'));
});

test('rows are put in order, filled and cut where the play ends', () => {
  expect(normKf([[0.5, 10, 20]])).toEqual([0, 0.5, 1].map((t) => [t, 10, 20, 1, 0, 1, 1]));
  const together = normKf([[0.3, 1, 0], [0.3, 2, 0], [0.3, 3, 0]]); // prettier-ignore
  expect(together.map(([t, x]) => [Number(t.toFixed(4)), x])).toEqual([[0, 1], [0.3, 1], [0.3005, 2], [0.301, 3], [1, 3]]); // prettier-ignore
  expect(playedKf([[0, 0, 0], [2, 10, 0]]).at(-1)).toEqual([1, 5, 0, 1, 0, 1, 1]); // prettier-ignore
});

test('a seed fixes where the inks lie and where pieces fly', () => {
  const svg = card('bus_ride', '#bfe8ff', { inks: ['#5ec8e5', '#ffe800'] });
  expect(svg).toContain('cx="18.8" cy="36.4" rx="105.6" ry="69.8"');
  expect(svg).toContain('cx="208.7" cy="168.9" rx="95.7" ry="68.3"');
  const [first] = burst({
    at: [240, 150],
    t: 0.64,
    count: 7,
    key: 'drop',
    colors: ['#fff'],
    radius: 40,
    size: 14,
    seed: 81,
  });
  const [, x, y, , turn] = first!.kf[3]!;
  expect(Math.hypot(x - 240, y - 150)).toBeCloseTo(33.6286, 3);
  expect(turn).toBeCloseTo(-15.39, 2);
});
