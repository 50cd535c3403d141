import { expect, test, vi } from 'vitest';
import type { UserSummary } from '#/contract/user';
import { recipientsOf } from './useRecipients';

vi.mock('#/social', () => ({ social: {} }));

const person = (username: string, name = '') => ({ user_id: username, username, name }) as UserSummary;
const names = (query: string) =>
  recipientsOf(
    { user_id: 'k', username: 'kim' },
    query,
    [person('zoe'), person('ann', 'Ann')],
    [person('zoe'), person('ben', 'Ben')],
  ).map(({ username }) => username);

test('people come once each, by name, after the user, whom a search may leave out', () => {
  expect(names('')).toEqual(['kim', 'ann', 'ben', 'zoe']);
  expect(names('yo')[0]).toBe('kim');
  expect(names('zz')).not.toContain('kim');
});
