import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { request, type IncomingHttpHeaders, type IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { callsOf, message } from '../tests/app/calls';
import { startServer, type TestServer } from '../tests/server';
import { claimFolder } from './folder';
import { readSettings, StartError } from './settings';

let server: TestServer;
let web: string;
beforeAll(async () => {
  web = mkdtempSync(join(tmpdir(), 'kivo-web-'));
  mkdirSync(join(web, 'js'));
  writeFileSync(join(web, 'index.html'), '<title>Kivo</title>');
  writeFileSync(join(web, 'js', `app-${'0123456789abcdef'.repeat(2)}.js`), 'run()');
  server = await startServer({ web });
});
afterAll(async () => {
  await server.close();
  rmSync(web, { recursive: true });
});

/** Unlike fetch it sends any Host header and any path. */
function get(path: string, headers: Record<string, string> = {}, method = 'GET') {
  return new Promise<{ status?: number; headers: IncomingHttpHeaders; body: string }>((resolve, reject) => {
    const { hostname, port } = new URL(server.address);
    const call = request({ hostname, port, path, headers, method }, (reply) => {
      let body = '';
      reply.setEncoding('utf8').on('data', (text: string) => (body += text));
      reply.on('end', () => resolve({ status: reply.statusCode, headers: reply.headers, body }));
    });
    call.on('error', reject).end();
  });
}

describe('the web client', () => {
  const page = { Accept: 'text/html,*/*' };

  test('is served, its start page for every address of a page', async () => {
    for (const path of ['/', '/index.html', '/some/page?x=1']) {
      expect(await get(path, page)).toMatchObject({ status: 200, body: '<title>Kivo</title>' });
    }
    const script = await get(`/js/app-${'0123456789abcdef'.repeat(2)}.js`);
    expect(script.headers).toMatchObject({
      'content-type': 'text/javascript; charset=utf-8',
      'cache-control': expect.stringContaining('immutable'),
    });
    expect(script.headers).not.toHaveProperty('content-encoding');
  });

  test('travels packed where that is understood', async () => {
    const reply = await fetch(`${server.address}/`, { headers: { Accept: 'text/html' } });
    expect(reply.headers.get('content-encoding')).toBe('gzip');
    expect(await reply.text()).toBe('<title>Kivo</title>');
  });

  test.each(['/../package.json', '/%2e%2e/package.json', '/js/../../etc/passwd', '/js/missing.js'])(
    'has nothing at %s',
    async (path) => expect((await get(path)).status).toBe(404),
  );

  test('an address that can’t be read is refused', async () => expect((await get('/%ff')).status).toBe(400));
});

test('a long answer travels packed where that is understood, a short one as it is', async () => {
  const session = await server.newAccount('Packer');
  await callsOf(server, session)('/dm/send', message(session, 'a note to myself '.repeat(80)));
  const ask = (path: string, headers = {}) =>
    fetch(server.address + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Origin: 'http://localhost:8081', ...headers },
      body: JSON.stringify({ token: session.token }),
    });
  const long = await ask('/dm/list');
  expect(Object.fromEntries(long.headers)).toMatchObject({
    'content-encoding': 'gzip',
    vary: 'Origin, Accept-Encoding',
  });
  const plain = await ask('/dm/list', { 'Accept-Encoding': 'identity' });
  expect(plain.headers.get('content-encoding')).toBeNull();
  expect(await long.json()).toEqual(await plain.json());
  expect((await ask('/rings')).headers.get('content-encoding')).toBeNull();
});

describe('a page from elsewhere', () => {
  const preflight = (Origin: string, path = '/auth/login') => get(path, { Origin }, 'OPTIONS');

  test('may call only from this machine', async () => {
    const bundler = 'http://localhost:8081';
    expect((await preflight(bundler)).headers['access-control-allow-origin']).toBe(bundler);
    for (const Origin of ['https://example.com', 'null', 'http://localhost.example.com']) {
      expect((await preflight(Origin)).headers).not.toHaveProperty('access-control-allow-origin');
    }
  });

  test('never reads the outbox', async () => {
    server.app.outbox.send('ann@example.com', '<b>123456</b>');
    const shown = await get('/outbox', { Origin: 'http://localhost:8081' });
    expect(shown.status).toBe(200);
    expect(shown.body).toContain('&lt;b&gt;123456');
    expect(shown.headers).not.toHaveProperty('access-control-allow-origin');
    expect((await get('/outbox', { Host: 'rebound.example.com' })).status).toBe(403);
    expect((await get('/outbox', { 'X-Forwarded-For': '203.0.113.7' })).status).toBe(403);
  });
});

test('a fault inside is told without its inside', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const broken = vi.spyOn(server.app.media, 'viewerWith').mockImplementation(() => {
    throw new Error('secret path');
  });
  const reply = await get('/media/x?k=very-secret');
  expect(reply).toMatchObject({ status: 500, body: '{"error":"Something went wrong on the server"}' });
  expect(JSON.stringify(log.mock.calls)).not.toContain('very-secret');
  broken.mockRestore();
  log.mockRestore();
});

test('odd bodies are refused or ignored, and are no fault inside', async () => {
  const { token } = await server.newAccount('Odd');
  const status = async (path: string, body: string) =>
    (
      await fetch(`${server.address}${path}`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: `{"token":"${token}",${body}}`,
      })
    ).status;
  const odd = '[{"toString":1},null,7]';
  expect(await status('/stories/ring_status', `"user_ids":${odd}`)).toBe(200);
  expect(await status('/people/connect_contacts', `"contacts":${odd}`)).toBe(200);
  expect(await status('/visual/tag', '"tag":{"toString":1}')).toBe(400);
  const deep = `${'{"a":'.repeat(200_000)}1${'}'.repeat(200_000)}`;
  expect(await status('/debug/timing', `"kind":"x","steps":${deep}`)).toBe(400);
});

test('a long call is read for who may make it alone', async () => {
  const { token } = await server.newAccount('Long');
  const long = 'long '.repeat(30_000);
  const answer = async (path: string, body: string) => {
    const headers = { 'Content-Type': 'application/json' };
    const reply = await fetch(server.address + path, { method: 'POST', headers, body });
    return `${reply.status} ${((await reply.json()) as { error: string }).error}`;
  };
  const expired = '401 Your session has expired. Log in again.';
  // Were it read, it would be found to end too soon.
  expect(await answer('/profile/update', `{"bio":"${long}`)).toBe(expired);
  expect(await answer('/profile/update', `{"token":"made-up","bio":"${long}`)).toBe(expired);
  expect(await answer('/profile/update', `{"bio":"${long}","token":"${token}"}`)).toBe(
    '400 Your bio is too long',
  );
  expect(await answer('/auth/login', `{"identifier":"${long}"}`)).toMatch(/^400/);
});

test('of calls whose senders have hung up, those are carried out that change something', async () => {
  const { token, user } = await server.newAccount('Hasty');
  const { fastify, people, sessions } = server.app;
  const hangUp = (call: IncomingMessage) => call.once('end', () => call.socket.destroy());
  const read = vi.spyOn(sessions, 'caller');
  fastify.server.prependListener('request', hangUp);
  const send = (path: string, body: object) =>
    fetch(server.address + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ token, ...body }),
    }).catch(() => undefined);
  await send('/posts/comments', { post_id: 'x' });
  await send('/account/suggestions', { on: false });
  await send('/auth/logout', {});
  fastify.server.off('request', hangUp);
  await vi.waitFor(() => expect(sessions.ownerOf(token)).toBeUndefined(), 15_000);
  expect(read).toHaveBeenCalledTimes(2);
  expect(people.byId(user.user_id)?.suggestible).toBe(0);
});

test('whoever stands still in the middle of an answer is cut off, but for a held poll and a paused video', async () => {
  const { fastify, media, emit, settings } = server.app;
  const { token, user } = await server.newAccount('Still');
  const headers = { 'X-Auth-Token': token, 'Content-Type': 'application/octet-stream' };
  /** More than what the system itself holds for a connection. */
  const long = 'KIVOEM01'.repeat(4_000_000);
  const sent = await fetch(`${server.address}/media/upload`, { method: 'POST', headers, body: long });
  const { media_id } = (await sent.json()) as { media_id: string };
  const video = await fetch(`${server.address}/media/${media_id}?k=${media.keyOf(user.user_id)}`);
  const poll = async (after: number) => {
    const reply = await fetch(`${server.address}/poll?after=${after}&wait=30`, { headers });
    return (await reply.json()) as { cursor: number; events: unknown[] };
  };
  const held = poll((await poll(-1)).cursor);

  const { stalledSeconds } = settings;
  settings.stalledSeconds = 1;
  onTestFinished(() => void (settings.stalledSeconds = stalledSeconds));
  vi.spyOn(media, 'keyOf').mockReturnValueOnce(long);
  const cut = new Promise<unknown>((resolve) => {
    fastify.server.on('request', ({ url, socket }: IncomingMessage) => {
      if (url === '/media/key') socket.once('close', resolve);
    });
  });
  const unread = await fetch(`${server.address}/media/key`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'Accept-Encoding': 'identity' },
    body: JSON.stringify({ token }),
  });
  await cut;
  await expect(unread.text()).rejects.toThrow();

  emit(user.user_id, { type: 'restricted' });
  expect((await held).events).toHaveLength(1);
  expect((await video.arrayBuffer()).byteLength).toBe(long.length);
  vi.restoreAllMocks();
});

test('a port in use is told in a sentence', async () => {
  const port = Number(new URL(server.address).port);
  await expect(startServer({ port })).rejects.toThrow(
    new StartError(`Port ${port} is in use. End what runs there, or choose another one with KIVO_PORT.`),
  );
});

test('a data folder has one server, and is free again when that was ended hard', async () => {
  const data = mkdtempSync(join(tmpdir(), 'kivo-claimed-'));
  const env = { ...process.env, KIVO_DATA: data, KIVO_PORT: '0' };
  const first = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts', '--empty'], { env });
  await once(first.stdout, 'data');
  expect(() => claimFolder(data)).toThrow(
    new StartError(
      `A server runs with the data folder ${data} already. End it, or choose another folder with KIVO_DATA.`,
    ),
  );
  first.kill('SIGKILL');
  await once(first, 'exit');
  claimFolder(data);
  rmSync(data, { recursive: true });
});

test('managing a data folder that is not there says so, and makes none', () => {
  const folder = join(web, 'no-data');
  const args = ['--import', 'tsx', 'server/manage.ts', 'admin', 'anna'];
  const env = { ...process.env, KIVO_DATA: folder };
  const { status, stderr } = spawnSync(process.execPath, args, { env, encoding: 'utf8' });
  expect([status, stderr]).toEqual([1, expect.stringContaining(`no data of a server in ${folder}`)]);
  expect(existsSync(folder)).toBe(false);
});

test('managing takes on and off in any letters, and does nothing on words that it does not know', async () => {
  const [tomas, old] = await Promise.all(['Tomas', 'Old'].map((name) => server.newAccount(name)));
  const { db, people, settings } = server.app;
  db.run('UPDATE accounts SET is_admin = 1 WHERE id = ?', old!.user.user_id);
  const env = { ...process.env, KIVO_DATA: settings.data };
  const manage = async (...words: string[]) => {
    const args = ['--import', 'tsx', 'server/manage.ts', ...words];
    return ((await once(spawn(process.execPath, args, { env }), 'exit')) as [number])[0];
  };
  const runs = [
    manage('admin', 'tomas', 'false'),
    manage('admin', 'old', 'OFF'),
    // Its reply would be "see" alone.
    manage('rule', 'tomas', 'hello', 'see', 'you'),
  ];
  expect(await Promise.all(runs)).toEqual([1, 0, 1]);
  expect([tomas, old].map((of) => people.byId(of!.user.user_id)?.is_admin)).toEqual([0, 0]);
  expect(db.all('SELECT * FROM reply_rules')).toEqual([]);
});

test.each([
  [{ KIVO_PORT: '80a' }, /^KIVO_PORT must be a whole number from 0 to 65535, not "80a"\.$/],
  [{ KIVO_PORT: '1.5' }, /^KIVO_PORT/],
  [{ KIVO_UPLOAD_MB: '0' }, /^KIVO_UPLOAD_MB/],
  [{ KIVO_RELAYS: '[{}]' }, /^KIVO_RELAYS/],
  [{ KIVO_RELAYS: '[{"urls": 5}]' }, /^KIVO_RELAYS/],
  [{ KIVO_CAPTIONS: 'missing-recogniser --fast' }, /^KIVO_CAPTIONS begins with "missing-recogniser"/],
])('the wrong setting %o is told in a sentence', (env, text) => {
  expect(() => readSettings(env)).toThrow(text);
  expect(readSettings({}).host).toBe('127.0.0.1');
});
