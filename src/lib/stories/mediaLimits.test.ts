/*
 * Checks the message, or null, for each kind of medium at and beyond its limits.
 */
import { expect, test } from 'vitest';
import { storyMediaLimitError } from './mediaLimits';

const MB = 1_048_576;

// The first video breaks both limits and gets the message about size, which is checked first.
// Exactly 60 seconds or 30 MB still passes, and a photo's duration is ignored.
test.each([
  ['video', { fileSize: 300 * MB, durationMs: 90_000 }, 'That video is too large for a story (max 250 MB).'],
  ['video', { durationMs: 60_000 }, null],
  ['video', { durationMs: 60_001 }, 'Story videos can be at most 60 seconds long.'],
  ['image', { fileSize: 30 * MB, durationMs: 90_000 }, null],
  ['image', { fileSize: 30 * MB + 1 }, 'That photo is too large for a story (max 30 MB).'],
  ['audio', { durationMs: 121_000 }, 'Voice notes on a story can be at most 120 seconds long.'],
  ['audio', { fileSize: 51 * MB }, 'That voice note is too large (max 50 MB).'],
  ['video', undefined, null],
])('%s of %o', (kind, measures, message) => {
  expect(storyMediaLimitError(kind, measures)).toBe(message);
});
