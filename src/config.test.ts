import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import '../tests/wire/setup';
import {
  DEFAULT_SERVER_URL,
  iceServers,
  loadIceConfig,
  loadServerUrl,
  SERVER_URL,
  setServerUrl,
  setTurn,
} from './config';
import { getSecret } from './tokenStore';

beforeEach(() => localStorage.clear());
afterEach(() => vi.unstubAllGlobals());

test.each([
  ['  http://10.0.0.5:8787/ ', 'http://10.0.0.5:8787'],
  ['HTTPS://kivo.test//', 'HTTPS://kivo.test/'],
  ['ftp://kivo.test', null],
  ['https:///kivo', null],
  ['https://.kivo', null],
  ['https://ki vo.test', null],
  ['   ', null],
])('the server address "%s" becomes %s', async (text, accepted) => {
  await setServerUrl('http://before.test');
  expect(await setServerUrl(text)).toBe(accepted ?? DEFAULT_SERVER_URL);
  expect(localStorage.getItem('morvex.serverUrl')).toBe(accepted);
  expect(await loadServerUrl()).toBe(SERVER_URL);
});

describe('relays for calls', () => {
  const mine = { urls: 'turn:mine.test', username: 'me', credential: 'hidden' };
  const stored = () => localStorage.getItem('morvex.turn') ?? '';

  test("are the server's, else the person's own", async () => {
    await setTurn({ url: mine.urls, username: 'me', credential: 'hidden' });
    const theirs = [{ urls: 'turn:a.test' }, { urls: 'turn:b.test' }];
    vi.stubGlobal('fetch', async () => Response.json({ servers: theirs }));
    expect((await loadIceConfig('t')).slice(1)).toEqual(theirs);
    vi.stubGlobal('fetch', async () => Response.json({ error: 'No' }, { status: 500 }));
    expect((await loadIceConfig('t')).slice(1)).toEqual([mine]);
    expect((await setTurn({ url: mine.urls })).slice(1)).toEqual([{ urls: mine.urls }]);
    expect(await getSecret('morvex.turn')).toBe('');
  });

  test('keep their credential out of plain storage, also one that was there', async () => {
    localStorage.setItem(
      'morvex.turn',
      JSON.stringify({ url: mine.urls, username: 'me', credential: 'hidden' }),
    );
    expect((await loadIceConfig(null)).slice(1)).toEqual([mine]);
    expect(JSON.parse(stored())).toEqual({ url: mine.urls, username: 'me' });
    expect((await loadIceConfig(null)).slice(1)).toEqual([mine]);
    await setTurn({});
    expect(stored()).toBe('');
    expect(iceServers().some(({ urls }) => String(urls).startsWith('turn:mine'))).toBe(false);
  });
});
