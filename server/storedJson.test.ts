import { expect, test } from 'vitest';
import { asStored, writeAnswer } from './storedJson';

test('stored values stand in an answer as they are, each in its place', () => {
  const words = ['\\u0000', '"share"', '\0'];
  const answer = { items: [asStored('[{"x":0.50}]'), asStored('[]')], words, last: asStored('{"a":null}') };
  expect(writeAnswer(answer)).toBe(
    `{"items":[[{"x":0.50}],[]],"words":${JSON.stringify(words)},"last":{"a":null}}`,
  );
  expect(writeAnswer({ words })).toBe(JSON.stringify({ words }));
});
