import { afterAll, beforeAll, expect, test } from 'vitest';
import { PASSWORD, startServer, type TestServer } from '../server';
import { SOUND_S } from './inside/sound';
import { WIDTH } from './inside/views';
import { isReady, newPhone, signIn } from './people';
import type { Phone } from './phone';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

test('a new phone signs in, posts a voice and a Moment, and plays from where it is tapped', async () => {
  const account = await server.newAccount('Ada');
  const phone = newPhone();
  await phone.start();
  await phone.tap('Choose your server');
  await phone.type('192.168.1.20:8787', server.address);
  await phone.tap('Connect');
  await phone.tap('I already have an account');
  await phone.type('Username or email', 'ada');
  await phone.type('Password', PASSWORD);
  await phone.tap('Log in');
  await isReady(server, account, phone);

  await phone.tap('Create');
  await phone.tap('Voice post');
  await phone.tap('Record');
  await phone.see('0:02');
  await phone.tap('Stop recording');
  await phone.type('Caption', 'A voice from the phone');
  await phone.tap('Share');
  await phone.see('Queued…');

  await phone.tap('Create');
  await phone.tap('Moment');
  await phone.tap('Choose from gallery');
  await phone.see('Edit the photo');
  await phone.type('Caption', 'A photo from the phone');
  await phone.tap('Share');
  await phone.see(/A photo from the phone/);
  phone.back();
  await phone.see('Your story');

  // What the phone has stored signs it in again.
  await phone.start();
  await isReady(server, account, phone);
  await phone.see(/A voice from the phone/);
  await phone.tap('Play');
  await phone.see('Pause');
  // Only a finger that stays a moment finds out whether the touch was read in time.
  for (const [hold, part] of [
    [70, 1 / 3],
    [250, 2 / 3],
  ] as const) {
    await phone.tap('Waveform', { hold, x: WIDTH * part });
    await expect.poll(() => phone.sound()?.seeks).toContain(SOUND_S * part);
  }
});

test('a Moment that was begun outlasts the app’s end, also with the camera open, and its photo the next start', async () => {
  const account = await server.newAccount('Bea');
  const { phone } = await signIn(server, account);
  const open = async () => {
    await phone.tap('Create');
    await phone.tap('Moment');
  };
  await open();
  for (const caption of ['Out at sea', 'Out at sea with Ada']) {
    await phone.type('Caption', caption);
    await phone.see(`${caption.length}/400`);
    if (caption === 'Out at sea') {
      phone.losePicker();
      await phone.tap('Take a photo');
    }
    await phone.endInBackground(caption);
    await isReady(server, account, phone);
    await open();
    await phone.see('Edit the photo');
    expect((await phone.see('Caption')).props.text).toBe(caption);
  }
  await phone.tap('Share');
  await phone.see(/Out at sea with Ada/);
});

test.each([
  ['was picked', 'Cora', false],
  ['was taken as the app ended', 'Dora', true],
])('a photo for a Moment that %s is gone with the log-out', async (_, name, isLost) => {
  const account = await server.newAccount(name);
  const { phone } = await signIn(server, account);
  await phone.tap('Create');
  await phone.tap('Moment');
  await phone.type('Caption', 'Out at sea');
  await phone.see('10/400');
  if (isLost) phone.losePicker();
  await phone.tap('Take a photo');
  if (!isLost) await phone.see('Edit the photo');
  await phone.endInBackground('Out at sea');
  await isReady(server, account, phone);
  expect(phone.taken()).toHaveLength(1);
  await leavesNothing(phone);
});

test('neither does a recording stay that was in its composer again', async () => {
  const account = await server.newAccount('Eva');
  const { phone } = await signIn(server, account);
  const open = async () => {
    await phone.tap('Create');
    await phone.tap('Voice post');
  };
  await open();
  await phone.tap('Record');
  await phone.see('0:02');
  await phone.tap('Stop recording');
  await phone.type('Caption', 'Out at sea');
  await phone.endInBackground('Out at sea');
  await isReady(server, account, phone);
  await open();
  await phone.see('Redo');
  await phone.endInBackground('Out at sea');
  await isReady(server, account, phone);
  await leavesNothing(phone);
});

async function leavesNothing(phone: Phone): Promise<void> {
  await phone.tap('Profile');
  await phone.tap('Settings');
  await phone.tap('Log out');
  await phone.see('Log out?');
  await phone.tap('Log out');
  await phone.see('I already have an account');
  await expect.poll(() => phone.taken()).toEqual([]);
}
