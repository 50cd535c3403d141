import { expect, test } from 'vitest';
import { passwordStrength } from './passwordStrength';
import { ageOf, birthdayError } from './register/age';
import { fitNumber } from './register/phoneNumber';

const today = new Date(2026, 11, 23);
const born = (day: string, month: string, year: string) => ({ day, month, year });

test.each([
  ['31', '2', '2000', null, "That's not a real date."],
  ['29', '2', '2001', null, "That's not a real date."],
  ['1', '1', '0090', null, "That's not a real date."],
  ['24', '12', '2013', 12, 'You need to be at least 13 to use Kivo.'],
  ['23', '12', '2013', 13, ''],
  ['5', '3', '1890', 136, 'Check that date.'],
])('%s.%s.%s', (day, month, year, age, error) => {
  expect(ageOf(born(day, month, year), today)).toBe(age);
  expect(birthdayError(born(day, month, year), today)).toBe(error);
});

test.each([
  ['', ''],
  ['a', 'Too weak'],
  ['password1', 'Too weak'],
  ['aaaaaaaaaaaa', 'Too weak'],
  ['river stone', 'Fair'],
  ['River-stone-42', 'Strong'],
])('"%s" is %s', (password, label) => expect(passwordStrength(password).label).toBe(label));

test.each([
  ['98765 43210', '98765 43210'],
  ['+91 98765-43210', '+919876543210'],
  ['98765432101234567', '98765432101234'],
])('the number %s is taken as %s', (typed, taken) => expect(fitNumber(typed)).toBe(taken));
