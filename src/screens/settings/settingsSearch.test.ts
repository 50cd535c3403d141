import { expect, test } from 'vitest';
import { searchSettings, sensitivityLevel } from './settingsSearch';

const row = (label: string) => ({ key: label, label });
const groups = [
  { title: 'Security', rows: [row("Where you're logged in"), row('Password')] },
  { title: 'Appearance', rows: [row('Theme light dark phone setting')] },
];

test.each([
  ['  ', ['Security', 'Appearance'], true],
  ['DARK', ['Appearance'], false],
  ['log', ['Security'], true],
  ['out', [], true],
  ['admin', [], false],
])('a search for %j', (query, titles, logOut) => {
  const found = searchSettings(groups, query);
  expect(found.groups.map(({ title }) => title)).toEqual(titles);
  expect(found.logOut).toBe(logOut);
});

test.each([
  [0, 0],
  [50, 0],
  [85, 1],
  [86, 2],
  [150, 2],
])('a stored sensitivity of %i shows level %i', (value, level) => {
  expect(sensitivityLevel(value)).toBe(level);
});
