import { expect, onTestFinished, test, vi } from 'vitest';
import { createLink } from './link';

test('an offer that the server refuses is given up, also between two who are connected', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const connection = Object.assign(new EventTarget(), {
    createOffer: async () => ({}),
    setLocalDescription: async () => undefined,
    setRemoteDescription: async () => undefined,
    getTransceivers: () => [],
  }) as unknown as RTCPeerConnection;
  const send = vi.fn(async () => {});
  const link = createLink(connection, { polite: false, send });
  void link.offer();
  await vi.advanceTimersByTimeAsync(0);
  await link.take({ kind: 'answer', payload: { type: 'answer', sdp: '' } });
  send.mockReset().mockRejectedValue(new Error('This call has ended'));
  link.offer().catch(() => undefined);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(send).toHaveBeenCalledTimes(6);
});
