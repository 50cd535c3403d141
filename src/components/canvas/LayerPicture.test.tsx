// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import type { TextLayer } from '#/contract/overlays';
import { LayerPicture } from './LayerPicture';

// Fonts and GIFs play no part in the size of the ground.
vi.mock('#/lib/stories/storyFonts', () => ({ fontStyle: () => ({}) }));
vi.mock('../media/FastImage', () => ({ FastImage: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('the ground of words is never smaller than it was for their author, whose own goes by the words', () => {
  const layer: TextLayer = {
    type: 'text',
    text: 'AB 123',
    color: '#fff',
    font: 'classic',
    align: 'center',
    bg: '#000',
  };
  const box = { x: 0, y: 0, w: 400, h: 700 };
  // Without onSize the layer is drawn as for a viewer, with it as for its author. The minimums are
  // read from the inline style, so the page needn't hang in the document.
  const groundOf = (onSize?: () => void) => {
    const page = document.createElement('div');
    act(() =>
      createRoot(page).render(<LayerPicture layer={{ ...layer, w: 120, h: 70 }} box={box} onSize={onSize} />),
    );
    const { minWidth, minHeight } = (page.firstElementChild as HTMLElement).style;
    return [minWidth, minHeight];
  };
  // The width is 120 + 2 × 10 = 140, the height 70 + 2 × 4 = 78.
  expect(groundOf()).toEqual(['140px', '78px']);
  expect(groundOf(() => undefined)).toEqual(['', '']);
});
