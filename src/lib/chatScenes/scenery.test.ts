/*
 * Pins scenery's output to exact text, so a change in the order or number of random draws fails
 * here. The other checks count shapes by their opening tags or look for a colour.
 */
import { expect, test } from 'vitest';
import { crayon, cumulusBg, hill, skyline, starDots } from './scenery';

const count = (text: string, tag: string) => text.split(`<${tag} `).length - 1;

test('a seed always gives the same ground and the same stars', () => {
  expect(hill(520, 44, 81, 'green', 1)).toContain('Q92.5 471.5 195 517.8Q297.5 556.2 400 520.7L400 854Z');
  const star = 'cx="213.8" cy="297.5" r="1.5" fill="white" opacity="0.8"';
  expect(starDots(61, 1, 0, 420, 'white')).toContain(star);
  expect(crayon(0, 0, 70, 0, 'red', 2, 5, 0)).toContain('M0 0L10 0L20 0L30 0L40 0L50 0L60 0L70 0');
});

test('clouds grow by puffs and dark towns have no windows', () => {
  // Each puff is painted as one shaded and one lit circle, hence the halving.
  const puffs = (width: number) => count(cumulusBg(0, 0, width, 'white', 'grey', 1), 'circle') / 2;
  expect([100, 300].map(puffs)).toEqual([4, 10]);
  expect(skyline(400, 1, 'black', 'gold', 0)).not.toContain('gold');
});
