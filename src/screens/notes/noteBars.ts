import type { UserNote } from '#/contract/notes';

const RANGE = 2 ** 32;

/** Heights of the nine bars that stand for a voice. In floating point: exact whole numbers would give others. */
export function noteBars({ media_id, id, author }: Partial<UserNote>): number[] {
  let state = 7;
  for (const unit of (media_id || id || author?.username || 'v').split('')) {
    state = (state * 31 + unit.charCodeAt(0)) % RANGE;
  }
  return Array.from({ length: 9 }, (_, bar) => {
    state = (state * 1103515245 + 12345) % RANGE;
    return 4 + (Math.floor(state / 256) % 11) + (bar === 4 ? 2 : 0);
  });
}
