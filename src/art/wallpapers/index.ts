/*
 * Turns a wallpaper id into finished SVG text and lists the papers with their colours looked up.
 * wallpaperXml finds the row, prints it on the first request and keeps the string for later ones.
 * print swaps ink names for colours, lets a picture from PICTURES build the body or else joins the
 * row's seeded layers, and hands the result to page.
 */
import { INK } from '../kit';
import { confetti, page, scatter, type ScatterItem } from './layout';
import { type Layers, PICTURES } from './pictures';
import { CONFETTI, type Ink, PAPER, ROWS, SCATTERS, type WallpaperRow } from './tables';

export interface Wallpaper {
  id: string;
  name: string;
  dark: boolean;
  paper: string;
}

/** Printed papers that chats may still have behind them; nobody is offered one any more. */
export const WALLPAPERS: readonly Wallpaper[] = ROWS.map(({ id, name, dark = false, paper }) => ({
  id,
  name,
  dark,
  paper: PAPER[paper],
}));

const rows = new Map(ROWS.map((row) => [row.id, row]));
const printed = new Map<string, string>();

/** The whole picture, printed once; null when the id names none. */
export function wallpaperXml(id: string): string | null {
  const row = rows.get(id);
  if (!row) return null;
  let xml = printed.get(id);
  if (!xml) {
    xml = print(row);
    printed.set(id, xml);
  }
  return xml;
}

function print({ id, paper: name, spots, grain, layers }: WallpaperRow): string {
  const paper = PAPER[name];
  const ink = (each: Ink) => (each === 'paper' ? paper : INK[each]);
  const motifs: Layers = {
    scatter(seed) {
      const { grid, mis, by, items, ...rest } = SCATTERS[seed]!;
      return scatter(seed, {
        ...rest,
        paper,
        cols: grid[0],
        rows: grid[1],
        items: items.map(([key, ...inks]) => [key, ...inks.map(ink)] as unknown as ScatterItem),
        mis: mis && ink(mis),
        dx: by?.[0],
        dy: by?.[1],
      });
    },
    confetti(seed) {
      const { n, inks, keys, size } = CONFETTI[seed]!;
      return confetti(seed, n, inks.map(ink), keys, size);
    },
  };
  const picture = PICTURES.get(id)?.(id, paper, motifs) ?? {
    body: layers?.map((seed) => (seed in CONFETTI ? motifs.confetti(seed) : motifs.scatter(seed))).join(''),
  };
  // The row's grain and back override the picture's. A missing grain stays undefined and gets
  // page's default, but missing spots must become false, or page would add its default spots.
  return page(id, paper, { ...picture, grain, back: spots ? spots.map(ink) : false });
}
