import { expect, test, vi } from 'vitest';
import type { Named } from '#/contract/user';
import { social } from '#/social';
import { warmChatNow } from './warmChat';

vi.mock('./threadCache', () => ({
  putThreadCache: () => undefined,
  threadKey: () => '',
  groupThreadKey: () => '',
}));

test('a burst of news about one chat asks for it once', async () => {
  vi.useFakeTimers();
  const asked: string[] = [];
  vi.spyOn(social, 'groupOpen').mockImplementation(async (_, id) => {
    asked.push(`group ${id}`);
    throw new Error('away');
  });
  vi.spyOn(social, 'dmPeek').mockImplementation(async (_, whom) => {
    asked.push(`chat ${(whom as Named).user_id}`);
    throw new Error('away');
  });
  await warmChatNow('token', 'group', 'x1');
  await warmChatNow('token', 'dm', { user_id: 'x1', username: 'bo' });
  vi.advanceTimersByTime(1000);
  await warmChatNow('token', 'group', 'x1');
  expect(asked).toEqual(['group x1', 'chat x1']);
  vi.advanceTimersByTime(500);
  await warmChatNow('token', 'group', 'x1');
  expect(asked).toHaveLength(3);
  vi.useRealTimers();
});
