import type { TextStyle } from 'react-native';

/** A tight edge of a colour around words: `own` is for the words, `beneath` for copies of them that lie below. */
export interface TextEdge {
  own: TextStyle;
  beneath: readonly TextStyle[];
}

const ASIDE = [-1, 1];

/** A phone's text casts one shadow only. A `wide` edge is for faint words. */
export function textEdge(color: string, wide = false): TextEdge {
  const steps = wide ? [...ASIDE, ...ASIDE.map((step) => 2 * step)] : ASIDE;
  return {
    own: {},
    beneath: steps.flatMap((translateX) =>
      steps.map((translateY) => ({ color, transform: [{ translateX }, { translateY }] })),
    ),
  };
}
