import { expect, test } from 'vitest';
import type { MomentPost } from '#/contract/moments';
import { focusOn, NOTHING_SEEN, seenAmong } from './focusRule';

/** "p" is a photo, "v" a video. */
const listOf = (kinds: string) =>
  Array.from(
    kinds,
    (kind, index) =>
      ({ id: `${index}`, media_id: 'm', media_kind: kind === 'v' ? 'video' : 'image' }) as MomentPost,
  );

test.each([
  { kinds: 'pvpv', seen: [0, 1], focus: '1', next: '3' },
  { kinds: 'vv', seen: [0], focus: '0', next: '1' },
  { kinds: 'ppv', seen: [0, 1], focus: null, next: '2' },
  { kinds: 'ppppppppv', seen: [0], focus: null, next: null },
  { kinds: 'vppppppppv', seen: [0], focus: '0', next: null },
  { kinds: 'pv', seen: [], focus: null, next: '1' },
])('of "$kinds" with $seen in sight $focus is in front and $next is made ready', (at) => {
  const posts = listOf(at.kinds);
  const seen = at.seen.length
    ? seenAmong(at.seen.map((index) => ({ item: posts[index]!, index })).reverse())
    : NOTHING_SEEN;
  const { focus, next } = focusOn(posts, seen);
  expect([focus?.id ?? null, next?.id ?? null]).toEqual([at.focus, at.next]);
});
