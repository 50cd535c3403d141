// Contact sheets of everything the app draws by code, to look at:
//   npx tsx scripts/art/sheets.ts FOLDER figures|scenes [keys...]
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { Resvg } from '@resvg/resvg-js';
import { NOTE_SPRITES } from '../../src/art/notes/kit';
import { NOTE_SCENES } from '../../src/art/notes/catalogue';
import type { SpritePainter } from '../../src/art/svg';
import { CARTOON_COLOURS, MOTIF_COLOURS, OTHER_COLOURS } from './colours';
import { frame, placed } from './frame';

const [folder = '', subject = 'figures', ...wanted] = process.argv.slice(2);
const CELL = 200;
const COLUMNS = 6;
const ROWS = 4;
const PAPERS = { light: '#f6f0e3', dark: '#1f2233' };

interface Cell {
  key: string;
  svg: string;
}

function grid(x: number, y: number, ink: string): string {
  const lines = Array.from({ length: 9 }, (_, i) => {
    const at = (i * CELL) / 8;
    const width = i === 4 ? 0.8 : 0.3;
    const across = `<path d="M${x} ${y + at}h${CELL}M${x + at} ${y}v${CELL}" stroke="${ink}" stroke-width="${width}"/>`;
    return across;
  });
  return `<g opacity="0.35">${lines.join('')}</g>`;
}

function sheet(cells: readonly Cell[], paper: string): string {
  const ink = paper === PAPERS.dark ? '#ffffff' : '#000000';
  const height = Math.ceil(cells.length / COLUMNS) * (CELL + 22);
  const body = cells.map(({ key, svg }, i) => {
    const x = (i % COLUMNS) * CELL;
    const y = Math.floor(i / COLUMNS) * (CELL + 22);
    return (
      grid(x, y, ink) +
      placed(svg, x, y, CELL, CELL) +
      placed(svg, x + CELL - 32, y + CELL - 12, 30, 30) +
      `<text x="${x + 6}" y="${y + CELL + 15}" font-size="14" font-family="sans-serif" fill="${ink}">${key}</text>`
    );
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${CELL * COLUMNS}" height="${height}"><rect width="100%" height="100%" fill="${paper}"/>${body.join('')}</svg>`;
}

function write(name: string, svg: string): void {
  const file = path.join(folder, `${name}.png`);
  writeFileSync(file, new Resvg(svg).render().asPng());
  console.log(file);
}

function figures(): Cell[] {
  return Object.entries<SpritePainter>(NOTE_SPRITES)
    .filter(([key]) => !wanted.length || wanted.includes(key))
    .map(([key, paint]) => {
      const [c1, c2 = c1, c3 = c1] = MOTIF_COLOURS[key] ?? CARTOON_COLOURS[key] ?? OTHER_COLOURS;
      const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-20 -20 40 40">${paint(c1, c2, c3)}</svg>`;
      return { key, svg };
    });
}

mkdirSync(folder, { recursive: true });
if (subject === 'figures') {
  const cells = figures();
  for (let from = 0, page = 1; from < cells.length; from += COLUMNS * ROWS, page++) {
    const some = cells.slice(from, from + COLUMNS * ROWS);
    for (const [name, paper] of Object.entries(PAPERS)) write(`${name}-${page}`, sheet(some, paper));
  }
}

if (subject === 'scenes') {
  const moments = [0.3, 0.5, 0.7, 1];
  const ids = NOTE_SCENES.map(({ id }) => id).filter((id) => !wanted.length || wanted.includes(id));
  for (let from = 0, page = 1; from < ids.length; from += 5, page++) {
    const rows = ids.slice(from, from + 5).map((id, row) => {
      const frames = moments.map((t, column) => placed(frame(id, t), column * 304, row * 202, 300, 180));
      return `${frames.join('')}<text x="4" y="${row * 202 + 195}" font-size="13" font-family="sans-serif">${id}</text>`;
    });
    write(
      `scenes-${page}`,
      `<svg xmlns="http://www.w3.org/2000/svg" width="1212" height="1010"><rect width="100%" height="100%" fill="#fff"/>${rows.join('')}</svg>`,
    );
  }
}
