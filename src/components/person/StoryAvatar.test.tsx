// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { StoryAvatar } from './StoryAvatar';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

test('the picture stays up while its ring changes', () => {
  const page = document.createElement('div');
  const root = createRoot(page);
  const draw = (story: { hasStory?: boolean; seen?: boolean }) => {
    act(() => root.render(<StoryAvatar uri="https://kivo.example/face.jpg" ring="neon" {...story} />));
    return page.querySelector('img[src="https://kivo.example/face.jpg"]');
  };
  const picture = draw({});
  expect(picture).not.toBeNull();
  expect(draw({ hasStory: true })).toBe(picture);
  expect(draw({ hasStory: true, seen: true })).toBe(picture);
  expect(draw({})).toBe(picture);
  act(() => root.unmount());
});
