/*
 * Follows push messages from a social action to the browser that should get them, reading them
 * back through the server's development endpoint. Follows are used as the trigger because each
 * gives a known payload for one account. Reading takes messages away, so every check sees only
 * what came since the previous one on that device.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import type { PushData } from '#/contract/events';
import { social } from '#/social';
import { withServer } from './server';

const server = withServer();
const DEVICE = 'a-browser-with-two-accounts';

async function pushes(wait: number, device = DEVICE): Promise<PushData[]> {
  const reply = await fetch(`${server.address}/dev/push?device=${device}&wait=${wait}`);
  return ((await reply.json()) as { pushes: PushData[] }).pushes;
}

test('a browser hears once of each account that is signed in on it, until that one signs out', async () => {
  const [anna, bodil, carl] = await Promise.all(
    ['Anna', 'Bodil', 'Carl'].map((name) => server.newAccount(name)),
  );
  if (!anna || !bodil || !carl) throw new Error('no accounts');
  // Asked before anything is registered, so this request is left waiting and shows that a push
  // reaches a browser that is already listening.
  const early = pushes(10);
  await social.pushRegister(anna.token, DEVICE, 'web');
  // The repeated registration must not bring the follow twice, which the single entry in the early
  // reply proves.
  await social.pushRegister(anna.token, DEVICE, 'web');
  await social.pushRegister(bodil.token, DEVICE, 'web');
  await social.follow(carl.token, { username: 'anna' }, true);
  // One browser serves two accounts, so "to" is what tells whose message it is.
  const follow = { type: 'follow', kind: 'follow', actor: 'carl', from: carl.user.user_id };
  expect(await early).toEqual([{ ...follow, to: anna.user.user_id }]);

  await social.follow(carl.token, { username: 'bodil' }, true);
  expect(await pushes(0)).toEqual([{ ...follow, to: bodil.user.user_id }]);
  expect(await pushes(0)).toEqual([]);

  await social.pushUnregister(anna.token, DEVICE);
  await social.follow(bodil.token, { username: 'anna' }, true);
  // Bodil is still registered on this device, but the follow was meant for Anna, who no longer is.
  expect(await pushes(0)).toEqual([]);
  // What waits for the browser goes with the session, too.
  await social.follow(anna.token, { username: 'bodil' }, true);
  await fetch(`${server.address}/auth/logout`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ token: bodil.token }),
  });
  // Carl follows Bodil already, so he has to let go first for the next line to be a new follow.
  await social.follow(carl.token, { username: 'bodil' }, false);
  await social.follow(carl.token, { username: 'bodil' }, true);
  expect(await pushes(0)).toEqual([]);
});

test('of many devices the newest are told, and nothing is kept for the others', async () => {
  const [dora, emil, finn] = await Promise.all(
    ['Dora', 'Emil', 'Finn'].map((name) => server.newAccount(name)),
  );
  if (!dora || !emil || !finn) throw new Error('no accounts');
  let time = Date.now();
  // Only the date is faked, so network calls and timers run on. Each registration moves it one
  // second, which leaves no doubt which device is newer.
  vi.useFakeTimers({ toFake: ['Date'], now: time });
  // Registered at once so that the real clock comes back even when a check fails.
  onTestFinished(() => void vi.useRealTimers());
  const register = async (devices: string[]) => {
    for (const device of devices) {
      vi.setSystemTime((time += 1000));
      await social.pushRegister(dora.token, device, 'web');
    }
  };
  const names = Array.from({ length: 22 }, (_, index) => `a-device-with-number-${index}`);
  const told = async () => {
    // Asking also empties the devices, so the second round shows Finn's follow alone.
    const all = await Promise.all(names.map((name) => pushes(0, name)));
    return names.filter((_, index) => all[index]!.length > 0);
  };
  await register(names.slice(0, 20));
  await social.follow(emil.token, { username: 'dora' }, true);
  await register(names.slice(20));
  // Emil's follow came while devices 0 to 19 were registered. Adding 20 and 21 pushes out 0 and 1
  // together with what waited for them, and the two new ones came too late, so 2 to 19 remain.
  expect(await told()).toEqual(names.slice(2, 20));
  await social.follow(finn.token, { username: 'dora' }, true);
  // Now the newest twenty, 2 to 21, hear of it.
  expect(await told()).toEqual(names.slice(2));
});

test('a device is a secret of some length', async () => {
  const reply = await fetch(`${server.address}/dev/push?device=me&wait=0`);
  expect(reply.status).toBe(400);
});
