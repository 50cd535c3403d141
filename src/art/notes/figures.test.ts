/*
 * Holds each figure of NOTE_SPRITES to a table of its colours and its reach. The table is split
 * into rows as the module loads, and the phone parser is set up then too, since both must be ready
 * before the tests run. One test looks for figures without a row. The other paints each row's
 * figure with three marker colours and examines the markup in three ways: as text, through the
 * parser, and as the bounding box that Resvg measures.
 */
import { createRequire } from 'node:module';
import { Resvg } from '@resvg/resvg-js';
import { isValidElement, type ReactNode } from 'react';
import { expect, test } from 'vitest';
import { type SpritePainter, spriteDoc } from '../svg';
import { NOTE_SPRITES } from './kit';

// What each figure is painted with, and how far it reaches (left, top, right, bottom) where that is fixed.
const FIGURES = `
heart: c1 | -12 -11 12 10
heartOpen: c1 | -13.2 -12.2 13.2 11.2
arrowHeart: c1 c3 | -19.9 -11 15.9 12.9
sparkle: c1 | -12 -12 12 12
star: c1 | -12.2 -12.8 12.2 10.5
dot: c1 | -4 -4 4 4
ring: c1 | -9.5 -9.5 9.5 9.5
squiggle: c1 | -13.3 -6.3 13.3 6.3
moon: c1 | -10.9 -11.4 4 11.4
zz: c1 | -9.1 -9.1 10.1 10.1
plus: c1 | -9.6 -9.6 9.6 9.6
bolt: c1 | -8.5 -13.5 8.5 13.5
drop: c1 | -7 -11 7 11
note: c1 | -10.6 -13.2 10.2 11.4
pixHeart: c1 | -11.9 -10.2 12 10.3
pixFlower: c1 c3 | -9 -16.2 9.1 12.7
sun: c1 | -14.7 -14.7 14.7 14.7
daisy: c1 c3 | -13.3 -13.5 13.3 12.8
tulip: c1 c3 | -9.6 -11 8 14.9
rose: c1 c2 c3 | -15 -9 15 11.1
cloud: c1 | -15.3 -7 14.7 6
wave: c1 | -14 -9 14 4
shell: c1 c2 | -12 -10.6 12 10.5
eye: c1 c2 c3 | -14.9 -13.5 14.9 9.3
lips: c1 c2 | -13.6 -7 13.6 8
smile: c1 c2 | -11 -11 11 11
wink: c1 c2 | -11 -11 11 11
shock: c1 c2 | -11 -11 11 11
lol: c1 c2 | -11 -11 11 11
planet: c1 c2 c3 | -16.3 -9 16.3 9
envelope: c1 c2 c3 | -13 -8.5 13 8.5
catSit: c1 c2 | -9 -19 16.6 12.1
catFace: c1 c2 | -17.5 -14 17.5 11
catSleep: c1 c2 | -15.2 -10.2 14.8 12.9
catLoaf: c1 c2 | -14 -16 14 11.5
catPeek: c1 c2 c3 | -17 -13 17 15
yarn: c1 c2 | -10.2 -10.2 16.8 18.8
fish: c1 c2 | -12.4 -6.4 13.4 6.4
fishBone: c1 | -16.2 -5.9 14.9 5.9
paw: c1 | -9.7 -10.9 9.7 9.5
butterfly: c1 c2 c3 | -12.5 -14.3 12.5 11
cherry: c1 c2 c3 | -11 -14.4 14 12
strawberry: c1 c2 c3 | -10 -12.5 10 12
lemon: c1 c2 | -16.2 -8.6 16.2 8.6
donut: c1 c2 c3 | -11 -11 11 11
pizza: c1 c3 | -11.4 -13.2 11.4 13
coffee: c1 c2 c3 | -10.5 -16.7 14 11
bean: c1 c2 | -6 -9.1 6 9.1
mushroom: c1 c2 c3 | -13 -12 13 13
ghost: c1 c2 c3 | -9 -22.6 9 11
ufo: c1 c2 c3 | -14 -11 14 17
rocket: c1 c2 c3 | -9 -14 9 16
cactus: c1 c2 c3 | -12.7 -14.8 12.8 12
palm: c1 c3 | -15 -18 14 15.3
dice: c1 c2 | -10 -10 10 10
eightBall: c1 c2 | -11 -11 11 11
cassette: c1 c2 c3 | -14 -9 14 9
building: c1 c2 | -7 -14 7 14
streak: c1 #fffaf2 | -20.7 -1.7 11.7 1.7
rainbow: #0078bf #00a95c #765ba7 #f15060 #ff6c2f #ffb511 | -19.2 -9.2 19.2 11.2
puff: c1 | -6 -6 6 6
beam: c1 | -15 -19 15 19
confetti: c1 | -3.5 -1.6 3.5 1.6
sprinkle: c1 | -3 -1 3 1
bang: c1 | -2 -11 2 11
flame: c1 c3 | -9.6 -14 9.6 13
pip: c1 c2 c3 #fff
pipO: c1 c2 c3 #fff
waffle: c1 c2 c3 #6b2d2d | -16 -9.4 16 10.8
copter: c1 c2 c3 | -8.8 -14.3 8.8 9
blade: c1 c2 #fff | -2.9 -17.7 2.9 17.8
door: c1 c2 c3 #8a6a00 | -11.6 -18.6 11.6 18.6
doorOpen: c1 c2 c3 #ffd33d #fff | -18.5 -18 11 18.5
kid: c1 c2 c3 #1d1a1f #6b3a2a #fff
kidBack: c1 c2 c3 #6b3a2a #fff
kidHead: c3 #1d1a1f #6b3a2a
snackBox: c1 c2 c3 #7a4a2a #8a5632 | -8.4 -18.4 8.4 14.4
pup: c1 c2 #1d1a1f
ball: c1 c2 #fff | -9.4 -9.4 9.4 9.4
crayon: c1 c2 c3
cone: #a8742a #e8b25a
scoops: c1 c2 c3 #e8362e #fff
iceCream: c1 c2 c3 #a8742a #e8362e #e8b25a #fff
bus: c1 c2 c3 #bfeaff #fff6a8 | -19.4 -9.4 19.4 8.4
wheel: c1 c2 #cfd6df | -7 -7 7 7
cape: c1 c2
sofa: c1 c2 c3 | -19.8 -10.4 19.8 10.4
puddle: c1 #fff | -17 -5 17 5
ninja: c1 c2 c3 #1d1a1f #8a2b2b #ffd9b8
shuriken: c1 c2 #fff | -15.4 -15.4 15.4 15.4
kunai: c1 c2 #fff | -19.1 -4.9 16.3 4.9
ramen: c1 c2 c3 #1d1a1f #4caf50 #a9733f #ff7aa8 #ffb300 #fff #fff8ee
fishcake: c1 #fff | -13 -13 13 13
windOrb: c1 c2 c3 | -19 -19 19 19
tail: c1 c2 | -7.8 -18.4 7.8 18.4
eyeShell: c1 c2 c3 | -19.6 -8.3 19.6 8.3
iris: c1 c2 | -7.8 -7.8 7.8 7.8
toad: c1 c2 c3 #1d1a1f #fff53a
foxFace: c1 c2 c3 #1d1a1f #fff #fff3e0
log: c1 c2 c3 | -8.4 -15.7 8.4 18.4
fireball: c1 c2 c3
target: c1 c2 #8a5a2b #fff | -14.8 -16.8 14.8 19.6
penguin: c1 c2 c3 #1d1a1f #ff9aa8 #fff
whale: c1 c2 c3 #1d1a1f #ff9aa8
octopus: c1 c2 c3 #1d1a1f #fff
bunny: c1 c2 c3 #1d1a1f #fff
panda: c1 c2 #fff
dino: c1 c2 c3 #1d1a1f #ff9aa8 #fff
jelly: c1 c2 #1d1a1f #fff
gull: c1 | -17 -6.7 17 4.8
bat: c1 #ffd166 | -18 -7.5 18 9.4
astro: c1 c2 c3 #aab2c0 #c9d0dc #fff
robot: c1 c2 c3 #7dffa0
snowman: c1 c2 c3 #6a4a2a #c9d6e6 #ff8a2a
laugh: c1
hotAir: c1 c2 c3 #6a4a2a #b8844a #fff
pumpkin: c1 c2 c3 #4a8a2a
boba: c1 c2 c3 #1d1a1f #ff9aa8 #fff
cupcake: c1 c2 c3 #4a8a2a #5ec8e5 #ffd23d #fff
headphones: c1 c2
vinyl: c1 c2 c3 #fff | -18 -18 18 18
sailboat: c1 c2 c3 #1d1a1f #6a4a2a #d8d8d8 #ff5d6c
egg: c1 c2 c3 #fff | -14.4 -17.4 14.4 18.4
eggTop: c1 c2 c3 | -14.4 -17.4 14.4 3.4
eggBot: c1 c2 c3 | -14.4 -2.4 14.4 18.4
topHat: c1 c2 c3 | -17 -16 17 15.6
wand: c1 c2 c3
carrot: c1 c2 #c2570a
bamboo: c1 c2 #fff | -5.2 -19 18 19
eqBars: c1 | -13.4 -14 13.5 10
leafy: c1 c2
pine: c1 c2 #6a4a2a | -12 -18 12 19
warp: c1 c2 c3 #fff | -19.3 -19.3 19.3 19.3
mouse: c1 c2 #1d1a1f #ff8aa6 #ffb3c4
clock: c1 c2 c3 #1d1a1f #fff | -17.1 -17.1 17.1 17.1
bellBig: c1 c2 c3 | -14.5 -16.1 14.5 16.5
umbrella: c1 c2 c3 | -18.4 -17.4 18.4 14.8
leaf: c1
smoke: c1 c2 | -16.9 -15 17.3 16
lightning: c1 c2 #fff
seal: c1 | -18.9 -18.9 18.9 18.9
focus: c1 | -20 -20.1 20.1 20.1
speedL: c1 | -17.8 -9.8 17.8 9.8
dash: c1 | -10 -1.6 10 1.6
ember: c1 #ffe066
glow: c1 #fff | -19 -19 19 19
bubble: c1 #fff | -11.7 -11.7 11.7 11.7
flake: c1
petal: c1 #fff
gear: c1 c2 | -17 -17 17 17
waveL: c1
`;

/**
 * Marker colours that stand in for a figure's three parameters. Found in the markup, they are
 * turned back into c1, c2 and c3, while a colour fixed in the figure keeps its hex value, as in
 * the row "streak: c1 #fffaf2".
 */
const PARAMETERS: Record<string, string> = { '#010203': 'c1', '#040506': 'c2', '#070809': 'c3' };
const TAGS =
  'svg g defs path circle ellipse rect line polygon text linearGradient radialGradient stop pattern clipPath';

/** The parser that phones use, with only the tags that they draw well. */
function phoneParser(): (xml: string) => { children: ReactNode } {
  // A CommonJS loader, because its module cache can be filled by hand, which give() does below.
  const load = createRequire(import.meta.url);
  const give = (file: string, exports: object) => {
    // The cache is keyed by the resolved file name, so the entry must use exactly the path that
    // the library's own require will come to.
    const path = load.resolve(`react-native-svg/lib/commonjs/${file}`);
    // Being marked as loaded, the entry is handed out as it is and the real file doesn't run.
    load.cache[path] = { id: path, filename: path, loaded: true, exports } as unknown as NodeJS.Module;
  };
  give('utils/fetchData.js', {});
  // Each tag stands for itself, so a known tag comes out of the parser as an element with a string
  // type. That is what drawable() tests for.
  give('xmlTags.js', { tags: Object.fromEntries(TAGS.split(' ').map((tag) => [tag, tag])) });
  // Has to come after both give() calls: loading xml.js pulls in the two modules, and entries put
  // in later would not reach it.
  return (load('react-native-svg/lib/commonjs/xml.js') as { parse: ReturnType<typeof phoneParser> }).parse;
}

const parse = phoneParser();

/** Whether every tag has a name that the parser knows. */
function drawable(node: ReactNode): boolean {
  if (Array.isArray(node)) return node.every(drawable);
  // Text, null and the like have no tag to check, so they pass.
  if (!isValidElement<{ children?: ReactNode }>(node)) return true;
  return typeof node.type === 'string' && drawable(node.props.children);
}

const figures = FIGURES.trim()
  .split('\n')
  .map((row) => {
    // "heart: c1 | -12 -11 12 10" splits into the key, the colours and the four edges. "leaf: c1"
    // has no third part, so its reach stays undefined and its edges are not compared one by one.
    const [key = '', colors = '', reach] = row.split(/: | \| /);
    // Sorted, since the colours found in the markup are sorted before the two lists are compared.
    // The order within a row is therefore free.
    return { key, colors: colors.split(' ').sort(), reach: reach?.split(' ').map(Number) };
  });

// Finds painters that lack a row. A row without a painter fails in the next test instead, where
// calling undefined throws.
test('every figure is known', () => {
  const keys = new Set(figures.map(({ key }) => key));
  expect(Object.keys(NOTE_SPRITES).filter((key) => !keys.has(key))).toEqual([]);
});

test.each(figures)('$key has its colours and its size, and phones can draw it', ({ key, colors, reach }) => {
  const paint = (NOTE_SPRITES as Record<string, SpritePainter>)[key]!;
  const body = paint('#010203', '#040506', '#070809');
  // A second call must give the same markup, which rules out unseeded chance and ids that count up
  // from call to call.
  expect(paint('#010203', '#040506', '#070809')).toBe(body);
  // Counts only lowercase hex values that fill a whole quoted attribute. References such as
  // url(#h) and words such as none are passed over.
  const used = new Set(
    [...body.matchAll(/"(#[0-9a-f]+)"/g)].map(([, color]) => PARAMETERS[color!] ?? color!),
  );
  // An exact match: a colour missing from the row fails just as one that the figure no longer
  // uses.
  expect([...used].sort()).toEqual(colors);
  // Words like NaN or undefined get into the markup when a template string is given a bad number
  // or a missing argument.
  expect(body).not.toMatch(/style=|NaN|undefined|Infinity/);
  const ids = [...body.matchAll(/ id="([^"]+)"/g)].map(([, id]) => id);
  // Each gradient or pattern that is referred to must be defined within the same figure.
  for (const [, id] of body.matchAll(/url\(#([^)]+)\)/g)) expect(ids).toContain(id);
  expect(drawable(parse(spriteDoc(body)).children)).toBe(true);

  // System fonts are left out so that the measured box doesn't depend on the machine. Text then
  // has no shape, and a figure made of text alone has no box: the next line accepts that only if
  // there is a text tag.
  const box = new Resvg(spriteDoc(body), { font: { loadSystemFonts: false } }).getBBox();
  if (!box) return expect(body).toContain('<text');
  const edges = [box.x, box.y, box.x + box.width, box.y + box.height];
  // Measured from the origin, about which the figures are drawn. The ghost has its own limit
  // because its top is at -22.6.
  expect(Math.max(...edges.map(Math.abs))).toBeLessThan(key === 'ghost' ? 23 : 21.2);
  // With this tolerance a left edge listed as -12 may lie from -12.6 to -11.4.
  reach?.forEach((edge, i) =>
    expect(Math.abs(edges[i]! - edge), `edge ${i}: ${edges[i]}`).toBeLessThanOrEqual(0.6),
  );
});
