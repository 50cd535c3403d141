import { expect, test } from 'vitest';
import { lookChoice } from './lookChoice';

const given = { theme: 'default', font: 'default' };

test.each([
  ['nothing new', false, given, { theme: null, font: null }],
  ['a scene', false, { theme: 'sakura', font: 'default' }, { theme: 'sakura', font: null }],
  ['only a font', false, { theme: 'default', font: 'neon' }, { theme: null, font: 'neon' }],
  ['the photo there is', true, { theme: '__photo', font: 'default' }, { theme: null, font: null }],
  ['the given theme over a photo', true, given, { theme: 'default', font: null }],
])('%s', (_, hasPhoto, chosen, choice) => {
  expect(lookChoice({ given, chosen, hasPhoto })).toEqual(choice);
});
