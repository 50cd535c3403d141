import { expect, test, vi } from 'vitest';
import { addBackListener, pressBack } from './backStack';

test('the newest listener is asked first, and one that takes the press ends it', () => {
  const asked: string[] = [];
  const listen = (name: string, takes: boolean) =>
    addBackListener(() => {
      asked.push(name);
      return takes;
    });
  const stops = [listen('shell', false), listen('panel', true), listen('sheet', false)];

  expect(pressBack()).toBe(true);
  expect(asked).toEqual(['sheet', 'panel']);

  stops[1]?.();
  stops[1]?.();
  asked.length = 0;
  expect(pressBack()).toBe(false);
  expect(asked).toEqual(['sheet', 'shell']);
  stops.forEach((stop) => stop());
});

test('a listener that fails or is gone meanwhile does not keep the press from the next', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const older = vi.fn(() => true);
  const gone = vi.fn(() => true);
  const stops = [addBackListener(older), addBackListener(gone)];
  const stopFailing = addBackListener(() => {
    stops[1]?.();
    throw new Error('broken');
  });

  expect(pressBack()).toBe(true);
  expect(gone).not.toHaveBeenCalled();
  expect(older).toHaveBeenCalledOnce();
  expect(warn).toHaveBeenCalledOnce();
  [...stops, stopFailing].forEach((stop) => stop());
  warn.mockRestore();
});
