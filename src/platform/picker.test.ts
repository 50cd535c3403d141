// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { openLibrary } from './picker.web';

test('of many photos a few at a time are held with all their pixels', async () => {
  const photos = Array.from(
    { length: 9 },
    (_, at) => new File(['photo'], `${at}.jpg`, { type: 'image/jpeg' }),
  );
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    Object.defineProperty(this, 'files', { value: photos });
    this.dispatchEvent(new Event('change'));
  });
  let held = 0;
  let most = 0;
  vi.stubGlobal('createImageBitmap', async () => {
    held += 1;
    most = Math.max(most, held);
    return { width: 40, height: 30, close: () => (held -= 1) };
  });
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ drawImage: vi.fn() } as never);
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((done) =>
    setTimeout(() => done(new Blob(['small'], { type: 'image/jpeg' })), 1),
  );

  const picked = await openLibrary({ quality: 0.7, limit: 8 });
  expect(picked).toHaveLength(8);
  expect([most, held]).toEqual([3, 0]);
});
