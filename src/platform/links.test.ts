import { expect, test } from 'vitest';
import { canOpenLink, openLink } from './links.web';
import { Unavailable } from './unavailable';

test.each([
  'javascript:alert(1)',
  ' javascript:alert(1)',
  'data:text/html,x',
  'whatsapp://send?text=x',
  '/here',
])('the browser does not open %j', async (address) => {
  expect(await canOpenLink(address)).toBe(false);
  await expect(openLink(address)).rejects.toThrow(Unavailable);
});
