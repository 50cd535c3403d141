import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { tokenInForce } from './accountInForce';
import { showToastTo, useToast } from './toastBus';

const Text = () => useToast()?.text ?? '';

test('what a page has begun is told to its own user, and to nobody who is on the phone by then', () => {
  tokenInForce.set('token of Ben');
  showToastTo('token of Anna', "Couldn't send your reply to @carl");
  expect(renderToStaticMarkup(<Text />)).toBe('');
  tokenInForce.set('token of Anna');
  showToastTo('token of Anna', "Couldn't send your reply to @carl");
  expect(renderToStaticMarkup(<Text />)).toMatch(/reply to @carl/);
});
