import { expect, test } from 'vitest';
import { fmtGap, fmtSeenAgo, gapLabels, lastSeenLabel } from './times';

const NOW = new Date(2026, 2, 30, 0, 10).getTime();
const at = (...date: [number, number, number, number, number]) => new Date(...date).getTime() / 1000;
const ago = (seconds: number) => NOW / 1000 - seconds;

test.each([
  [at(2026, 2, 30, 0, 5), 'Today 12:05 AM'],
  [at(2026, 2, 29, 23, 50), 'Yesterday 11:50 PM'],
  [at(2026, 2, 24, 12, 0), 'Tue 12:00 PM'],
  [at(2026, 2, 23, 9, 5), '23 Mar, 9:05 AM'],
  [at(2025, 11, 31, 9, 5), '31 Dec 2025, 9:05 AM'],
])('%s reads %s', (seconds, text) => {
  expect(fmtGap(seconds, NOW)).toBe(text);
});

test('a silence of half an hour is labelled, and the oldest message', () => {
  const rows = [0, 1_799, 3_599, 3_600].map((seconds, index) => ({
    _key: `${index}`,
    created_at: ago(seconds),
  }));
  expect([...gapLabels(rows, NOW).keys()]).toEqual(['1', '3']);
});

test('when somebody was there, and when they have seen it', () => {
  const times = [ago(30), at(2026, 2, 29, 23, 50), at(2026, 0, 30, 0, 0), at(2026, 0, 29, 23, 59)];
  const seen = times.map((seconds) => lastSeenLabel(seconds, NOW));
  const yesterday = 'Last seen yesterday at 11:50 PM';
  expect(seen).toEqual([
    'Last seen just now',
    yesterday,
    'Last seen 59 days ago',
    'Last seen a long time ago',
  ]);
  const read = [-5, 59, 60, 3_600, 7 * 86_400 - 3_600, 7 * 86_400].map((seconds) =>
    fmtSeenAgo(ago(seconds), NOW),
  );
  expect(read).toEqual(['just now', 'just now', '1m ago', '1h ago', '6d ago', '1w ago']);
});
