import { beforeEach, expect, test, vi } from 'vitest';
import { onBack } from './back.web';

/** A tab's history: the page before ours, ours, and what our page adds. */
const tab = {
  entries: [{ page: 'before', state: null as unknown, touched: false }],
  at: 0,
  get state() {
    return this.entries[this.at]?.state;
  },
  get page() {
    return this.entries[this.at]?.page;
  },
  pushState(state: unknown) {
    this.entries.splice(this.at + 1, Infinity, { page: 'ours', state, touched: false });
    this.at += 1;
  },
  go(steps: number) {
    if (!this.entries[this.at + steps]) return;
    this.at += steps;
    if (this.page === 'ours') page.dispatchEvent(new Event('popstate'));
  },
};
const page = new EventTarget();
const open: string[] = [];

beforeEach(() => {
  vi.stubGlobal('history', tab);
  vi.stubGlobal('window', page);
});

test('back closes what is open, however much, and leaves the page when nothing is', () => {
  tab.pushState(null);
  const stop = onBack(() => open.pop() !== undefined);
  open.push(...'abcdefghijkl');
  for (let left = open.length - 1; left >= 0; left -= 1) {
    tab.go(-1);
    expect([tab.page, open.length]).toEqual(['ours', left]);
  }

  tab.go(1);
  open.push('opened after going forward');
  tab.go(-1);
  expect([tab.page, open.length]).toEqual(['ours', 0]);

  tab.go(-1);
  expect(tab.page).toBe('before');
  stop();
});

test('Escape closes too, but stays on the page', () => {
  tab.pushState(null);
  const stop = onBack(() => open.pop() !== undefined);
  open.push('sheet');
  const press = () =>
    page.dispatchEvent(Object.assign(new Event('keydown', { cancelable: true }), { key: 'Escape' }));
  expect([press(), open.length]).toEqual([false, 0]);
  expect([press(), tab.page]).toEqual([true, 'ours']);
  stop();
});

test('where back goes past untouched entries, it still closes what each touch has opened', () => {
  tab.pushState(null);
  const stop = onBack(() => open.pop() !== undefined);
  for (const opened of ['list', 'chat']) {
    page.dispatchEvent(new Event('pointerdown'));
    tab.entries[tab.at]!.touched = true;
    page.dispatchEvent(new Event('pointerup'));
    open.push(opened);
  }
  const back = () => tab.go(tab.entries.findLastIndex(({ touched }, at) => at < tab.at && touched) - tab.at);
  back();
  expect([tab.page, open]).toEqual(['ours', ['list']]);
  back();
  expect([tab.page, open]).toEqual(['ours', []]);
  stop();
});

test('where no page lies before ours, the press after that which found nothing open leaves the tab', () => {
  tab.entries = [{ page: 'ours', state: null, touched: false }];
  tab.at = 0;
  const stop = onBack(() => false);
  page.dispatchEvent(new Event('popstate'));
  for (const name of ['pointerdown', 'pointerup']) page.dispatchEvent(new Event(name));
  expect(tab.at).toBeGreaterThan(1);
  tab.go(-1);
  expect(tab.at).toBe(0);
  stop();
});
