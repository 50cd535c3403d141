interface Bars {
  heights: readonly number[];
  /** Of the row, in units. */
  width: number;
  height: number;
  line: number;
  /** Played fraction, 0 to 1. */
  progress: number;
  /** Length of a bar, caps included. */
  length: (height: number, index: number) => number;
}

/** All bars as two paths of upright lines with round caps: one path for each colour. */
export function barPaths({ heights, width, height, line, progress, length }: Bars): {
  played: string;
  rest: string;
} {
  const slot = width / heights.length;
  const paths = { played: '', rest: '' };
  heights.forEach((each, index) => {
    const place = index + 0.5;
    // The caps reach half a line beyond each end.
    const half = Math.max(0, (length(each, index) - line) / 2);
    const x = round(slot * place);
    const path = `M${x} ${round(height / 2 - half)}V${round(height / 2 + half + 0.01)}`;
    paths[place / heights.length <= progress ? 'played' : 'rest'] += path;
  });
  return paths;
}

function round(value: number): number {
  return Math.round(value * 100) / 100;
}
