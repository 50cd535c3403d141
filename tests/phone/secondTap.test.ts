import { afterAll, beforeAll, expect, test } from 'vitest';
import { startServer, type TestServer } from '../server';
import { signIn } from './people';
import { pause, type Phone } from './phone';
import type { Shadow } from './inside/views';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

test('the second tap of a double tap beside a sheet presses nothing beneath, and no field there keeps the cursor', async () => {
  const { phone } = await signIn(server, await server.newAccount('Eve'));
  await phone.tap(/^Messages/);
  const [field, requests] = [await phone.see('Search'), await phone.see('Requests')];
  const isChosen = () => requestsOf(phone).props.accessibilityState;

  for (const beneath of [requests, field]) {
    await phone.tap(/^Switch account/);
    press(phone, await phone.see('Close'));
    press(phone, beneath);
    // The app counts from when it has drawn what lies beneath.
    await pause(1);
    await pause(500);
    expect(isChosen()).toEqual({ selected: false });
    expect(phone.hasCursor(field)).toBe(false);
  }

  // A calm one is meant.
  press(phone, field);
  expect(phone.hasCursor(field)).toBe(true);
  press(phone, requests);
  await expect.poll(isChosen).toEqual({ selected: true });
});

/** At once. A phone gives a tapped field the cursor by itself. */
function press(phone: Phone, view: Shadow): void {
  phone.touch(view, 'topTouchStart', 195);
  phone.touch(view, 'topTouchEnd', 195);
  if (view.viewName === 'AndroidTextInput') phone.tell(view, 'topFocus', {});
}

const requestsOf = (phone: Phone) => phone.all('Requests').find(({ props }) => props.accessibilityState)!;
