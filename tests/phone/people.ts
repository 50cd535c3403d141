import { afterEach, expect } from 'vitest';
import type { SessionReply } from '#/contract/auth';
import { callsOf, type Calls } from '../app/calls';
import type { TestServer } from '../server';
import { Phone, until } from './phone';

export interface SignedIn {
  phone: Phone;
  account: SessionReply;
  call: Calls;
}

const phones: Phone[] = [];

/** A phone that ends with the test, which fails for all that must not happen on one. */
export function newPhone(): Phone {
  const phone = new Phone();
  phones.push(phone);
  return phone;
}

afterEach(() => {
  const ended = phones.splice(0);
  for (const phone of ended) phone.end();
  expect(ended.flatMap(({ faults }) => faults)).toEqual([]);
});

/** Starts the app where this account has signed in before. */
export async function signIn(server: TestServer, account: SessionReply): Promise<SignedIn> {
  const call = callsOf(server, account);
  const { key } = await call('/media/key', {});
  const session = JSON.stringify({ token: account.token, user: account.user });
  const phone = newPhone();
  phone.keep({
    'morvex.serverUrl': server.address,
    'morvex.session': session,
    'morvex.accounts': `[${session}]`,
    'morvex.mediakey': key,
  });
  await phone.start();
  await isReady(server, account, phone);
  return { phone, account, call };
}

/** The intro is over, and the phone is told at once what happens. */
export async function isReady({ app }: TestServer, { user }: SessionReply, phone: Phone): Promise<void> {
  await phone.see('Home');
  const isCovered = () => phone.reachable().some(({ props }) => props.testID === 'intro');
  await until(
    () => app.events.isListening(user.user_id) && !isCovered(),
    () => 'The app does not get ready',
  );
}
