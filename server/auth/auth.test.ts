import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { AuthClient } from '#/authClient';
import type { SessionReply, TwoFactorChallenge } from '#/contract/auth';
import { skip } from '../../tests/later';
import { PASSWORD, startServer, type TestServer } from '../../tests/server';
import { deleteAccount } from '../people/standing';
import { networkOf } from '../route';
import { hashPassword } from './hash';
import { totp } from './proofs';
import { readBirthDate } from './signUp';

let server: TestServer;
let client: AuthClient;
beforeAll(async () => {
  server = await startServer();
  client = new AuthClient(server.address);
});
afterAll(() => server.close());

const why = (call: Promise<unknown>) =>
  call.then(
    () => 'no refusal',
    (error: Error) => error.message,
  );
const wrong = (code: string) => (code === '000000' ? '000001' : '000000');
const birth = { birth_year: 1995, birth_month: 4, birth_day: 12 };

describe('signing up', () => {
  const fields = (ticket: string, username: string) => ({
    ticket,
    username,
    password: PASSWORD,
    name: 'Cleo',
    ...birth,
  });
  async function ticketFor(target: string, typed = target) {
    await client.registerStart(typed);
    return (await client.registerVerify(typed, server.codeFor(target))).ticket;
  }

  test('takes a phone number in any spelling, once', async () => {
    const ticket = await ticketFor('9876543210', '+91 98765 43210');
    const { user } = await client.registerComplete(fields(ticket, 'cleo'));
    expect(user).toMatchObject({ username: 'cleo', email: null, has_phone: true, restriction: null });
    // The reply may have been lost.
    const again = await client.registerComplete(fields(ticket, 'cleo'));
    expect(again.user.user_id).toBe(user.user_id);
    expect((await client.session(again.token)).user.username).toBe('cleo');
    for (const typed of ['98765 43210', '919876543210', '@Cleo'])
      expect(await client.login(typed, PASSWORD)).toMatchObject({ user: { username: 'cleo' } });
    for (const other of [
      fields(ticket, 'cleopatra'),
      { ...fields(ticket, 'cleo'), password: 'a guess of it' },
    ])
      expect(await why(client.registerComplete(other))).toMatch(/Log in instead/);
    expect(await why(client.registerStart('9876543210'))).toMatch(/Log in instead/);
  });

  test('nobody takes a phone number as their username; where somebody has one, both of them log in by it', async () => {
    const [owner, other] = [await ticketFor('9876500001'), await ticketFor('rob@example.com')];
    expect(await why(client.registerComplete(fields(other, '9876500001')))).toMatch(/taken/);
    await client.registerComplete(fields(owner, 'rhea'));
    await client.registerComplete({ ...fields(other, 'rob'), password: 'another-password' });
    server.app.db.run("UPDATE accounts SET username = '9876500001' WHERE username = 'rob'");
    expect(await client.login('9876500001', PASSWORD)).toMatchObject({ user: { username: 'rhea' } });
    expect(await client.login('9876500001', 'another-password')).toMatchObject({
      user: { username: '9876500001' },
    });
    expect(await why(client.login('9876500001', 'neither of them'))).toMatch(/wrong/);
  });

  test('keeps the ticket when something else is refused', async () => {
    await server.newAccount('Dora');
    const ticket = await ticketFor('dan@example.com');
    const refusals: [object, RegExp][] = [
      [{ username: 'DORA' }, /taken/],
      [{ username: 'no spaces' }, /3 to 30/],
      [{ password: 'short' }, /8 characters/],
      [{ birth_year: new Date().getFullYear() - 11 }, /at least 13/],
      [{ invite_code: 'NOBODY' }, /doesn't exist/],
    ];
    for (const [change, text] of refusals) {
      expect(await why(client.registerComplete({ ...fields(ticket, 'dan'), ...change }))).toMatch(text);
    }
    const { invite_code, id } = server.app.people.byUsername('dora')!;
    const { user } = await client.registerComplete({ ...fields(ticket, 'dan'), invite_code });
    expect(server.app.people.byId(user.user_id)?.invited_by).toBe(id);
  });

  test('gives a code five tries, and only to the newest one', async () => {
    await client.registerStart('eve@example.com');
    const old = server.codeFor('eve@example.com');
    await client.registerStart('eve@example.com');
    const code = server.codeFor('eve@example.com');
    if (old !== code) expect(await why(client.registerVerify('eve@example.com', old))).toMatch(/isn't right/);
    for (let tries = 0; tries < 5; tries += 1)
      await why(client.registerVerify('eve@example.com', wrong(code)));
    expect(await why(client.registerVerify('eve@example.com', code))).toMatch(/Too many wrong codes/);
  });

  test('judges a birthday by the day that some phone may have', () => {
    const noon = Date.UTC(2026, 2, 9, 12);
    const read = (...date: unknown[]) => {
      try {
        return readBirthDate(date[0], date[1], date[2], noon);
      } catch (error) {
        return (error as Error).message;
      }
    };
    expect(read(2013, 3, 9)).toBe('2013-03-09');
    expect(read(2013, 3, 10)).toBe('2013-03-10');
    expect(read(2013, 3, 11)).toBe('You need to be at least 13 to use Kivo.');
    expect(read(2000, 2, 29)).toBe('2000-02-29');
    for (const date of [[2001, 2, 29], [2000, 4, 31], [99, 1, 1], ['2000', 1, 1], []]) {
      expect(read(...date)).toBe("That's not a real date.");
    }
    expect(read(1900, 1, 1)).toBe('Check that date.');
  });
});

describe('a second factor', () => {
  const challenge = async (name: string) => (await client.login(name, PASSWORD)) as TwoFactorChallenge;

  test('asks for a code that the log-in itself sent when there is one method', async () => {
    const { token } = await server.newAccount('Fay');
    await client.twofaEmailSetup(token, ' Codes@Example.com ');
    const code = server.codeFor('codes@example.com');
    expect(await why(client.twofaEmailEnable(token, code, 'other@example.com'))).toMatch(/isn't right/);
    await client.twofaEmailEnable(token, code, 'codes@example.com');

    const asked = await challenge('fay');
    expect(asked).toMatchObject({ twofa_required: true, methods: ['email'], email: 'c•••@example.com' });
    const right = server.codeFor('codes@example.com');
    expect(right).not.toBe(code);
    expect(await why(client.login2fa(asked.pending, 'email', wrong(right)))).toMatch(/isn't right/);
    const session = await client.login2fa(asked.pending, 'email', right);
    expect((await client.session(session.token)).user.email_2fa_enabled).toBe(true);
    expect(await why(client.login2fa(asked.pending, 'email', right))).toMatch(/password again/);
  });

  test('offers a choice of several, and each is switched off by its own code', async () => {
    const { token, user } = await server.newAccount('Gil');
    const { phone } = await client.twofaSmsSetup(token, '0 91234 56789');
    await client.twofaSmsEnable(token, phone, server.codeFor(phone));
    const secret = Buffer.from('12345678901234567890');
    server.app.db.run('UPDATE accounts SET totp_secret = ? WHERE id = ?', secret, user.user_id);

    const sent = () => server.app.outbox.letters(phone).length;
    const before = sent();
    const asked = await challenge('gil@example.com');
    expect(asked).toMatchObject({ methods: ['sms', 'totp'], phone: '••••••6789', email: null });
    expect(sent()).toBe(before);
    await client.login2faChoose(asked.pending, 'sms');
    expect(sent()).toBe(before + 1);

    const current = totp(secret, Math.floor(Date.now() / 30_000));
    await client.login2fa(asked.pending, 'totp', current);
    await client.twofaDisable(token, current);
    await client.twofaSmsDisableStart(token);
    await client.twofaSmsDisable(token, server.codeFor(phone));
    expect(await client.login('gil', PASSWORD)).toHaveProperty('token');
  });

  test("reads an authenticator's codes as the standard's own examples have them", () => {
    const secret = Buffer.from('12345678901234567890');
    expect([59, 1111111109, 20000000000].map((time) => totp(secret, Math.floor(time / 30)))).toEqual([
      '287082',
      '081804',
      '353130',
    ]);
  });
});

describe('a forgotten password', () => {
  test('is replaced with a code, and the phone that did it stays signed in', async () => {
    const { token } = await server.newAccount('Hal');
    for (let tries = 0; tries < 20; tries += 1) await why(client.login('hal', 'a guess of it'));
    expect(await why(client.login('hal', PASSWORD))).toMatch(/tried too often/);
    await client.forgotStart('hal@example.com');
    const { ticket } = await client.forgotVerify('hal@example.com', server.codeFor('hal@example.com'));
    await client.forgotComplete(ticket, 'another-password');
    // Its reply may have been lost.
    await client.forgotComplete(ticket, 'another-password');
    expect(await why(client.forgotComplete(ticket, 'third-password'))).toMatch(/new code/);
    expect(await why(client.login('hal', PASSWORD))).toMatch(/wrong/);
    await client.session(token);
    expect(await client.login('hal', 'another-password')).toHaveProperty('token');
    await client.changePassword(token, 'another-password', PASSWORD);
    await client.changePassword(token, 'another-password', PASSWORD);
    expect(await why(client.changePassword(token, 'another-password', 'third-password'))).toMatch(/wrong/);
    expect(await client.login('hal', PASSWORD)).toHaveProperty('token');
  });

  test('tells nobody who has an account', async () => {
    const answers = async (address: string) => [
      await why(client.forgotStart(address)),
      await why(client.forgotVerify(address, 'abcdef')),
    ];
    expect(await answers('nobody@example.com')).toEqual(await answers('hal@example.com'));
    expect(server.app.outbox.letters('nobody@example.com')).toEqual([]);
  });
});

describe('guessing', () => {
  /** As a proxy on this machine hands it on. */
  async function callFrom(network: string, path: string, body: object): Promise<string> {
    const headers = { 'Content-Type': 'application/json', 'X-Forwarded-For': `10.1.1.1, ${network}` };
    const reply = await fetch(server.address + path, { method: 'POST', headers, body: JSON.stringify(body) });
    return reply.ok ? 'right' : ((await reply.json()) as { error: string }).error;
  }
  const [stranger, owner] = ['203.0.113.7', '198.51.100.20'];

  test('codes gets slower each time, and never locks their owner out', async () => {
    await server.newAccount('Wes');
    const identifier = 'wes@example.com';
    const tryCode = (network: string, code: string) =>
      callFrom(network, '/auth/forgot/verify', { identifier, code });
    let time = Date.now();
    vi.useFakeTimers({ toFake: ['Date'], now: time });
    try {
      for (const minutes of [10, 20, 40]) {
        for (let codes = 0; codes < 4; codes += 1) {
          await client.forgotStart(identifier);
          for (let tries = 0; tries < 5; tries += 1)
            expect(await tryCode(stranger, 'abcdef')).toMatch(/isn't right/);
          expect(await tryCode(stranger, 'abcdef')).toMatch(/Too many wrong codes/);
        }
        await client.forgotStart(identifier);
        expect(await tryCode(stranger, server.codeFor(identifier))).toContain(`Wait ${minutes} minutes`);
        expect(await tryCode(owner, server.codeFor(identifier))).toBe('right');
        vi.setSystemTime((time += minutes * 60_000 + 1000));
        skip(minutes * 60_000 + 1000);
      }
    } finally {
      vi.useRealTimers();
    }
  });

  test('reset codes from ever new networks ends for the day, and for nothing else', async () => {
    const { token } = await server.newAccount('Wyn');
    const identifier = 'wyn@example.com';
    const tryCode = (code: string, network = owner) =>
      callFrom(network, '/auth/forgot/verify', { identifier, code });
    const time = Date.now();
    vi.useFakeTimers({ toFake: ['Date'], now: time });
    try {
      await client.forgotStart(identifier);
      for (let net = 0; net < 200; net += 1)
        expect(await tryCode('abcdef', `2001:db8:5:${net.toString(16)}::1`)).toMatch(/isn't right/);
      expect(await tryCode(server.codeFor(identifier))).toContain('Wait 24 hours');
      await client.forgotStart(identifier);
      expect(await tryCode(server.codeFor(identifier))).toMatch(/tried too often/);
      await client.emailChangeVerifyStart(token);
      await client.emailChangeVerifyComplete(token, server.codeFor(identifier));

      vi.setSystemTime(time + 86_400_000);
      skip(86_400_000);
      await client.forgotStart(identifier);
      expect(await tryCode(server.codeFor(identifier))).toBe('right');
    } finally {
      vi.useRealTimers();
    }
  });

  test('passwords locks out the network that it comes from, however the account is named', async () => {
    await server.newAccount('Xan');
    const logIn = (network: string, identifier: string, password = PASSWORD) =>
      callFrom(network, '/auth/login', { identifier, password });
    const names = ['xan', ' XAN', 'xan\0', '\0xan@example.com', 'xan@example.com'];
    for (let tries = 0; tries < 20; tries += 1)
      expect(await logIn(stranger, names[tries % 5]!, 'a guess of it')).toMatch(/is wrong/);
    for (const name of names) expect(await logIn(stranger, name)).toMatch(/tried too often/);
    expect(await logIn(owner, 'Xan')).toBe('right');
    // Guesses at names that nobody has wash nothing away.
    for (let name = 0; name < 100_001; name += 1) server.app.limits.guess(`password nobody${name}`, stranger);
    expect(await logIn(stranger, 'xan')).toMatch(/tried too often/);
  });

  test('asks for no more codes by adding signs that nobody sees', async () => {
    await server.newAccount('Yan');
    const ask = (signs: number) =>
      callFrom(stranger, '/auth/forgot/start', { identifier: `${'\0'.repeat(signs)}yan@example.com` });
    for (let codes = 0; codes < 10; codes += 1) expect(await ask(codes)).toBe('right');
    expect(await ask(11)).toMatch(/tried too often/);

    // Who owns the address goes on with the newest one that came.
    const identifier = 'yan@example.com';
    const newest = server.codeFor(identifier);
    expect(await callFrom(owner, '/auth/forgot/start', { identifier })).toBe('right');
    expect(server.codeFor(identifier)).toBe(newest);
    expect(await callFrom(owner, '/auth/forgot/verify', { identifier, code: newest })).toBe('right');
    expect(await callFrom(owner, '/auth/forgot/start', { identifier })).toBe('right');
    expect(server.codeFor(identifier)).not.toBe(newest);
  });

  test.each([
    ['127.0.0.1', '127.0.0.1'],
    ['::ffff:192.0.2.1', '192.0.2.1'],
    ['2001:db8:1:2:3:4:5:6', '2001:db8:1:2'],
    ['2001:db8::5:6', '2001:db8:0:0'],
    ['::1', '0:0:0:0'],
    ['1:2:3:4:5::6:7:8:9', '1:2:3:4'],
    ['192.0.2.1:50123', '192.0.2.1'],
    ['[2001:db8:1:2::6]:50123', '2001:db8:1:2'],
  ])('from %s comes from the network %s', (ip, network) => expect(networkOf({ ip })).toBe(network));
});

test('a password that is replaced while it is checked proves nothing any more', async () => {
  const { token, user } = await server.newAccount('Vic');
  const replaced = await hashPassword('the-new-password');
  const remove = async () => {
    const request = { method: 'POST', headers: { 'Content-Type': 'application/json' } };
    const body = JSON.stringify({ token, password: PASSWORD });
    const reply = await fetch(`${server.address}/account/delete`, { ...request, body });
    if (!reply.ok) throw new Error(((await reply.json()) as { error: string }).error);
  };
  const uses = [
    () => client.login('vic', PASSWORD),
    () => client.changePassword(token, PASSWORD, 'a-third-password'),
    remove,
  ];
  const old = server.app.people.byId(user.user_id)!.password;
  const setPassword = (hash: string) =>
    server.app.db.run('UPDATE accounts SET password = ? WHERE id = ?', hash, user.user_id);
  for (const use of uses) {
    setPassword(old);
    vi.spyOn(server.app.limits, 'guess').mockImplementationOnce(
      () => void setImmediate(() => setPassword(replaced)),
    );
    expect(await why(use())).toMatch(/wrong|isn't right/);
    expect(server.app.people.byId(user.user_id)?.password).toBe(replaced);
  }
});

test('a log-in whose caller has hung up waits for no turn', async () => {
  const { user } = await server.newAccount('Pia');
  const { db, fastify, limits } = server.app;
  const sessions = () => db.all('SELECT 1 FROM sessions WHERE account_id = ?', user.user_id).length;
  let others: Promise<unknown> = Promise.resolve();
  vi.spyOn(limits, 'guess').mockImplementationOnce(() => {
    others = Promise.all(['one', 'two'].map((password) => hashPassword(password)));
    fastify.server.closeAllConnections();
  });
  expect(await why(client.login('pia', PASSWORD))).not.toBe('no refusal');
  await others;
  await client.login('pia', PASSWORD);
  expect(sessions()).toBe(2);
});

test('an email moves only for who still has the old one', async () => {
  const { token } = await server.newAccount('Ida');
  expect(await why(client.emailChangeStart(token, 'new@example.com', null))).toMatch(/current email first/);
  const prove = async () => {
    await client.emailChangeVerifyStart(token);
    return client.emailChangeVerifyComplete(token, server.codeFor('ida@example.com'));
  };
  const [{ ticket }, unused] = [await prove(), await prove()];
  await client.forgotStart('ida@example.com');
  const reset = await client.forgotVerify('ida@example.com', server.codeFor('ida@example.com'));
  expect(await why(client.emailChangeStart(token, 'HAL@example.com', ticket))).toMatch(/in use/);
  const { email } = await client.emailChangeStart(token, 'New@Example.com', ticket);
  const { user } = await client.emailChangeComplete(token, email, server.codeFor(email), ticket);
  expect(user.email).toBe('new@example.com');
  for (const old of [ticket, unused.ticket])
    expect(await why(client.emailChangeStart(token, 'ida@example.com', old))).toMatch(/current email first/);
  expect(await why(client.forgotComplete(reset.ticket, 'another-password'))).toMatch(/new code/);
});

test('a username changes three times in five days', async () => {
  const { token } = await server.newAccount('Jon');
  for (const name of ['jon.1', 'JON_2', 'jon']) await client.usernameChange(token, name);
  await client.usernameChange(token, 'jon');
  const { remaining, next_available_at } = await client.usernameChangeStatus(token);
  expect(remaining).toBe(0);
  expect(next_available_at! - Date.now() / 1000).toBeCloseTo(5 * 86_400, -2);
  expect(await why(client.usernameChange(token, 'jon4'))).toBe('No changes left right now');
  expect(await why(client.usernameChange(token, 'ida'))).toBe('That username is taken');
  expect(
    await Promise.all(['jon', 'jon_2', 'jo', 'a b c'].map((name) => client.usernameAvailable(name))),
  ).toEqual([false, true, false, false]);
});

describe('a session', () => {
  const poll = async ({ token, user }: SessionReply, after: number) => {
    const query = `user_id=${user.user_id}&after=${after}&wait=25`;
    const reply = await fetch(`${server.address}/poll?${query}`, { headers: { 'X-Auth-Token': token } });
    return { status: reply.status, ...((await reply.json()) as { error?: string }) };
  };

  test('that another phone ends is told so at once', async () => {
    const phone = await server.newAccount('Kim');
    const tablet = (await client.login('kim', PASSWORD)) as SessionReply;
    const { sessions } = await client.sessions(phone.token);
    expect(sessions.map((each) => each.current)).toEqual([true, false]);
    const lea = await server.newAccount('Lea');
    await client.revokeSession(lea.token, sessions[1]!.id);

    const held = poll(tablet, 0);
    await vi.waitFor(() => expect(server.app.events.isListening(phone.user.user_id)).toBe(true), 15_000);
    await client.revokeSession(phone.token, sessions[1]!.id);
    expect(await held).toEqual({ status: 401, error: expect.stringMatching(/expired/) });
    expect((await client.sessions(phone.token)).sessions).toHaveLength(1);
  });

  test('is refused when the account is deleted while the password is checked', async () => {
    const { user } = await server.newAccount('Una');
    vi.spyOn(server.app.limits, 'guess').mockImplementationOnce(
      () => void setImmediate(() => deleteAccount(server.app, user.user_id)),
    );
    expect(await why(client.login('una', PASSWORD))).toBe('That username or password is wrong');
  });

  test('reads only its own events', async () => {
    const [max, lea] = [await server.newAccount('Max'), await client.login('lea', PASSWORD)];
    expect(await poll({ ...max, user: (lea as SessionReply).user }, -1)).toMatchObject({ status: 403 });
  });

  test('of a suspended account hears it for as long as it asks, and is over when it fell silent', async () => {
    const { token, user } = await server.newAccount('Ned');
    const suspend = (reason: string | null) =>
      server.app.db.run('UPDATE accounts SET suspended_reason = ? WHERE id = ?', reason, user.user_id);
    suspend('Spam');
    expect(await why(client.session(token))).toBe('SUSPENDED|Spam');
    expect(await why(client.login('ned', PASSWORD))).toBe('This account has been suspended.');
    suspend(null);
    await client.session(token);
    suspend('Again');
    expect(await why(client.sessions(token))).toBe('SUSPENDED|Again');
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 });
    try {
      expect(await why(client.session(token))).toMatch(/expired/);
    } finally {
      vi.useRealTimers();
    }
  });

  test('shows a running time-out', async () => {
    const { token, user } = await server.newAccount('Ola');
    const until = Math.floor(Date.now() / 1000) + 60;
    const restrict = (time: number) =>
      server.app.db.run(
        'UPDATE accounts SET restricted_until = ?, restricted_reason = ? WHERE id = ?',
        time,
        'Rude',
        user.user_id,
      );
    restrict(until);
    expect((await client.session(token)).user.restriction).toEqual({ until, reason: 'Rude' });
    restrict(until - 120);
    expect((await client.session(token)).user.restriction).toBeNull();
  });
});
