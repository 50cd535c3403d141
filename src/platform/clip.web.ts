import type { TextStyle, ViewStyle } from 'react-native';

/** A browser scrolls even hidden overflow to show a focused field, and would push the app aside for one that slides in. */
export const clipped = { overflow: 'clip' } as unknown as ViewStyle;

/** Else a browser puts the dots behind the blank at the line's end, off the middle and beyond the text's edge. */
export const wholeDots = {
  overflowX: 'visible',
  overflowY: 'clip',
  whiteSpace: 'pre-line',
} as unknown as TextStyle;

export const fadeAcross = fade('right', 8, 20);
export const fadeDown = fade('bottom', 14, 18);

export const frosted = {
  backdropFilter: 'blur(12px)',
  WebkitBackdropFilter: 'blur(12px)',
} as unknown as ViewStyle;

function fade(towards: 'right' | 'bottom', first: number, last: number): ViewStyle {
  const maskImage = `linear-gradient(to ${towards}, transparent, #000 ${first}px calc(100% - ${last}px), transparent)`;
  return { maskImage, WebkitMaskImage: maskImage } as unknown as ViewStyle;
}
