/*
 * Pins down how the client's requests behave when the server stalls, refuses, breaks off or
 * answers nonsense. Each test sets the answer function of a scripted server, makes a call, and
 * checks both the outcome and how many requests arrived. Where timing matters the client's timers
 * are frozen and moved by hand, after the request is known to have arrived. The general request
 * function and the sign-in client are held against each other, since they treat the same replies
 * differently.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { findServer } from '#/api/findServer';
import { post, setAuthExpiredHandler } from '#/api/request';
import { AuthClient } from '#/authClient';
import { VOICE_COMMENTS } from '#/lib/comments/adapters';
import { createCommentList } from '#/lib/comments/commentList';
import { wildServer, type Exchange } from './wild';

const wild = wildServer();
// The handler and the faked timers outlive a test, so they are reset even after a failure.
afterEach(() => {
  setAuthExpiredHandler(null);
  vi.useRealTimers();
});

/**
 * Turns success into text as well, so a call that should have failed shows up as "no error" in the
 * comparison.
 */
const messageOf = (call: Promise<unknown>) =>
  call.then(
    () => 'no error',
    (error: Error) => error.message,
  );
/** The client's clock stands still, however long the machine takes, and goes on as the answer says. */
function stopClock() {
  // Only these two functions are faked, so real network traffic goes on while the client's
  // timeouts stand still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  return (ms: number) => vi.advanceTimersByTimeAsync(ms);
}
/**
 * Wait for this before moving the clock, or time could pass before the request has reached the
 * server.
 */
const asked = (times: number) => expect.poll(() => wild.seen.length).toBe(times);

describe('a chat read', () => {
  const chats = { chats: [], requests: [] };
  // Sends the status and the start of the JSON, then never ends the reply.
  const hang = ({ reply }: Exchange) => void reply.writeHead(200).write('{"chats":');

  test('that stalls, even half way through its reply, is answered by a second copy', async () => {
    let firstClosed = false;
    wild.answer = (exchange) => {
      // The first request gets half a reply, the second a whole one.
      if (exchange.before > 0) return exchange.json(200, chats);
      exchange.reply.on('close', () => (firstClosed = true));
      hang(exchange);
    };
    const pass = stopClock();
    const read = post('/dm/list', { token: 't' });
    await asked(1);
    await pass(2_500);
    expect(await read).toEqual(chats);
    // Once the second copy has answered, the client must drop the stalled one rather than leave it
    // open.
    await expect.poll(() => firstClosed).toBe(true);
    expect(wild.seen).toHaveLength(2);
  });

  test('that is cut off sets out again at once, and one that answers in time goes alone', async () => {
    wild.answer = ({ before, reply, json }) => (before > 0 ? json(200, chats) : void reply.destroy());
    const pass = stopClock();
    // The clock is never moved here, so a repeat that waited for a timer would leave this call
    // hanging.
    await post('/dm/list', { token: 't' });
    expect(wild.seen).toHaveLength(2);

    wild.seen = [];
    let answer = () => {};
    // The reply is held until the test releases it. After 700 ms there must still be one request,
    // whereas the 2500 ms above bring a second.
    wild.answer = ({ json }) => void (answer = () => json(200, chats));
    const read = post('/dm/list', { token: 't' });
    await asked(1);
    await pass(700);
    answer();
    await read;
    expect(wild.seen).toHaveLength(1);
  });
});

test('a lost connection repeats a read once and a write never', async () => {
  // Each connection is broken without a reply, so the number of requests seen is the number of
  // tries.
  wild.answer = ({ reply }) => void reply.destroy();
  expect(await messageOf(post('/feeds/list', { token: 't' }))).toMatch(/^Couldn't reach the server/);
  expect(wild.seen).toHaveLength(2);
  wild.seen = [];
  expect(await messageOf(post('/presence/ping', { token: 't' }))).toMatch(/^Couldn't reach the server/);
  expect(wild.seen).toHaveLength(1);
});

test('a busy server is asked again after a pause', async () => {
  wild.answer = ({ before, json }) => (before > 0 ? json(200, {}) : json(429, { error: 'Slow down' }));
  const pass = stopClock();
  const ping = post('/presence/ping', { token: 't' });
  await asked(1);
  // The pause begins when the refusal has arrived.
  await expect.poll(() => pass(100).then(() => wild.seen.length)).toBe(2);
  await ping;
});

// The last column is the number of refusals before the comments come: with 5, the sixth request
// succeeds.
test.each([
  [429, 'Slow down', 5],
  [500, 'Something went wrong on the server', 1],
])('comments that a server in trouble didn’t bring (%i) come by themselves', async (status, error, times) => {
  wild.answer = ({ before, json }) =>
    before < times ? json(status, { error }) : json(200, { comments: [{ id: 'c1' }] });
  const pass = stopClock();
  const list = createCommentList('t', 'p1', VOICE_COMMENTS);
  const close = list.open();
  // The list is never asked to reload; only the clock moves, 500 ms a look, so the comment has to
  // come from the list's own retries.
  await expect.poll(() => pass(500).then(() => list.items.get())).toHaveLength(1);
  close();
});

// An error text from the server is shown as it is. An empty one or a body that is not JSON gives
// the status instead, but a success status or a body of null gives "bad reply". Suspensions and
// time-outs become sentences, while the block code passes through unchanged for the caller to
// read.
test.each([
  [500, '{"error":"The disk is full"}', 'The disk is full'],
  [502, '<html>Bad gateway</html>', 'Something went wrong (502)'],
  [400, '{"error":""}', 'Something went wrong (400)'],
  [400, 'null', 'Something went wrong (bad reply)'],
  [200, '<html>Sign in to this network</html>', 'Something went wrong (bad reply)'],
  [200, 'null', 'Something went wrong (bad reply)'],
  [403, '{"error":"BLOCKED_ME|They blocked you"}', 'BLOCKED_ME|They blocked you'],
  [403, '{"error":"SUSPENDED|spam"}', 'This account has been suspended.'],
  [403, '{"error":"RESTRICTED|4102444800|spam"}', 'Your account is on a time-out right now.'],
])('a reply of %i with %s fails with "%s"', async (status, text, message) => {
  wild.answer = ({ reply }) => void reply.writeHead(status).end(text);
  expect(await messageOf(post('/presence/ping', { token: 't' }))).toBe(message);
});

test('an expired session is told once a reply, and never by the sign-in client', async () => {
  let told = 0;
  setAuthExpiredHandler(() => (told += 1));
  wild.answer = ({ json }) => json(401, { error: 'Your session has expired' });
  expect(await messageOf(post('/presence/ping', { token: 't' }))).toBe('Your session has expired');
  expect(told).toBe(1);
  // The same 401 reaches the caller as an error, but the handler's count stays at 1.
  expect(await messageOf(new AuthClient(wild.address).session('t'))).toBe('Your session has expired');
  expect(told).toBe(1);
});

describe('the server that somebody names', () => {
  test('is found by a bare address too, and nothing else passes for one', async () => {
    // Only the username question gets a fitting answer. Other paths get an empty object, which is
    // valid JSON and still must not pass for the right server.
    wild.answer = ({ request, reply, json }) =>
      request.url?.startsWith('/auth/username_available')
        ? json(200, { available: true })
        : void reply.end('{}');
    const bare = wild.address.replace('http://', '');
    // Blanks and the closing slash are dropped and the scheme is added, so the result equals the
    // full address.
    expect(await findServer(` ${bare}/ `)).toBe(wild.address);
    expect(await messageOf(findServer(`${bare}/elsewhere`))).toMatch(/^Something other than Kivo/);
    expect(await messageOf(findServer('kivo example'))).toBe('That is no address.');
    wild.answer = ({ reply }) => void reply.destroy();
    expect(await messageOf(findServer(wild.address))).toMatch(/^Nothing answers there/);
  });
});

describe('the sign-in client', () => {
  test('passes conditions on as they came, takes an empty reply, and tries once', async () => {
    // The closing slash must not end up doubled in the path, which the check for "/auth/login"
    // below confirms.
    const client = new AuthClient(`${wild.address}/`);
    wild.answer = ({ json }) => json(403, { error: 'SUSPENDED|spam' });
    // The general request function turns this same reply into a sentence; here the caller gets the
    // raw code and reason.
    expect(await messageOf(client.session('t'))).toBe('SUSPENDED|spam');
    wild.answer = ({ reply }) => void reply.writeHead(200).end();
    expect(await client.logout('t')).toEqual({});
    wild.seen = [];
    wild.answer = ({ json }) => json(429, {});
    // There is no error text in the body, so the message falls back to the status. The single path
    // seen shows that even a busy server is not asked again.
    expect(await messageOf(client.login('anna', 'secret'))).toBe('Something went wrong (429)');
    expect(wild.seen.map((it) => it.path)).toEqual(['/auth/login']);
  });

  test('tells a name that is taken from a server that can not be asked', async () => {
    const client = new AuthClient(wild.address);
    wild.answer = ({ json }) => json(200, { available: true });
    expect(await client.usernameAvailable('an na&u=x')).toBe(true);
    // The blank, "&" and "=" are escaped, so the name stays one value and can't add a parameter of
    // its own.
    expect(wild.seen[0]?.path).toBe('/auth/username_available?u=an%20na%26u%3Dx');
    wild.answer = ({ json }) => json(400, { error: 'No' });
    expect(await client.usernameAvailable('anna')).toBe(false);
    wild.answer = ({ reply }) => void reply.destroy();
    // Three outcomes are kept apart: true for a free name, false when the server refuses it, and
    // null when no answer came. Callers must not treat null as taken.
    expect(await client.usernameAvailable('anna')).toBeNull();
  });
});
