/*
 * Renders `Glass` to static markup, with the device flag, blur views and svg elements replaced by
 * stand-alone mocks, and checks when the face and the blur appear. The corner and band arithmetic
 * is checked directly on `faceShape`.
 */
import { createRef } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { beforeEach, expect, test, vi } from 'vitest';
import type { View } from 'react-native';
import { faceShape } from './faceLooks';
import { Glass } from './Glass';

/**
 * Hoisted because `vi.mock` factories run before the imports. `Glass` reads the flag while
 * rendering, so a test can change it between two renders.
 */
const device = vi.hoisted(() => ({ LOW_END: true }));
vi.mock('#/lib/device', () => device);
vi.mock('expo-blur', () => ({ BlurView: () => <hr />, BlurTargetView: 'div' }));
vi.mock('react-native-svg', () => ({
  default: 'svg',
  Defs: 'defs',
  Ellipse: 'ellipse',
  LinearGradient: 'linearGradient',
  Path: 'path',
  RadialGradient: 'radialGradient',
  Rect: 'rect',
  Stop: 'stop',
}));
beforeEach(() => void (device.LOW_END = true));

const size = { width: 200, height: 52 };
const over = { blurTarget: createRef<View>(), style: size };

// Static rendering fires no `onLayout`, so a height alone leaves the size at 0 by 0 and no face is
// drawn.
test('the face is drawn as soon as a size is known', () => {
  expect(renderToStaticMarkup(<Glass style={size} />)).toContain('<svg');
  expect(renderToStaticMarkup(<Glass style={{ height: 52 }} />)).not.toContain('<svg');
});

test('content behind is blurred, under a thinner face, except on a modest phone', () => {
  const plain = renderToStaticMarkup(<Glass {...over} />);
  expect(plain).not.toContain('<hr/>');
  expect(plain).toContain('stop-opacity="0.14"');
  device.LOW_END = false;
  const blurred = renderToStaticMarkup(<Glass {...over} />);
  expect(blurred).toContain('<hr/>');
  expect(blurred).toContain('stop-opacity="0.063');
});

// At 200 by 20 the radius is cut to half the height, 10, and the band is 0.14 * 20 = 2.8.
test.each([
  [200, 44, 20, 20, 5],
  [200, 20, 20, 10, 2.8],
  [12, 44, 20, 6, 5],
])('%i by %i with radius %i has corners of %d and a band of %d', (w, h, radius, r, band) => {
  const shape = faceShape(w, h, radius);
  expect(shape.r).toBe(r);
  expect(shape.band).toBeCloseTo(band);
});
