import { expect, test, vi } from 'vitest';
import { createPlayThrough } from './usePlayThrough';

function playlist(ids: string[], { autoPlay = true, drawn = ids, covered = '' } = {}) {
  const heard: string[] = [];
  const show = vi.fn();
  const through = createPlayThrough({ autoPlay, show });
  const draw = (id: string) =>
    through.setCard(id, {
      play: () => !covered.includes(id) && heard.push(id) > 0,
      pause: () => heard.push(`${id} off`),
    });
  drawn.forEach(draw);
  through.setPosts(ids);
  return { through, heard, show, draw };
}

test('one post follows another, and the first the last', () => {
  const { through, heard, show } = playlist(['a', 'b', 'c']);
  for (const id of ['a', 'b', 'c']) through.ended(id);
  expect(heard).toEqual(['a', 'b', 'c', 'a']);
  expect(show).toHaveBeenLastCalledWith(0);
  through.ended('b');
  expect(heard).toHaveLength(4);
});

test('play next goes first, once; replaying keeps to its post until it is switched off', () => {
  const { through, heard } = playlist(['a', 'b', 'c', 'd']);
  through.playNext('d');
  expect(through.toggleReplay('a')).toBe(true);
  through.ended('a');
  expect(through.toggleReplay('a')).toBe(false);
  through.ended('a');
  through.ended('d');
  expect(heard).toEqual(['a', 'a', 'd', 'a']);
  through.playNext('c');
  through.setPosts(['a', 'b', 'd']);
  through.ended('a');
  expect(heard.at(-1)).toBe('b');
});

test('the play-through goes on when posts move or go, also the one that plays', () => {
  const { through, heard } = playlist(['a', 'b', 'c']);
  through.ended('a');
  through.setPosts(['c', 'a', 'b']);
  through.ended('b');
  expect(heard).toEqual(['a', 'b', 'c']);
  through.setPosts(['a', 'b']);
  expect(heard.at(-1)).toBe('a');
  through.setPosts([]);
  expect(through.state.get().running).toBe(false);
});

test('a card that is not drawn yet plays when it comes, unless the play-through was stopped', () => {
  const { through, heard, draw } = playlist(['a', 'b', 'c'], { drawn: ['a'] });
  through.ended('a');
  expect(heard).toEqual(['a']);
  draw('b');
  expect(heard).toEqual(['a', 'b']);
  through.ended('b');
  through.toggle();
  draw('c');
  expect(heard).toEqual(['a', 'b', 'a off', 'b off']);
  through.toggle();
  expect(heard.at(-1)).toBe('a');
});

test('the play-through ends when the list drops the card that plays', () => {
  const { through } = playlist(['a', 'b']);
  through.setCard('b', null);
  expect(through.state.get().running).toBe(true);
  through.setCard('a', null);
  expect(through.state.get().running).toBe(false);
});

test('covered voices are passed over, and a list without any other ends', () => {
  const { through, heard, draw } = playlist(['a', 'b', 'c', 'd'], { drawn: ['a', 'b', 'd'], covered: 'acd' });
  expect(heard).toEqual(['b']);
  through.ended('b');
  draw('c');
  expect(heard).toEqual(['b', 'b']);

  expect(playlist(['a', 'c'], { covered: 'ac' }).through.state.get().running).toBe(false);
});

test('only the first list starts by itself', () => {
  const { through, heard } = playlist([]);
  through.setPosts(['a']);
  expect(heard).toEqual([]);
});
