import { expect, test, vi } from 'vitest';
import { addBackListener, closeBackPlace, createBackPlace, openBackPlace, pressBack } from './backStack';

test('the innermost is asked first: by level, then by opening, and what lies inside before what it lies in', () => {
  const asked: string[] = [];
  const listen = (name: string, place?: Parameters<typeof addBackListener>[1]) =>
    addBackListener(() => {
      asked.push(name);
      return false;
    }, place);
  const [tab, page, later, sheet] = [0, 0, 0, 0].map(() => createBackPlace());
  const inTab = createBackPlace(tab);
  const inPage = createBackPlace(page);
  const dialog = createBackPlace(inPage);
  // As a drawing does it: what is inside opens first.
  openBackPlace(inTab, 85);
  openBackPlace(tab!, 0);
  openBackPlace(sheet!, 1000);
  openBackPlace(dialog, 0);
  openBackPlace(inPage, 50);
  openBackPlace(page!, 45);
  openBackPlace(later!, 45);
  const stops = [
    listen('dialog', dialog),
    listen('sheet', sheet),
    listen('in the tab', inTab),
    listen('in the page', inPage),
    listen('tab', tab),
    listen('page', page),
    listen('later page', later),
    listen('above all'),
  ];
  expect(pressBack()).toBe(false);
  expect(asked).toEqual([
    ...['above all', 'sheet', 'later page', 'dialog', 'in the page', 'page'],
    ...['in the tab', 'tab'],
  ]);

  asked.length = 0;
  closeBackPlace(page!);
  stops[7]?.();
  stops[7]?.();
  pressBack();
  expect(asked).toEqual(['sheet', 'later page', 'in the tab', 'tab']);
  openBackPlace(page!, 45);
  asked.length = 0;
  const stop = addBackListener(() => true, page);
  expect(pressBack()).toBe(true);
  expect(asked).toEqual(['sheet', 'dialog', 'in the page']);
  [...stops, stop].forEach((end) => end());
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
