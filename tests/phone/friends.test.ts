/*
 * Plays one story on two simulated phones that share a server: follow, write, send a photo, call.
 * The steps run strictly in turn, because what one phone can see or tap depends on what the other
 * has just done.
 */
import { afterAll, beforeAll, test } from 'vitest';
import { message } from '../app/calls';
import { startServer, type TestServer } from '../server';
import { signIn } from './people';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

test('two friends write, send a photo and call each other', async () => {
  const ada = await signIn(server, await server.newAccount('Ada'));
  const ben = await signIn(server, await server.newAccount('Ben'));
  // The follows and the first message are made with call, not with taps, so Ada's phone already
  // has a conversation to open.
  await ada.call('/follow', { username: 'ben', on: true });
  await ben.call('/follow', { username: 'ada', on: true });
  await ben.call('/dm/send', message(ada.account, 'Hello'));

  await ada.phone.tap(/^Messages/);
  await ada.phone.tap('Ben Sent a message');
  await ada.phone.type('Message…', 'Hello from the phone');
  await ada.phone.tap('Send');
  await ada.phone.tap('Attach');
  await ada.phone.tap('Choose from gallery');
  await ada.phone.see('You: Photo');

  await ben.phone.tap(/^Messages/);
  await ben.phone.tap(/^Ada.* new message/);
  await ben.phone.see('Ada: Hello from the phone');
  await ben.phone.see('Ada: Photo');

  await ada.phone.tap('Voice call');
  await ben.phone.tap('Accept');
  // The call has to be counting on both phones before Ben ends it.
  for (const { phone } of [ada, ben]) await phone.see('00:01');
  await ben.phone.tap('End');
  await ada.phone.see(/^Voice call · /);
});
