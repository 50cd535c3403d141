import { expect, onTestFinished, test, vi } from 'vitest';
import { social } from '#/social';
import { NoAnswer } from '../insist';
import { emitCallEvent } from './callBus';
import { createGroupMedia } from './groupMedia';

test('whoever turns the camera off in a gap of the connection has a face for the others after it', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const told = vi
    .spyOn(social, 'groupCallSignal')
    .mockRejectedValueOnce(new NoAnswer())
    .mockResolvedValue({});
  const call = { group_id: 'g', name: '', video: true, phase: 'active', peers: [] } as const;
  const media = createGroupMedia({ ...call, peers: [] }, { token: 't', userId: 'u' });
  media.open();
  emitCallEvent({ type: 'group_call_join', group_id: 'g', user: { user_id: 'ben', name: 'Ben' } as never });
  await vi.advanceTimersByTimeAsync(0);
  await media.toggleCamera();
  await vi.advanceTimersByTimeAsync(1_000);
  const states = told.mock.calls.map(([, , , , payload]) => payload);
  expect(states).toEqual([
    { front: true, camera: true },
    { front: true, camera: false },
  ]);
  media.close();
});
