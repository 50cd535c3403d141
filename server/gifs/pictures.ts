import sharp from 'sharp';

interface Scene {
  id: string;
  /** What it is found by. */
  words: string;
  colour: string;
  /** Drawn about the middle, some 80 units across. */
  shape: string;
  /** How it is moved at a time from 0 to 1; the end meets the beginning. */
  move(time: number): string;
}

/** Three times as large as it lies on a story: its edges are smooth on phones, too. */
export const SIDE = 450;
const FRAMES = 12;
const FRAME_MS = 80;
const GROUND = '#181820';

const wave = (time: number) => Math.sin(time * 2 * Math.PI);
const pulse = (time: number) => `scale(${1 + 0.15 * wave(time)})`;
const spin = (time: number) => `rotate(${time * 360})`;
const sway = (time: number) => `rotate(${18 * wave(time)})`;
const hop = (time: number) => `translate(0 ${-14 * Math.abs(wave(time / 2))})`;

export const SCENES: Scene[] = [
  scene('heart', 'love like kiss', '#ff4d6d', 'M0 38C-66 -8 -30 -52 0 -20C30 -52 66 -8 0 38Z', pulse),
  scene('star', 'wow yes great night', '#ffd23f', rays(5, 42, 18), spin),
  scene('sun', 'summer day morning hello', '#ffb13d', rays(12, 44, 32), spin),
  scene('moon', 'night sleep tired', '#c9d6ff', 'M12 -38A40 40 0 1 0 38 18A34 34 0 0 1 12 -38Z', sway),
  scene(
    'drop',
    'rain sad cry water',
    '#4da8ff',
    'M0 -42C18 -10 28 4 28 16A28 28 0 0 1 -28 16C-28 4 -18 -10 0 -42Z',
    hop,
  ),
  scene('bolt', 'fast energy wow thunder', '#ffe14d', 'M8 -44L-24 6H-2L-8 44L24 -8H4Z', pulse),
  scene('smile', 'happy funny laugh face hello', '#ffd23f', smile(), sway),
  scene('flower', 'thanks spring birthday', '#ff8ad8', rays(8, 42, 26), sway),
  scene('gem', 'rich party money wow', '#4de1d2', 'M-22 -30H22L42 -8L0 40L-42 -8Z', hop),
  scene(
    'flame',
    'fire hot dance',
    '#ff6b35',
    'M4 -44C10 -20 32 -10 30 14A30 30 0 0 1 -30 14C-30 0 -20 -6 -16 -18C-8 -10 2 -20 4 -44Z',
    pulse,
  ),
  scene(
    'note',
    'music song dance party',
    '#b28dff',
    'M-8 -40L30 -48V18A14 11 0 1 1 20 8V-24L2 -20V28A14 11 0 1 1 -8 18Z',
    hop,
  ),
  scene('arrow', 'up go yes more', '#7be07b', 'M0 -42L36 -2H14V40H-14V-2H-36Z', hop),
];

const made = new Map<string, Promise<Buffer>>();

/** The moving picture, or its first frame. A sticker has no ground, and a GIF's edges would be saw-toothed without one. */
export function drawScene(id: string, isSticker: boolean, isStill: boolean): Promise<Buffer> | null {
  const found = SCENES.find((each) => each.id === id);
  if (!found) return null;
  const key = `${id} ${isSticker} ${isStill}`;
  const picture = made.get(key) ?? draw(found, isSticker, isStill ? 1 : FRAMES);
  made.set(key, picture);
  return picture;
}

async function draw({ colour, shape, move }: Scene, isSticker: boolean, count: number): Promise<Buffer> {
  const ground = isSticker ? '' : `<rect x="-50" y="-50" width="100" height="100" fill="${GROUND}"/>`;
  const frames = Array.from({ length: count }, (_, index) => {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIDE}" height="${SIDE}" viewBox="-50 -50 100 100">
      ${ground}<path transform="${move(index / count)} scale(0.8)" d="${shape}" fill="${colour}" fill-rule="evenodd"/></svg>`;
    return sharp(Buffer.from(svg)).png().toBuffer();
  });
  const pictures = await Promise.all(frames);
  const moving = count > 1 && { delay: Array.from({ length: count }, () => FRAME_MS), loop: 0 };
  const film = moving ? sharp(pictures, { join: { animated: true } }) : sharp(pictures[0]);
  return (isSticker ? film.webp({ ...moving, quality: 90 }) : film.gif({ ...moving })).toBuffer();
}

function scene(id: string, words: string, colour: string, shape: string, move: Scene['move']): Scene {
  return { id, words: `${id} ${words}`, colour, shape, move };
}

/** A star with so many points, between two distances from the middle. */
function rays(points: number, far: number, near: number): string {
  const corners = Array.from({ length: points * 2 }, (_, index) => {
    const angle = (index / points) * Math.PI - Math.PI / 2;
    const distance = index % 2 === 0 ? far : near;
    return `${(Math.cos(angle) * distance).toFixed(1)} ${(Math.sin(angle) * distance).toFixed(1)}`;
  });
  return `M${corners.join('L')}Z`;
}

/** A face whose eyes and mouth are holes. */
function smile(): string {
  const eye = (x: number) => `M${x - 5} -10A5 7 0 1 0 ${x + 5} -10A5 7 0 1 0 ${x - 5} -10Z`;
  return `M-42 0A42 42 0 1 0 42 0A42 42 0 1 0 -42 0Z${eye(-14)}${eye(14)}M-24 8A24 24 0 0 0 24 8Z`;
}
