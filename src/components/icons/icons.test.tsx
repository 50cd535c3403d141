/*
 * Renders `Icon` to static markup and checks it as text, or as pixels once Resvg has painted it;
 * the repost arrows are checked by their coordinates alone. `draw` casts any string to an icon
 * name, so names outside the type can be tried too.
 */
import { Resvg } from '@resvg/resvg-js';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import { Icon, type IconName } from './Icon';
import { loopPoint, repostArrows } from './repostLoop';
import { filledIcons, strokeIcons } from './table';

// Plain tag names replace the native components, so that react-dom can write markup which Resvg
// reads as SVG.
vi.mock('react-native-svg', () => ({ default: 'svg', G: 'g', Path: 'path' }));

const draw = (name: string, more = {}) => renderToStaticMarkup(<Icon name={name as IconName} {...more} />);

test('a name without a drawing shows "help", also one that every object has', () => {
  const help = draw('help', { color: '#123456' });
  expect(draw('nonsense', { color: '#123456' })).toBe(help);
  expect(draw('constructor', { color: '#123456' })).toBe(help);
});

test('line width and fill are for line icons only', () => {
  const paint = { strokeWidth: 3, fill: 'red' };
  expect(draw('play', paint)).toBe(draw('play'));
  expect(draw('bookmark', paint)).toMatch(/fill="red".*stroke-width="3"/);
});

test('every icon is drawn, and none is cut off at the edge', () => {
  const names = [...strokeIcons.keys(), ...filledIcons.keys()];
  const faulty = names.filter((name) => {
    // Inside are 96 by 96 pixels, and 50 of them make about 3 square units: a blank drawing fails,
    // and so does a single dark pixel outside.
    const { inside, outside } = inkOf(name);
    return inside < 50 || outside > 0;
  });
  expect(faulty).toEqual([]);
});

/** Dark pixels on the icon's canvas and around it, at four to a unit. */
function inkOf(name: string): { inside: number; outside: number } {
  const size = 32 * 4;
  // The wider view box adds 4 units, or 16 pixels, on each side, where ink beyond the icon's edge
  // shows up. The replacement matches only this exact view box text.
  const svg = draw(name, { size, color: '#000000' })
    .replace('<svg', '<svg xmlns="http://www.w3.org/2000/svg"')
    .replace('viewBox="0 0 24 24"', 'viewBox="-4 -4 32 32"');
  const { pixels } = new Resvg(svg, { font: { loadSystemFonts: false } }).render();
  const ink = { inside: 0, outside: 0 };
  for (let at = 0; at < size * size; at++) {
    if (pixels[at * 4 + 3]! < 128) continue;
    const [x, y] = [at % size, Math.floor(at / size)];
    // Pixel 2064 is x 16, y 16: the first one that counts as inside.
    ink[Math.min(x, y) >= 16 && Math.max(x, y) < size - 16 ? 'inside' : 'outside']++;
  }
  return ink;
}

test('the repost arrows change places along the loop', () => {
  const [first, second] = repostArrows(0);
  // The tip starts 15 + 2π along the loop, at (21, 6) heading right; each barb ends 4 units back
  // and 4 to one side.
  expect(first!.head).toBe('M17.00 10.00L21.00 6.00L17.00 2.00');
  expect(second!.head).toBe('M7.00 14.00L3.00 18.00L7.00 22.00');
  expect(first!.dashOffset).toBe(0);
  const swapped = repostArrows(1).map((arrow) => arrow.head);
  expect(swapped).toEqual([second!.head, first!.head]);
  // Halfway round the corner at the top right the way is still unbroken.
  const corner = loopPoint(15 + 2 * Math.PI + 8 + Math.PI);
  // 15 + 2π leads to the end of the top edge, 8 more down the right side, and π is half the next
  // quarter circle: 45 degrees round (17, 14).
  expect(corner.x).toBeCloseTo(17 + 4 * Math.SQRT1_2);
  expect(corner.y).toBeCloseTo(14 + 4 * Math.SQRT1_2);
});
