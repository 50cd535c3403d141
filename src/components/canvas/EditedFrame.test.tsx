// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import type { MomentEdit } from '#/contract/overlays';
import { EditedFrame } from './EditedFrame';

// With the layers left out, the media's text is the only text on the page.
vi.mock('./PlainLayers', () => ({ PlainLayers: () => null }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const crop = { scale: 2, x: 0, y: 0, rotate: 0 };
const size = { w: 100, h: 100 };

// The boolean says whether the media may be seen while nothing is measured. Only a crop or a layer
// hides it, and a known size lifts that; shortening a video covers nothing.
test.each<[string, boolean, MomentEdit | null, typeof size | undefined]>([
  ['cropped', false, { crop }, undefined],
  ['covered', false, { overlays: [{ type: 'sticker', emoji: '🌈' }] }, undefined],
  ['cropped, in a frame of a known size', true, { crop }, size],
  ['shortened', true, { crop: null, overlays: [], video: { segments: [[0, 1]] } }, undefined],
  ['untouched', true, null, undefined],
])('until its frame is measured, what is %s shows: %s', (_, shows, edit, known) => {
  // It hangs in the document because computed styles are worked out for connected elements.
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  act(() =>
    root.render(
      <EditedFrame edit={edit} size={known}>
        <Text>media</Text>
      </EditedFrame>,
    ),
  );
  // Outer divs have the same text but also children; the innermost one's parent carries the
  // opacity.
  const media = [...page.querySelectorAll('div')].find(
    (each) => each.textContent === 'media' && !each.children.length,
  )!;
  expect(getComputedStyle(media.parentElement!).opacity !== '0').toBe(shows);
  act(() => root.unmount());
});
