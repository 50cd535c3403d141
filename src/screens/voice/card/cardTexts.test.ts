import { expect, test } from 'vitest';
import { minutesAgoText } from '#/lib/posts/age';
import { cardCount, counted } from './cardCount';
import { progressFigures, stageLabel, type Progress } from '#/components/feed/progressText';

test.each([
  [999, '999'],
  [1000, '1k'],
  [1050, '1.1k'],
  [1250, '1.3k'],
  [12_345, '12.3k'],
  [123_456, '123k'],
  [999_999, '1000k'],
  [1_500_000, '1.5m'],
  [2_000_000_000, '2b'],
  [-3, '0'],
  [undefined, '0'],
])('a card writes %s as %s', (value, text) => expect(cardCount(value)).toBe(text));

test('words beside numbers', () => {
  expect([counted(1, 'like'), counted(0, 'view')]).toEqual(['1 like', '0 views']);
  expect([59, 119, 1440].map(minutesAgoText)).toEqual(['59 minutes ago', '1 hours ago', '1 days ago']);
  expect([stageLabel(), stageLabel('constructor')]).toEqual(['Queued…', 'Working on it…']);
});

test.each<[Progress, string]>([
  [{ progress: 0.25, elapsedSeconds: 30 }, '25%  ·  1m 30s left'],
  [{ progress: 0.03, elapsedSeconds: 10 }, '3%  ·  10s'],
  [{ progress: 0.5, elapsedSeconds: 0.5 }, '50%  ·  1s'],
  [{ progress: 0.5, elapsedSeconds: 9, etaSeconds: 0.4 }, '50%  ·  almost done'],
  [{ progress: 0.5, elapsedSeconds: 9, etaSeconds: 59.6 }, '50%  ·  1m 00s left'],
  [{ progress: 0.5, elapsedSeconds: 9, etaSeconds: null }, '50%  ·  9s'],
  [{ progress: 2, elapsedSeconds: 125, etaSeconds: null, total: 5e6 }, '100%  ·  1 KB / 4.8 MB  ·  2m 05s'],
  [{ sent: 1_048_576, total: 2_097_152 }, '0%  ·  1.0 MB / 2.0 MB  ·  0s'],
])('%j reads %s', (progress, text) => expect(progressFigures(progress)).toBe(text));
