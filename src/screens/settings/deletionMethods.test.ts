import { expect, test } from 'vitest';
import { firstMethod, methodAfter } from './deletionMethods';

test('the phone prefers the authenticator, then mail, then text messages; without any the password', () => {
  expect(firstMethod(['sms', 'email'])).toBe('email');
  expect(firstMethod(['email', 'totp'])).toBe('totp');
  expect(firstMethod([])).toBe('password');
});

test('another way is the next in the offered order', () => {
  expect(methodAfter('email', ['sms', 'email'])).toBe('sms');
  expect(methodAfter('totp', ['totp', 'email'])).toBe('email');
  expect(methodAfter('password', ['sms', 'email'])).toBe('sms');
});
