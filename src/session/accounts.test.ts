import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { SessionUser } from '#/contract/auth';

const phone = vi.hoisted(() => {
  const phone = {
    fails: false,
    plain: new Map<string, string>(),
    sealed: new Map<string, string>(),
    unregisterPush: vi.fn(async (_: string) => undefined as void),
  };
  const store = (rows: Map<string, string>) => {
    const reach = async <T>(answer: T) => {
      if (phone.fails) throw new Error('the disk is full');
      return answer;
    };
    return {
      available: async () => true,
      get: (key: string) => reach(rows.get(key) ?? null),
      set: (key: string, value: string) => reach(key).then(() => void rows.set(key, value)),
      remove: (key: string) => reach(key).then(() => void rows.delete(key)),
    };
  };
  return Object.assign(phone, { kv: store(phone.plain), secure: store(phone.sealed) });
});
vi.mock('#/platform/kv', () => phone.kv);
vi.mock('#/platform/secure', () => phone.secure);
vi.mock('#/platform/appState', () => ({ onActivity: vi.fn() }));
vi.mock('#/crypto/state', () => ({ lockE2EE: () => undefined }));
vi.mock('#/crypto/chatMedia', () => ({ clearChatMediaCache: async () => undefined }));
vi.mock('#/lib/push/push', () => ({ unregisterPush: phone.unregisterPush }));

interface Answer {
  status: number;
  body: object;
}
const ENDED: Answer = { status: 401, body: { error: 'Session expired. Log in again.' } };

/** Answers after `delay`, or not at all while it is away. */
const server = {
  away: false,
  delay: 20,
  ended: new Set<string>(),
  next: [] as Answer[],
  asked: [] as string[],
  /** The same with the whole addresses. */
  heard: [] as string[],
};
const account = (id: string) => ({
  token: `token-${id}`,
  user: { user_id: id, username: `user.${id}`, name: id } as SessionUser,
});
const [anna, ben, cleo] = [account('anna'), account('ben'), account('cleo')];
const storedSession = () =>
  (JSON.parse(phone.plain.get('morvex.session') ?? 'null') as typeof anna | null)?.user.user_id;

async function answer(address: string, request: RequestInit): Promise<unknown> {
  const path = new URL(address).pathname;
  const { token } = JSON.parse(String(request.body)) as { token: string };
  server.asked.push(`${path} ${token}`);
  server.heard.push(`${address} ${token}`);
  await new Promise((resolve) => setTimeout(resolve, server.delay));
  if (server.away) throw new TypeError('Failed to fetch');
  const id = token.replace('token-', '');
  const fine = {
    status: 200,
    body: path === '/media/key' ? { key: `${id}.key` } : { user: { ...account(id).user, name: 'fresh' } },
  };
  const { status, body } = server.ended.has(token)
    ? ENDED
    : (path === '/auth/session' && server.next.shift()) || fine;
  const text = JSON.stringify(body);
  return { status, text: async () => text, json: async () => body };
}

async function launch(...stored: (typeof anna)[]) {
  vi.resetModules();
  const store = await import('#/sessionStore');
  for (const each of [...stored].reverse()) await store.saveSession(each);
  const [
    { accountsState },
    { boot },
    accounts,
    expiry,
    taps,
    { shellSlots },
    alert,
    { holdPage, setUpdateCallHold },
  ] = await Promise.all([
    import('./state'),
    import('./boot'),
    import('./accounts'),
    import('./expiry'),
    import('./tapHandoff'),
    import('#/lib/shellSlots'),
    import('#/lib/appAlert'),
    import('#/lib/unsavedWork'),
  ]);
  const alerts: string[] = [];
  vi.spyOn(alert.Alert, 'alert').mockImplementation((title) => void alerts.push(title ?? ''));
  void boot();
  return {
    ...accounts,
    ...expiry,
    ...taps,
    shellSlots,
    holdPage,
    holdCall() {
      setUpdateCallHold(true);
      return () => setUpdateCallHold(false);
    },
    Alert: alert.Alert,
    alerts,
    who: () => accountsState.get().session?.user.user_id ?? null,
    state: accountsState.get,
    listed: () => accountsState.get().accounts?.map(({ user }) => user.user_id),
  };
}
type App = Awaited<ReturnType<typeof launch>>;
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const refusal = (error: string) => ({ status: 403, body: { error } });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', answer);
  phone.plain.clear();
  phone.sealed.clear();
  phone.fails = false;
  Object.assign(server, { away: false, delay: 20, ended: new Set(), next: [], asked: [], heard: [] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

describe('a start', () => {
  test('shows the stored account before the server has answered, and takes over its news', async () => {
    server.delay = 500;
    const app = await launch(anna, ben);
    await wait(60);
    expect(app.state()).toMatchObject({ booting: false, session: anna });
    await wait(1000);
    expect(app.state().session?.user.name).toBe('fresh');
    expect(app.listed()).toEqual(['anna', 'ben']);
  });

  test('opens the account in use, too, when its token can’t be read for a moment', async () => {
    await launch(anna, ben);
    await wait(5000);
    const { get } = phone.secure;
    const free = Date.now() + 1200;
    vi.spyOn(phone.secure, 'get').mockImplementation((key) =>
      Date.now() < free ? Promise.reject(new Error('busy')) : get(key),
    );
    const app = await launch();
    await wait(5000);
    expect(app.who()).toBe('anna');
  });

  test('keeps a name that was taken while the server was asked', async () => {
    server.delay = 500;
    const app = await launch(anna);
    await wait(60);
    app.updateSession({ ...anna, user: { ...anna.user, username: 'new.anna' } });
    await wait(1000);
    expect(app.state().session?.user.username).toBe('new.anna');
    expect(phone.plain.get('morvex.session')).toContain('new.anna');
  });

  test('draws no screen again for a server without news', async () => {
    server.delay = 500;
    server.next.push({ status: 200, body: { user: anna.user } });
    const app = await launch(anna);
    await wait(60);
    const { session } = app.state();
    await wait(1000);
    expect(server.asked).toContain(`/auth/session ${anna.token}`);
    expect(app.state().session).toBe(session);
  });

  test.each([
    ['a server that is away', () => (server.away = true)],
    ['one refusal', () => server.next.push(ENDED)],
    ['a suspension', () => server.next.push(refusal('SUSPENDED|an expired offer'), refusal('SUSPENDED|401'))],
    [
      'a time-out',
      () => server.next.push(refusal('RESTRICTED|1784012345|'), refusal('RESTRICTED|1784012345|')),
    ],
  ])('%s signs nobody out', async (_, prepare) => {
    prepare();
    const app = await launch(anna);
    await wait(30_000);
    expect(app.who()).toBe('anna');
    expect(storedSession()).toBe('anna');
  });

  const inAnHour = () => refusal(`RESTRICTED|${Math.floor(Date.now() / 1000) + 3600}|spam`);
  test.each([
    ['on a time-out', 'anna', () => server.next.push(inAnHour())],
    ['suspended', 'anna', () => server.next.push(refusal('SUSPENDED|spam'))],
    ['ended elsewhere', null, () => server.ended.add(anna.token)],
  ])('after the account in use was %s opens the next one that can be used', async (_, before, prepare) => {
    prepare();
    const app = await launch(anna, ben);
    await wait(5000);
    expect(app.who()).toBe(before);
    const next = await launch();
    await wait(5000);
    expect([next.who(), next.listed()]).toEqual(['ben', ['ben', 'anna']]);
  });

  test.each([
    ['the sign-in pages', null, [anna]],
    ['the next account', 'ben', [anna, ben]],
  ])('after an update opens %s where an older version had seen a session end', async (_, opened, stored) => {
    await launch(...stored);
    await wait(500);
    phone.plain.delete('morvex.session');
    server.away = true;
    for (let start = 0; start < 2; start += 1) {
      const app = await launch();
      await wait(5000);
      expect([app.who(), app.listed()?.length]).toEqual([opened, stored.length]);
    }
  });

  test('opens an account on a time-out when there is no other, and the one used last once that is over', async () => {
    server.next.push(inAnHour());
    await launch(anna);
    await wait(5000);
    const again = await launch();
    await wait(5000);
    expect(again.who()).toBe('anna');
    await (await import('#/sessionStore')).addAccount(ben);
    await wait(3_600_000);
    const later = await launch();
    await wait(5000);
    expect(later.who()).toBe('anna');
  });

  test('a session that ended elsewhere leads to the sign-in pages and leaves only its name on the list', async () => {
    server.ended.add(anna.token);
    const app = await launch(anna);
    const { putSnap } = await import('#/lib/snaps');
    const { putThreadCache, threadKey } = await import('#/lib/chat/threadCache');
    const keep = () => {
      putSnap(anna.token, 'home', ['a post for anna']);
      putThreadCache(threadKey(anna.token, 'ben'), { theme: 'a chat of anna' });
    };
    const kept = () => [...phone.plain.values()].join().match(/a (post|chat) \w+ anna/g);
    keep();
    await import('#/lib/chat/threadCache').then(({ flushThreadCache }) => flushThreadCache());
    await wait(500);
    expect(app.who()).toBe('anna');
    expect(kept()).toEqual(['a chat of anna']);
    await wait(3000);
    expect(app.who()).toBeNull();
    expect(storedSession()).toBeUndefined();
    expect(app.listed()).toEqual(['anna']);
    // Also what a late reply brings.
    keep();
    await wait(10_000);
    expect(kept()).toBeNull();
  });

  test('an account that has signed in anew in another tab is the next one to open', async () => {
    const app = await launch(anna, ben);
    await wait(3000);
    const { saveSession } = await import('#/sessionStore');
    await saveSession({ ...anna, token: 'token-anew' });
    server.ended.add(anna.token);
    app.checkExpiry();
    await wait(3000);
    expect(app.who()).toBeNull();
    const later = await launch();
    await wait(10);
    expect(later.who()).toBe('anna');
  });

  test('without a working storage the sign-in pages come up, and a new session stays', async () => {
    phone.fails = true;
    const app = await launch();
    await wait(100);
    expect(app.state()).toMatchObject({ booting: false, session: null });
    app.enterNew(ben);
    await wait(3000);
    expect(app.who()).toBe('ben');
    await Promise.all([app.logout(), wait(10_000)]);
    expect(app.who()).toBeNull();
  });
});

describe('refused requests', () => {
  test('in a burst cause one check', async () => {
    const app = await launch(anna);
    await wait(3000);
    server.asked = [];
    for (let i = 0; i < 10; i += 1) app.checkExpiry();
    await wait(3000);
    expect(server.asked).toEqual([`/auth/session ${anna.token}`]);
    expect(app.who()).toBe('anna');
  });

  test('of an account that was left meanwhile sign nobody out', async () => {
    const app = await launch(anna, ben);
    await wait(3000);
    server.ended.add(anna.token);
    app.checkExpiry();
    void app.switchAccount(ben);
    await wait(5000);
    expect(app.who()).toBe('ben');
    expect(storedSession()).toBe('ben');
  });

  test.each([
    ['goes out after the next log-in when the session ended elsewhere', () => undefined, ['later']],
    [
      'goes with the session that its user ended in another tab',
      () => void phone.plain.delete('morvex.accounts'),
      [],
    ],
  ])('what was unsent %s', async (_, leave, left) => {
    const app = await launch(anna);
    const { hasUnfinishedPosts, newPublication } = await import('#/lib/posting/publication');
    const { ownMessages, putOwn } = await import('#/lib/chat/conversation/outbox');
    const { threadKey } = await import('#/lib/chat/threadCache');
    const own = { id: 'tmp1', client_id: 'c1', kind: 'text', text: 'later', reply: null } as const;
    putOwn(threadKey(anna.token, 'ben')!, { ...own, created_at: Date.now() / 1000, state: 'failed' });
    await wait(3000);
    newPublication();
    server.ended.add(anna.token);
    leave();
    app.checkExpiry();
    await wait(3000);
    expect(app.who()).toBeNull();
    expect(hasUnfinishedPosts('anna')).toBe(left.length > 0);
    const again = { ...anna, token: 'token-again' };
    app.enterNew(again);
    await wait(100);
    expect(ownMessages(threadKey(again.token, 'ben')!).map(({ text }) => text)).toEqual(left);
  });
});

describe('switching', () => {
  test('ten times among three accounts ends at the last one that was let through', async () => {
    const app = await launch(anna, ben, cleo);
    await wait(3000);
    // The first visit of each account waits for its media key, longer than the next switch takes to be allowed.
    server.delay = 1200;
    const order = [ben, cleo, anna, ben, cleo, ben, anna, cleo, ben, cleo];
    for (const target of order) {
      void app.switchAccount(target);
      await wait(950);
    }
    await wait(20_000);
    expect(app.who()).toBe('cleo');
    expect(storedSession()).toBe('cleo');
    expect(app.state().session?.token).toBe(cleo.token);
    expect(app.listed()?.toSorted()).toEqual(['anna', 'ben', 'cleo']);
    expect(app.alerts).toEqual([]);
  });

  test('double taps start one switch, and the page is kept for five seconds', async () => {
    const app = await launch(anna, ben, cleo);
    await wait(3000);
    app.shellSlots.place = { tab: 'home', nav: 'messages' };
    void app.switchAccount(ben);
    void app.switchAccount(cleo);
    await wait(1000);
    expect(app.who()).toBe('ben');
    expect(app.shellSlots.restorePlace).toEqual({ tab: 'home', nav: 'messages' });
    await wait(5000);
    expect(app.shellSlots.restorePlace).toBeNull();
  });

  test.each([
    ['something is being made here', 'holdPage', 'What you are making here would be lost.'],
    ['a call rings or runs', 'holdCall', 'You would leave the call.'],
  ] as const)('asks first when %s', async (_, hold, loss) => {
    const app = await launch(anna, ben);
    await wait(3000);
    const letGo = app[hold]();
    const asked = vi.spyOn(app.Alert, 'alert');
    const press = (text: string) =>
      asked.mock.lastCall?.[2]?.find((button) => button.text === text)?.onPress?.();
    for (const [answer, next] of [
      ['Cancel', 'anna'],
      ['Switch', 'ben'],
    ] as const) {
      void app.switchAccount(ben);
      await wait(1000);
      expect(app.who()).toBe('anna');
      expect(asked).toHaveBeenLastCalledWith('Switch to @user.ben?', loss, expect.anything());
      press(answer);
      await wait(1000);
      expect(app.who()).toBe(next);
    }
    letGo();
    await Promise.all([app.switchAccount(anna), wait(1000)]);
    expect(app.who()).toBe('anna');
  });

  test('to an account that was logged out elsewhere leads back, also while its requests are refused', async () => {
    const app = await launch(anna, ben);
    await wait(3000);
    server.ended.add(ben.token);
    void app.switchAccount(ben);
    await wait(300);
    expect(app.who()).toBe('ben');
    app.checkExpiry();
    await wait(5000);
    expect(app.who()).toBe('anna');
    expect(storedSession()).toBe('anna');
    expect(app.listed()).toEqual(['anna']);
    expect(app.alerts).toEqual(['Log in again']);
  });

  test('on to a third account stays there when the second turns out to be logged out', async () => {
    const app = await launch(anna, ben, cleo);
    await wait(3000);
    server.ended.add(ben.token);
    server.delay = 600;
    void app.switchAccount(ben);
    await wait(1000);
    expect(app.who()).toBe('ben');
    void app.switchAccount(cleo);
    await wait(10_000);
    expect(app.who()).toBe('cleo');
    expect(app.listed()).toEqual(['cleo', 'anna']);
  });
});

test('a ninth account logs out the one that was used longest ago', async () => {
  const others = Array.from({ length: 7 }, (_, at) => account(`u${at}`));
  const app = await launch(...others, anna);
  await wait(3000);
  (await import('#/lib/snaps')).putSnap(anna.token, 'home', ['a post']);
  await (await import('#/sessionStore')).saveSession(ben);
  app.enterNew(ben);
  await wait(5000);
  expect(app.listed()).toHaveLength(8);
  expect(server.asked).toContain(`/auth/logout ${anna.token}`);
  expect([...phone.sealed.values()]).not.toContain(anna.token);
  expect([...phone.plain.values()].join()).not.toContain('a post');
});

test.each([
  ['at once', false],
  ['once it can be reached again', true],
])(
  'a new server hears nothing of the accounts here, and their own one hears %s that they are gone',
  async (_, away) => {
    server.ended.add(anna.token);
    const app = await launch(anna, ben);
    await wait(5000);
    expect([app.who(), app.listed()]).toEqual([null, ['anna', 'ben']]);
    const { DEFAULT_SERVER_URL, setServerUrl } = await import('#/config');
    const { sayGoodbyes } = await import('#/lib/push/goodbyes');
    const { uploadMediaExact } = await import('#/media');
    const { social } = await import('#/social');
    const file = { size: 9, read: async () => new Uint8Array(9), close: () => undefined };
    vi.spyOn(await import('#/platform/files'), 'openFile').mockResolvedValue(file);
    const stream = vi.spyOn(await import('#/platform/http'), 'stream');
    Object.assign(server, { heard: [], away });
    // A post of Ben's is still on its way, and its next steps come when the server has changed.
    const ask = () => social.postSent(ben.token, 'a post');
    const steps = ask()
      .catch(() => undefined)
      .then(() => Promise.allSettled([uploadMediaExact(ben.token, { uri: 'file:1' }), ask()]));
    await app.leaveServer();
    await setServerUrl('http://192.168.1.20:8787');
    await wait(60_000);
    expect(app.listed()).toEqual([]);
    if (away) {
      // It may be gone for good: the phone doesn't go on calling it.
      expect(server.heard.filter((call) => call.includes('logout'))).toHaveLength(2);
      server.away = false;
      void sayGoodbyes();
      await wait(1000);
    }
    expect(server.heard).toContain(`${DEFAULT_SERVER_URL}/auth/logout ${ben.token}`);
    expect(server.heard.filter((call) => !call.startsWith(DEFAULT_SERVER_URL))).toEqual([]);
    const ended = { status: 'rejected', reason: new Error('Session expired. Log in again.') };
    expect(await steps).toEqual([ended, ended]);
    const onError = vi.fn();
    social.pemmoChatStream(ben.token, 'Still there?', null, { onChunk: vi.fn(), onDone: vi.fn(), onError });
    await vi.waitFor(() => expect(onError).toHaveBeenCalledOnce());
    expect(stream).not.toHaveBeenCalled();
    expect([...phone.sealed.values()]).not.toContain(ben.token);
  },
);

test('signing in again to an account that is here leaves no second session behind', async () => {
  const app = await launch(anna, ben);
  await wait(3000);
  (await import('#/lib/snaps')).putSnap(anna.token, 'home', ['a post']);
  const again = { ...anna, token: 'token-anna-again' };
  await (await import('#/sessionStore')).saveSession(again);
  server.asked = [];
  app.enterNew(again);
  // A page of the first session, whose answer comes late.
  app.updateSession({ ...anna, user: { ...anna.user, name: 'Anna B.' } });
  await wait(3000);
  expect(server.asked.filter((call) => call.includes('logout'))).toEqual([`/auth/logout ${anna.token}`]);
  expect([...phone.plain.values()].join()).not.toContain('a post');
  expect(app.state().session).toMatchObject({ token: again.token, user: { name: 'Anna B.' } });
  expect(app.listed()).toEqual(['anna', 'ben']);
});

describe('logging out', () => {
  test('right after a switch begins on the home tab, not where the switch was made', async () => {
    const app = await launch(anna, ben);
    await wait(3000);
    app.shellSlots.place = { tab: 'profile', nav: 'messages' };
    await Promise.all([app.switchAccount(ben), wait(1000)]);
    await Promise.all([app.logout(), wait(1000)]);
    expect(app.who()).toBe('anna');
    expect(app.shellSlots.restorePlace).toBeNull();
  });

  test('first reports what was seen, while the session still counts', async () => {
    const app = await launch(anna);
    const { lastReports } = await import('#/lib/lastReports');
    await wait(3000);
    lastReports.on(() => server.asked.push('last reports'));
    await Promise.all([app.logout(), wait(8000)]);
    expect(server.asked.slice(-2)).toEqual(['last reports', `/auth/logout ${anna.token}`]);
  });

  test('goes to the account used before, past one that has ended, and at last to the sign-in pages', async () => {
    const app = await launch(anna, ben, cleo);
    await wait(3000);
    server.ended.add(ben.token);
    await Promise.all([app.logout(), app.logout(), wait(8000)]);
    expect(phone.unregisterPush).toHaveBeenCalledWith(anna.token);
    expect(app.who()).toBe('cleo');
    expect(app.listed()).toEqual(['cleo']);
    await Promise.all([app.logout(), wait(8000)]);
    expect(app.who()).toBeNull();
    expect([...phone.sealed.keys()].filter((key) => key.includes('tok.') && !key.includes('.x.'))).toEqual(
      [],
    );
  });

  test('right after a switch still goes to the next account when requests are refused meanwhile', async () => {
    const app = await launch(anna, ben);
    await wait(3000);
    server.delay = 300;
    void app.switchAccount(ben);
    await wait(400);
    expect(app.who()).toBe('ben');
    phone.unregisterPush.mockReturnValueOnce(new Promise(() => undefined));
    void app.logout();
    await wait(300);
    server.ended.add(ben.token);
    app.checkExpiry();
    await wait(10_000);
    expect(app.who()).toBe('anna');
  });

  test('during a slow start leaves no trace of the account', async () => {
    server.delay = 5500;
    const app = await launch(anna, ben);
    await wait(100);
    void app.logout();
    await wait(30_000);
    expect(app.who()).toBe('ben');
    expect(app.listed()).toEqual(['ben']);
  });

  test('with a double tap leaves the next account alone', async () => {
    const app = await launch(anna, ben);
    await wait(3000);
    server.away = true;
    void app.logout();
    await wait(300);
    expect(app.who()).toBe('ben');
    void app.logout();
    await wait(10_000);
    expect(app.who()).toBe('ben');
  });

  test('waits for no server, and removes also what is written until it is done', async () => {
    const app = await launch(anna, ben);
    const { putOwn } = await import('#/lib/chat/conversation/outbox');
    const { threadKey } = await import('#/lib/chat/threadCache');
    const { changeUser, createShellCore } = await import('#/screens/shell/core');
    await wait(3000);
    phone.unregisterPush.mockReturnValueOnce(new Promise(() => undefined));
    server.delay = 400;
    void app.logout();
    await wait(200);
    expect(app.who()).toBe('anna');
    const own = { id: 'tmp1', client_id: 'c1', kind: 'text', text: 'too late', reply: null } as const;
    putOwn(threadKey(anna.token, 'cleo')!, { ...own, created_at: Date.now() / 1000, state: 'sending' });
    // The shell hears of another phone's change of the profile.
    const core = createShellCore({ session: anna, onSessionChange: app.updateSession } as never);
    changeUser(core, { name: 'Anna' });
    await wait(800);
    expect(app.who()).toBe('ben');
    expect(app.listed()).toEqual(['ben']);
    expect([...phone.plain.values()].join()).not.toContain('too late');
  });

  test.each([
    ['in force', async () => undefined],
    ['that its user has left for another one', async (app: App) => app.switchAccount(ben)],
  ])('of an account %s leaves nothing of what it was posting', async (_, go) => {
    const app = await launch(anna, ben);
    const { hasUnfinishedPosts, newPublication } = await import('#/lib/posting/publication');
    const { setPendingPost } = await import('#/lib/posting/pendingPost');
    await wait(3000);
    newPublication();
    await setPendingPost('anna', { id: 'p1', startedAt: Date.now() });
    await Promise.all([go(app), wait(3000)]);
    await Promise.all([app.logout(anna), wait(8000)]);
    expect([app.who(), app.listed(), hasUnfinishedPosts('anna')]).toEqual(['ben', ['ben'], false]);
    expect([...phone.plain].flat().filter((text) => text.includes('anna'))).toEqual([]);
  });

  test.each([
    ['in the same run', async () => undefined],
    ['after a restart', async () => void (vi.clearAllTimers(), await launch())],
  ])(
    'without a server is made up for %s; until then the phone is silent about the account',
    async (_, go) => {
      const app = await launch(anna);
      await wait(3000);
      server.away = true;
      const givenUp = [{ client_id: 'c1', at: Date.now() }];
      phone.plain.set('kivo.givenUp.v1.anna', JSON.stringify(givenUp));
      await Promise.all([app.logout(), wait(8000)]);
      expect([...phone.plain.values()].join()).not.toContain(anna.token);
      await go();
      await wait(1000);
      const { isLeaving } = await import('#/lib/push/goodbyes');
      expect(isLeaving('anna')).toBe(true);
      server.away = false;
      server.asked = [];
      await wait(30_000);
      expect(server.asked).toEqual([`/posts/take_back ${anna.token}`, `/auth/logout ${anna.token}`]);
      expect(isLeaving('anna')).toBe(false);
      expect([...phone.sealed.values()]).not.toContain(anna.token);
    },
  );
});

describe('a tapped notification', () => {
  const tap = { type: 'dm', to: 'ben', username: 'cleo' } as const;

  test('for another account waits for its shell; one for nobody here is dropped', async () => {
    const app = await launch(anna, ben);
    const stop = app.followAccounts();
    app.handOffTap(tap);
    await wait(3000);
    expect(app.who()).toBe('ben');
    expect(app.shellSlots.pendingNotification).toEqual(tap);
    app.shellSlots.pendingNotification = null;
    app.handOffTap({ ...tap, to: 'zoe' });
    expect(app.shellSlots.pendingNotification).toBeNull();
    stop();
  });

  test('closes the sign-in pages over the app, and is forgotten when its account never comes', async () => {
    const app = await launch(anna, ben, cleo);
    const stop = app.followAccounts();
    await wait(3000);
    void app.switchAccount(cleo);
    await app.addAnotherAccount();
    app.handOffTap(tap);
    expect(app.state().addingAccount).toBe(false);
    await wait(15_000);
    expect(app.who()).toBe('cleo');
    expect(app.shellSlots.pendingNotification).toBeNull();
    stop();
  });

  test('waits while nobody is signed in, the newest one only', async () => {
    const app = await launch();
    const stop = app.followAccounts();
    await wait(100);
    app.handOffTap({ ...tap, username: 'anna' });
    app.handOffTap(tap);
    const opened = vi.fn();
    app.shellSlots.notificationHandler = opened;
    app.enterNew(ben);
    await wait(100);
    expect(opened.mock.calls).toEqual([[tap]]);
    stop();
  });
});
