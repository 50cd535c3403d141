import { expect, test } from 'vitest';
import { holdPostDeleted, notifyPostDeleted, onPostDeleted } from './postEvents';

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
