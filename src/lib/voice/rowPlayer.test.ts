// @vitest-environment happy-dom
import { act, createElement } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, test, vi } from 'vitest';
import type { PlaybackEvent, PlaybackOptions } from './audio';
import type { ClipSound } from './clip';
import { createRowPlayer, useRowPlayer, type RowPlayer } from './rowPlayer';

const started = vi.hoisted(() => [] as { uri: string; startAt: number; tell: (e: PlaybackEvent) => void }[]);
vi.mock('./audio', () => ({
  soundTurn: () => 0,
  async playUri(uri: string, tell: (event: PlaybackEvent) => void, { startAt = 0 }: PlaybackOptions) {
    started.at(-1)?.tell({ interrupted: true });
    started.push({ uri, startAt, tell });
    return { stop: async () => {}, seekTo: () => {}, setRate: () => {} };
  },
}));

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const settled = () => new Promise((resolve) => setTimeout(resolve));
const sound = (uri: string) => () => ({ uri, seconds: 10 });
let player: RowPlayer;
const playing = () => ['a', 'b'].filter((row) => player.stateOf(row).playing);

beforeEach(() => {
  started.length = 0;
  player = createRowPlayer();
});

test('one row plays at a time, and a second tap on it ends it', async () => {
  player.toggle('a', sound('a.m4a'));
  await settled();
  player.toggle('b', sound('b.m4a'));
  await settled();
  expect(playing()).toEqual(['b']);
  started.at(-1)!.tell({ currentTime: 5, duration: 10 });
  expect([player.stateOf('a').played, player.stateOf('b').played]).toEqual([0, 0.5]);
  player.toggle('b', sound('b.m4a'));
  expect(playing()).toEqual([]);
});

test('a row that the phone has paused rests at its place; it goes on from there by a tap or by itself', async () => {
  player.toggle('a', sound('a.m4a'));
  await settled();
  started[0]!.tell({ currentTime: 5, duration: 10 });
  started[0]!.tell({ currentTime: 5, duration: 10, held: true });
  expect(player.stateOf('a')).toMatchObject({ playing: false, played: 0.5 });
  started[0]!.tell({ currentTime: 5.1, duration: 10 });
  expect(player.stateOf('a')).toMatchObject({ playing: true, played: 0.51 });

  started[0]!.tell({ currentTime: 5.1, duration: 10, held: true });
  player.toggle('a', sound('a.m4a'));
  await settled();
  expect(started[1]).toMatchObject({ uri: 'a.m4a', startAt: 5.1 });
  started[1]!.tell({ currentTime: 6, duration: 10, held: true });
  player.toggle('b', sound('b.m4a'));
  await settled();
  expect(started[2]).toMatchObject({ uri: 'b.m4a', startAt: 0 });
  expect(player.stateOf('a').played).toBe(0);
});

test('a row that goes while it plays falls silent, and no other does', async () => {
  player.toggle('a', sound('a.m4a'));
  await settled();
  player.keepTo((row) => row === 'a');
  expect(playing()).toEqual(['a']);
  player.keepTo((row) => row === 'b');
  expect(playing()).toEqual([]);
  player.toggle('b', sound('b.m4a'));
  player.keepTo((row) => row === 'b');
  await settled();
  expect(playing()).toEqual(['b']);
});

test.each([
  ['taken back', [['b', 2]], false],
  [
    'taken back before its chat was opened, where a load brings an older one along',
    [
      ['z', 0],
      ['b', 2],
    ],
    false,
  ],
  ['the only one, and taken back', [], false],
  [
    'older than what comes first after a long absence',
    [
      ['y', 8],
      ['z', 9],
    ],
    true,
  ],
] as const)('a voice that is heard and %s', async (_, next, goesOn) => {
  const root = createRoot(document.createElement('div'));
  function Chat({ rows }: { rows: readonly (readonly [string, number])[] }) {
    player = useRowPlayer(rows.map(([_key, created_at]) => ({ _key, created_at })));
    return null;
  }
  const show = (rows: readonly (readonly [string, number])[]) =>
    act(() => root.render(createElement(Chat, { rows })));
  show([
    ['a', 1],
    ['b', 2],
  ]);
  player.toggle('a', sound('a.m4a'));
  await settled();
  show(next);
  expect(playing()).toEqual(goesOn ? ['a'] : []);
  // Nor does the next message end it.
  show([...next, ['c', 10]]);
  expect(playing()).toEqual(goesOn ? ['a'] : []);
  act(() => root.unmount());
});

test('a seek starts a row at rest there, unless its length is unknown', async () => {
  player.seek('a', sound('a.m4a'), 0.3);
  player.seek('b', () => ({ uri: 'b.m4a', seconds: 0 }), 0.3);
  player.seek('a', sound('a.m4a'), 0.3);
  await settled();
  expect(started).toMatchObject([{ uri: 'a.m4a', startAt: 3 }]);
});

test('a file that arrives after the next tap stays silent, and a missing one disturbs nothing', async () => {
  let arrive = (_sound: ClipSound) => {};
  player.toggle('a', () => new Promise((resolve) => (arrive = resolve)));
  player.toggle('b', sound('b.m4a'));
  arrive({ uri: 'a.m4a', seconds: 10 });
  await settled();
  player.toggle('a', () => null);
  await settled();
  expect(playing()).toEqual(['b']);
});
