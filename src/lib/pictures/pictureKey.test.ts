import { expect, test } from 'vitest';
import { addressed } from './pictureKey';

test.each([
  ['https://kivo.example/media/a?k=1', undefined, 'https://kivo.example/media/a'],
  ['https://kivo.example/media/a?k=1', 'poster', 'poster'],
  ['https://kivo.example/media/a', undefined, undefined],
  ['https://elsewhere.example/picture?id=7', undefined, undefined],
])('%s with the key %s is kept under %s', (uri, given, cacheKey) =>
  expect(addressed(uri, given)).toEqual(cacheKey ? { uri, cacheKey } : { uri }),
);
