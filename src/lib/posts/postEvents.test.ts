import { expect, test } from 'vitest';
import { holdPostDeleted, notifyPostDeleted, notifyPostReturned, onPostDeleted } from './postEvents';

test('a post that still falls to pieces leaves the lists once it has fallen', () => {
  const gone: string[] = [];
  const stop = onPostDeleted((id) => gone.push(id));
  const refused = holdPostDeleted('refused');
  refused();
  const letGo = holdPostDeleted('p1');
  notifyPostDeleted('p1');
  notifyPostDeleted('p1');
  notifyPostDeleted('p2');
  expect(gone).toEqual(['p2']);
  letGo();
  expect(gone).toEqual(['p2', 'p1']);
  stop();
});

test('a post that is needed in two places stays until both have let go, unless it comes back', () => {
  const [gone, told]: string[][] = [[], []];
  const stop = onPostDeleted((id) => gone!.push(id));
  for (const id of ['gone', 'back']) {
    const letGo = [holdPostDeleted(id, () => told!.push(id)), holdPostDeleted(id)];
    notifyPostDeleted(id);
    if (id === 'back') notifyPostReturned(id);
    letGo[0]!();
    letGo[0]!();
    expect(gone).not.toContain(id);
    letGo[1]!();
  }
  expect([gone, told]).toEqual([['gone'], ['gone', 'back']]);
  stop();
});
