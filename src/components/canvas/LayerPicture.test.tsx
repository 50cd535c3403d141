// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { LayerPicture } from './LayerPicture';

vi.mock('#/platform/fonts', () => ({ orSystem: (family: string) => family }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('a GIF covers what it lies on before it has come', () => {
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  const layer = { type: 'gif', url: '/gifs/v1/gifs/files/sun-still.gif', ar: 1 } as const;
  act(() => root.render(<LayerPicture layer={layer} box={{ w: 400, h: 400 }} />));
  const picture = page.querySelector('img')!;
  const ground = () => getComputedStyle(picture.parentElement!).backgroundColor;
  const before = ground();
  act(() => void picture.dispatchEvent(new Event('load')));
  expect([before, ground()].map((colour) => colour.endsWith(' 1.00)'))).toEqual([true, false]);
  act(() => root.unmount());
});
