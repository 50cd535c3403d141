import { expect, test, vi } from 'vitest';
import { upload } from './http';

vi.mock('./requestBody', () => ({ asRequestBody: async (body: unknown) => ({ body, release: () => {} }) }));

test('a slow upload goes on, one that stands still is given up', async () => {
  vi.useFakeTimers();
  const running = { upload: {} as { onprogress?: (event: object) => void }, onabort: () => {} };
  const abort = vi.fn(() => running.onabort());
  const request = { ...running, abort, open() {}, send() {}, setRequestHeader() {} };
  vi.stubGlobal('XMLHttpRequest', function XMLHttpRequest() {
    return Object.assign(running, request);
  });
  const sent = upload({ address: '/media/upload', headers: {}, body: new Uint8Array(9) });
  const failed = expect(sent).rejects.toMatchObject({ name: 'AbortError' });
  for (let loaded = 1; loaded < 4; loaded += 1) {
    await vi.advanceTimersByTimeAsync(50_000);
    running.upload.onprogress?.({ lengthComputable: true, loaded, total: 9 });
  }
  expect(abort).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(61_000);
  await failed;
});
