import { Resvg } from '@resvg/resvg-js';
import { expect, test } from 'vitest';
import { WALLPAPERS, wallpaperXml } from '.';
import { confetti, page, place, scatter } from './layout';
import { S } from '../motifs';

const count = (text: string, part: string) => text.split(part).length - 1;

test('a motif stands where the seed puts it, its misprinted copy behind it', () => {
  const nap = wallpaperXml('cat_nap')!;
  expect(nap).toContain('translate(1.3,-81.6) rotate(12.6) scale(2.9189999999999996)');
  expect(nap).toContain('translate(199.2,-124.1) rotate(-1.8) scale(2.937)');
  expect(wallpaperXml('meowtropolis')).toContain('translate(92.3,190.1) rotate(32.8) scale(0.201)');
  const twice = place(S.dot, 12.34, -5.66, 1, 30.05, 'red', 'none', 'none', { ink: 'blue', dx: 6, dy: 0 });
  expect(twice).toMatch(/^<g transform="translate\(6,0\) translate\(12.3,-5.7\) rotate\(30.1\).*blue.*red/);
});

test('given zeros are taken as they are, and places may stay empty', () => {
  const options = { items: [['dot', 'red']], size: [1, 1], paper: 'white', cols: 3, rows: 7 } as const;
  const prints = (text: string) => count(text, '<g transform');
  expect(prints(scatter(1, options))).toBe(28);
  expect(scatter(1, { ...options, rot: 0 })).not.toMatch(/rotate\((?!0\))/);
  expect(prints(scatter(12, { ...options, cols: 5, rows: 11, skip: 0.45 }))).toBe(33);
  expect(confetti(1, 0, ['red'])).toBe('');
});

test('spots lie behind the picture, grain on top of all', () => {
  const plain = page('plain', 'white', { body: '<g/>', back: false });
  expect(plain).not.toContain('plain_b');
  expect(plain).toMatch(/<g\/><rect[^>]*url\(#plain_g\)"\/><\/svg>$/);
  expect(count(page('plain', 'white'), 'rgba(0,0,0,0.12)')).toBe(3);
});

test('every wallpaper can be drawn, and other ids name none', () => {
  expect(WALLPAPERS).toHaveLength(37);
  expect(WALLPAPERS.filter(({ dark }) => dark)).toHaveLength(16);
  for (const { id } of WALLPAPERS) {
    const xml = wallpaperXml(id)!;
    expect(xml, id).not.toMatch(/NaN|undefined/);
    new Resvg(xml, { font: { loadSystemFonts: false } });
  }
  expect(['Cat_nap', 'constructor', ''].map(wallpaperXml)).toEqual([null, null, null]);
});
