/*
 * Drains a fake native store whose `take` hands out the kept text once and then holds null. The
 * fake cache notes each id and calls a hook before `drain` goes on to tell the listeners.
 * Comparing `cached` with `told` shows what was stored and what was announced.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setActivePushUser } from '../push/push';
import { onIncomingDm } from './incomingBus';
import { drainNativeInbox } from './nativeInbox';

const phone = vi.hoisted(() => ({ kept: '' as string | null, cached: [] as string[], onCached: () => {} }));
vi.mock('#/platform/nativeModule', () => ({
  nativeModule: () => ({
    take() {
      const text = phone.kept;
      phone.kept = null;
      return text;
    },
  }),
}));
vi.mock('#/platform/push', () => ({ setPushRule: () => undefined }));
vi.mock('#/social', () => ({ social: {} }));
vi.mock('./threadCache', () => ({
  cacheIncomingDm: async (_: string, { message }: { message: { id: string } }) => {
    phone.cached.push(message.id);
    phone.onCached();
  },
}));

const entry = (id: string, more: object = {}) => {
  const message = { id, kind: 'text' };
  return { to: 'u1', from: 'u2', username: 'bodil', thread_id: 't1', message, ...more };
};
const decrypt = async () => null;
const drain = () => drainNativeInbox('token', 'u1', decrypt);

let told: string[];
beforeEach(() => {
  phone.cached = [];
  phone.onCached = () => {};
  told = [];
  setActivePushUser('u1');
  return onIncomingDm(({ message }) => told.push(message.id));
});

test('each message of this account is taken over once, in its order', async () => {
  // None of these passes the check in `drain`: null has no `to`, one is for u9, one lacks a
  // username. That m2 still arrives shows that they don't end the loop.
  const others = [null, entry('other', { to: 'u9' }), entry('nameless', { username: undefined })];
  phone.kept = JSON.stringify([entry('m1'), ...others, entry('m2')]);
  // The second call waits its turn and finds null, which counts as an empty list.
  await Promise.all([drain(), drain()]);
  expect(phone.cached).toEqual(['m1', 'm2']);
  expect(told).toEqual(['m1', 'm2']);
  phone.kept = 'no JSON';
  await drain();
  expect(told).toHaveLength(2);
});

test('another account that comes into use meanwhile hears nothing of them', async () => {
  phone.kept = JSON.stringify([entry('m1'), entry('m2')]);
  // The account changes while m2 is being cached, before `drain` checks who is active: m1 was told
  // already, m2 is not.
  phone.onCached = () => phone.cached.length === 2 && setActivePushUser('u5');
  await drain();
  expect(phone.cached).toEqual(['m1', 'm2']);
  expect(told).toEqual(['m1']);
});
