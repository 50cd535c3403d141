import { useEffect, useRef, useState } from 'react';
import type { Text } from 'react-native';
import type { CentredCut } from './centredCut';

/** A browser centres the last line first and puts the dots behind it. Here they are part of the text. */
export function useCentredCut(text: string): CentredCut {
  const ref = useRef<Text>(null);
  const [cut, setCut] = useState({ of: text, shown: text });
  const shown = cut.of === text ? cut.shown : text;
  // After the first picture, which doesn't wait for it.
  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      const line = ref.current as unknown as HTMLElement | null;
      const fitting = line && lengthWithin(line);
      if (fitting === null || fitting >= shown.length) return;
      // Where the dots themselves had no room, one letter more makes it.
      const words = shown.endsWith(DOTS)
        ? shown.slice(0, Math.min(fitting, shown.length - 2))
        : shown.slice(0, fitting);
      if (words.trimEnd()) setCut({ of: text, shown: words.trimEnd() + DOTS });
    });
    return () => cancelAnimationFrame(frame);
  }, [text, shown]);
  // In another font other words fit.
  useEffect(() => {
    const again = () => setCut({ of: text, shown: text });
    document.fonts.addEventListener('loadingdone', again);
    return () => document.fonts.removeEventListener('loadingdone', again);
  }, [text]);
  return { ref, text: shown };
}

const DOTS = '…';

/** How many letters stand in the lines that are shown. */
function lengthWithin(line: HTMLElement): number | null {
  const words = line.firstChild;
  if (!(words instanceof globalThis.Text)) return null;
  const { bottom } = line.getBoundingClientRect();
  const letter = document.createRange();
  const isBelow = (at: number) => {
    letter.setStart(words, at);
    letter.setEnd(words, at + 1);
    const { top, height } = letter.getBoundingClientRect();
    return top + height / 2 > bottom;
  };
  let [from, to] = [0, words.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    if (isBelow(middle)) to = middle;
    else from = middle + 1;
  }
  return from;
}
