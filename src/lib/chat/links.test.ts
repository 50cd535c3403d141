import { expect, test } from 'vitest';
import { linkAddress, linkBlue, splitLinks } from './links';

test.each([
  ['see kivo.app.', 'see [kivo.app].'],
  ['(https://a.b/c?d=1), then www.x.yz!', '([https://a.b/c?d=1]), then [www.x.yz]!'],
  ['write to anna@mail.com or @bo.dev', 'write to anna@mail.com or @bo.dev'],
  [
    'mail.information and shop.company are none, site.info is',
    'mail.information and shop.company are none, [site.info] is',
  ],
  ['one.com/path,two.org', '[one.com/path,two.org]'],
  ['one.com,two.org', '[one.com],[two.org]'],
  ['...', '...'],
])('%s', (text, marked) => {
  const pieces = splitLinks(text);
  expect(pieces.map(({ t, url }) => (url ? `[${t}]` : t)).join('')).toBe(marked);
});

test('long texts are not searched, addresses get a scheme, and the blue fits the bubble', () => {
  const long = `kivo.app ${'x'.repeat(3_992)}`;
  expect(splitLinks(long)).toEqual([{ t: long }]);
  expect([linkAddress('kivo.app'), linkAddress('HTTP://x')]).toEqual(['https://kivo.app', 'HTTP://x']);
  expect(['#ffffff', '#141414', 'white'].map(linkBlue)).toEqual(['#8ec5ff', '#1a63d6', '#2f7fe8']);
});
