// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadFont } from '#/platform/fonts';
import { emitServerBack } from '../serverBack';
import { chatFont, loadAllChatFonts, loadChatFont, useChatFontStyle, useNoteFontStyle } from './chatFonts';

const loaded = new Set<string>();
vi.mock('#/platform/fonts', () => ({
  isFontLoaded: (family: string) => loaded.has(family),
  loadFont: vi.fn(),
  orSystem: (family: string) => `${family}, System`,
}));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const load = vi.mocked(loadFont);
const arrives = async (family: string) => void loaded.add(family);
let root: Root;
let page: HTMLElement;

beforeEach(() => {
  loaded.clear();
  load.mockReset();
  page = document.createElement('div');
  root = createRoot(page);
});
afterEach(() => act(() => root.unmount()));

function Styles({ id }: { id: string }) {
  return JSON.stringify([useChatFontStyle(id) ?? null, useNoteFontStyle(id, 19)]);
}
const shown = () => JSON.parse(page.textContent ?? '') as unknown;

test('an id that somebody else made up gives the default font', async () => {
  expect(['constructor', '', null, undefined].map((id) => chatFont(id).id)).toEqual(Array(4).fill('default'));
  await loadChatFont('default');
  expect(load).not.toHaveBeenCalled();
});

test('one load serves all who wait; a failed one ends quietly and is tried again', async () => {
  load.mockRejectedValueOnce(new Error('offline'));
  await Promise.all([loadChatFont('arcade'), loadChatFont('arcade')]);
  expect(load).toHaveBeenCalledTimes(1);
  load.mockImplementation(arrives);
  await loadChatFont('arcade');
  await loadChatFont('arcade');
  expect(load).toHaveBeenCalledTimes(2);
});

test('all fonts load, even when some of them fail', async () => {
  load.mockImplementation(async (family) => {
    if (family.startsWith('P')) throw new Error('broken file');
    loaded.add(family);
  });
  await loadAllChatFonts();
  expect(load).toHaveBeenCalledTimes(26);
  expect(loaded.size).toBe(22);
});

test('texts change to a font that has failed once the server is back', async () => {
  load.mockRejectedValueOnce(new Error('offline')).mockImplementation(arrives);
  await act(async () => root.render(<Styles id="arcade" />));
  expect(shown()).toMatchObject([null, {}]);
  await act(async () => emitServerBack());
  expect(shown()).toMatchObject([{ fontSize: 19 }, {}]);
});

test('texts change to a font when its file has come', async () => {
  let come: () => void = () => undefined;
  load.mockImplementation((family) => new Promise((resolve) => (come = () => resolve(arrives(family)))));
  await act(async () => root.render(<Styles id="arcade" />));
  expect(shown()).toEqual([null, { fontWeight: '700', fontSize: 19, lineHeight: 25 }]);

  await act(async () => come());
  const family = { fontFamily: 'VT323_400Regular, System', fontWeight: 'normal' };
  expect(shown()).toEqual([
    { ...family, fontSize: 19, lineHeight: 26 },
    { ...family, fontSize: 25.8, lineHeight: 34 },
  ]);

  await act(async () => root.render(<Styles id="default" />));
  expect(shown()).toEqual([null, { fontWeight: '700', fontSize: 19, lineHeight: 25 }]);
  await act(async () => root.render(<Styles id="script" />));
  expect(shown()).toEqual([
    null,
    { fontFamily: 'GrandHotel_400Regular, System', fontWeight: '400', fontSize: 19, lineHeight: 25 },
  ]);
});
