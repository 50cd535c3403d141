import { type RefObject, useEffect } from 'react';
import type { ScrollView } from 'react-native';

/** Movement below this is still a click. */
const SLOP = 8;

/** A mouse's wheel only turns up and down, so the strip is pulled along with the button held. */
export function useMouseScroll(strip: RefObject<ScrollView | null>): void {
  useEffect(() => {
    const element = strip.current?.getScrollableNode() as HTMLElement | undefined;
    return element && followMouse(element);
  }, [strip]);
}

function followMouse(strip: HTMLElement): () => void {
  let start: { x: number; y: number; scrolled: number } | null = null;
  let pulling = false;

  function move({ buttons, clientX, clientY }: MouseEvent) {
    if (buttons === 0) start = null;
    if (!start) return;
    const across = clientX - start.x;
    const down = clientY - start.y;
    if (!pulling) {
      if (Math.hypot(across, down) < SLOP) return;
      // A pull up or down belongs to the page.
      if (Math.abs(down) > Math.abs(across)) start = null;
      pulling = start !== null;
    }
    if (start) strip.scrollLeft = start.scrolled - across;
  }
  const watching = new AbortController();
  const { signal } = watching;
  strip.addEventListener(
    'mousedown',
    ({ button, clientX, clientY }) => {
      pulling = false;
      start = button === 0 ? { x: clientX, y: clientY, scrolled: strip.scrollLeft } : null;
    },
    { signal },
  );
  window.addEventListener('mousemove', move, { signal });
  // Letting go after a pull presses nothing; the click follows at once.
  window.addEventListener(
    'mouseup',
    () => {
      start = null;
      setTimeout(() => (pulling = false), 0);
    },
    { signal },
  );
  strip.addEventListener('click', (event) => pulling && event.stopPropagation(), { signal, capture: true });
  return () => watching.abort();
}
