/*
 * Checks how an id from a chat becomes a theme and its ink, including ids that are retired or
 * unknown.
 */
import { expect, test } from 'vitest';
import { chatTheme, PHOTO_THEME, PICKER_THEMES, themeInk } from './chatThemes';

test('a chat wears whatever it has, also what is offered no more; an unknown id is the default look', () => {
  const looks = ['sky', 'starry_night', '__photo', 'toString', null].map((id) => chatTheme(id));
  expect(looks.map(({ name }) => name)).toEqual([
    'Clear Sky',
    'Starry Night',
    PHOTO_THEME.name,
    'Default',
    'Default',
  ]);
  // The set compares objects, so unknown ids must give the picker's own default, not a copy.
  const offered = new Set(PICKER_THEMES);
  expect(looks.map((look) => offered.has(look))).toEqual([false, false, false, true, true]);
  expect(looks.map((look) => themeInk(look)?.otherText)).toEqual([
    '#141414',
    '#ffffff',
    '#ffffff',
    undefined,
    undefined,
  ]);
});
