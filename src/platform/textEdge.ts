import type { TextStyle } from 'react-native';

/** A tight edge of a colour around words: `own` is for the words, `beneath` for copies of them that lie below. */
export interface TextEdge {
  own: TextStyle;
  beneath: readonly TextStyle[];
}

const ASIDE = [-1, 1];

/** A phone's text casts one shadow only. */
export function textEdge(color: string): TextEdge {
  return {
    own: {},
    beneath: ASIDE.flatMap((translateX) =>
      ASIDE.map((translateY) => ({ color, transform: [{ translateX }, { translateY }] })),
    ),
  };
}
