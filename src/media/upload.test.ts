import { expect, test, vi } from 'vitest';
import type { Upload } from '#/platform/http';
import { uploadMediaExact } from './upload';

const TOTAL = 12 * 1024 * 1024;
const line = { bytesPerSecond: 5_000_000 };

vi.mock('#/platform/files', () => ({
  openFile: async () => ({
    size: TOTAL,
    read: async (from: number, to: number) => new Uint8Array(to - from),
    close: () => {},
  }),
}));
vi.mock('#/platform/http', () => ({
  async upload({ headers, body, timeoutMs = Infinity }: Upload) {
    const ms = (1000 * body.length) / line.bytesPerSecond;
    await new Promise((over) => setTimeout(over, Math.min(ms, timeoutMs)));
    if (ms > timeoutMs) throw new Error('The request failed: TimeoutError');
    const received = Number(headers['X-Offset']) + body.length;
    const done = received === TOTAL;
    return { status: 200, text: JSON.stringify({ received, done, media_id: done ? 'm1' : undefined }) };
  },
}));

test('an upload goes on where a quick line becomes a slow one', async () => {
  vi.useFakeTimers();
  const done = uploadMediaExact('token', { uri: 'file:///a/clip.mp4' }, ({ sent }) => {
    if (sent > TOTAL / 3) line.bytesPerSecond = 50_000;
  });
  const arrived = expect(done).resolves.toMatchObject({ media_id: 'm1', total: TOTAL });
  await vi.advanceTimersByTimeAsync(600_000);
  await arrived;
  vi.useRealTimers();
});
