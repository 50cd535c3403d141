import { expect, test, vi } from 'vitest';
import { askedNow } from '#/lib/asked';
import { NoAnswer } from '#/lib/insist';
import { blockHolds, blockPerson, onBlocked, unblockPerson } from './block';

const server = vi.hoisted(() => ({ blockUser: vi.fn(), profile: vi.fn() }));
vi.mock('#/social', () => ({ social: server }));

test.each([
  ['only its answer was lost', new NoAnswer('No network'), true, ['u2']],
  ['it never arrived', new NoAnswer('No network'), false, []],
  ['the server refused it', new Error('User not found'), true, []],
])('a block that failed holds when %s', async (_, failure, isBlocked, blocked) => {
  const told: string[] = [];
  const stop = onBlocked((userId) => told.push(userId));
  server.blockUser.mockRejectedValue(failure);
  server.profile.mockResolvedValue({ unavailable: false, is_blocked: isBlocked });
  const done = await blockPerson('token', { user_id: 'u2', username: 'bo' }).then(
    () => true,
    () => false,
  );
  stop();
  expect([done, told]).toEqual([blocked.length > 0, blocked]);
});

test('who was unblocked is not blocked again by what was asked before', async () => {
  const told: string[] = [];
  const stop = onBlocked((userId) => told.push(userId));
  server.blockUser.mockResolvedValue({});
  const early = askedNow();
  await unblockPerson('token', { user_id: 'u3', username: 'cy' });
  blockHolds('u3', early);
  expect(told).toEqual([]);
  await blockPerson('token', { user_id: 'u3', username: 'cy' });
  expect(told).toEqual(['u3']);
  stop();
});
