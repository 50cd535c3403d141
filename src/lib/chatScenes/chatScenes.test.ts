/*
 * Pins down what must not change in scenes that chats already use, and checks that each picture
 * can be drawn. Scenes are built from their ids, and their places, counts and markup are compared
 * with fixed values. Other tests follow a single piece through its keyframes on a stage of 390 by
 * 844, or look at a whole scene flattened into one still picture.
 */
import { Resvg } from '@resvg/resvg-js';
import { expect, test } from 'vitest';
import { chatScene } from './build';
import { SCENES, sceneSeed } from './catalogue';
import { sceneGround } from './grounds';
import { pieceKeyframes, pieceSide } from './keyframes';
import { spriteXml } from './spriteCache';
import { sceneStillXml } from './still';
import { SCENE_THUMBS } from './thumbs';

const STAGE = { w: 390, h: 844 };

// The numbers depend on the generator, the scene's seed and the order of the draws, so a change to
// any of these shows up here. The last line wants the very same object back, which proves that a
// scene is built once.
test('a scene is the same on every phone', () => {
  const bloom = chatScene('love_bloom')!;
  expect(bloom.pieces).toHaveLength(21);
  expect(bloom.pieces[0]).toMatchObject({ key: '0_0', x: 0.5, y: 0.3, size: 230, dir: -1 });
  expect(bloom.pieces[0]!.ph).toBeCloseTo(0.279444, 6);
  expect(bloom.pieces[0]!.ph2).toBeCloseTo(0.47115, 6);
  const heart = bloom.pieces[1]!;
  expect(heart).toMatchObject({ key: '1_0', dir: 1, k: 1 / 12, xml: spriteXml('heart', '#ff3d7f') });
  expect(heart.x).toBeCloseTo(0.439892, 6);
  expect(heart.y).toBeCloseTo(0.0454339, 7);
  expect(heart.size).toBeCloseTo(32.9383, 4);
  expect(heart.ph).toBeCloseTo(0.0242598, 7);
  expect(heart.ph2).toBeCloseTo(0.487135, 6);
  expect(chatScene('love_bloom')).toBe(bloom);
});

// 'constructor' would find something inherited if the records were looked up in a plain object.
test('ids that other people made up name no scene', () => {
  expect(['default', 'constructor', '__photo', '', null].map(chatScene)).toEqual(Array(5).fill(null));
});

// The oldest scenes stand at the end of the list, hence the slice from the back.
test('the oldest scenes have the pieces they always had', () => {
  const counts = [21, 10, 15, 17, 11, 17, 16, 11, 17, 22, 22, 15, 15, 13, 10, 13, 7, 7, 18, 14, 13, 15, 7, 18, 22, 12, 9, 14, 4, 10, 7]; // prettier-ignore
  expect(SCENES.slice(-31).map(({ id }) => chatScene(id)!.pieces.length)).toEqual(counts);
});

test('pickers offer the newest scenes first, and all but three of the oldest no more', () => {
  expect(SCENES).toHaveLength(74);
  const offered = SCENES.filter(({ legacy }) => !legacy).map(({ id }) => id);
  expect(offered).toHaveLength(46);
  expect([...SCENE_THUMBS.keys()].sort()).toEqual([...offered].sort());
  expect(SCENES.filter(({ id }) => !sceneGround(id))).toEqual([]);
  expect([offered[0], offered[13]]).toEqual(['toon_sky_hop', 'orvane_sky']);
  expect(offered.slice(-3)).toEqual(['paper_planes', 'sleepy_kitty', 'spooky']);
  // An id missing from the scene order would get the seed 2, and one listed twice would leave a
  // gap; either breaks the run from 3 to 76.
  expect(SCENES.map(({ id }) => sceneSeed(id)).sort((a, b) => a - b)).toEqual(SCENES.map((_, i) => i + 3));
});

test.each([
  ['rainy_city', '<circle cx="386.1" cy="685.3" r="17.2" fill="#ff6b9a" opacity="0.3"/>'],
  ['starry_night', '<ellipse cx="265.9" cy="80" rx="99.6" ry="58.1"'],
  ['hanabi_night', 'cy="651.7" r="6"'],
  ['love_bloom', '<line x1="67.8" y1="795.3" x2="67.8" y2="781.3"'],
])('what is scattered over %s always lies in the same places', (id, part) => {
  expect(chatScene(id)!.bg).toContain(part);
});

test('every picture can be drawn by phones, too', () => {
  for (const { id } of SCENES) {
    const { bg, pieces } = chatScene(id)!;
    expect(bg, id).toMatch(/^<svg [^>]*viewBox="0 0 390 844"[^>]*xMidYMid slice[^>]*>.*<\/svg>$/);
    // Sprites have this id when a scene is flattened.
    expect(bg, id).not.toMatch(/id="g\d*"/);
    // Many pieces share a sprite, so the set has each picture parsed only once per scene.
    for (const xml of new Set([bg, ...pieces.map((piece) => piece.xml)])) {
      expect(xml, id).not.toMatch(/NaN|undefined|<(style|filter|mask|use|symbol|image)|style=/);
      new Resvg(xml, { font: { loadSystemFonts: false } });
    }
  }
});

test('a piece jumps where its loop begins again, and nowhere sweeps back', () => {
  const scene = chatScene('rose_petals')!;
  const petal = scene.pieces[0]!;
  const table = (ph: number, fine = false) =>
    pieceKeyframes({ ...scene.layers[0]!, fine }, { ...petal, ph }, STAGE);

  // A loop that starts at 0.5 begins again halfway through. Two offsets 0.0001 apart hold the
  // bottom and the top of the fall, so the jump takes next to no time.
  const { offsets, y } = table(0.5);
  const cut = offsets.indexOf(0.4999);
  expect(offsets.slice(cut - 1, cut + 3)).toEqual([0.475, 0.4999, 0.5, 0.525]);
  const heights = y as number[];
  expect(heights[cut]! - heights[cut + 1]!).toBeGreaterThan(STAGE.h);

  expect(table(0.013, true).offsets).toHaveLength(243);
  // With a start this close to either end no extra pair is put in: the 41 steps of 0.025 remain,
  // and y never decreases.
  for (const ph of [0, 0.0001, 0.9999]) {
    const { offsets: steps, y: falls } = table(ph);
    expect(steps).toHaveLength(41);
    // Falling all the way, save for the jump from one loop to the next.
    const rises = (falls as number[]).filter((value, i, all) => i > 0 && value < all[i - 1]!);
    expect(rises).toEqual([]);
  }
});

test('what is larger than the screen is drawn smaller, then grows to its size', () => {
  const storm = chatScene('thunderstorm')!;
  const flash = storm.pieces.find(({ size }) => size === 1100)!;
  // The drawn side times the scale has to give back 1100. x is the left edge of the small box, so
  // adding half its side must give 195, the middle of the stage.
  const { x, scale } = pieceKeyframes(storm.layers[flash.layer]!, flash, STAGE);
  const side = pieceSide(flash, STAGE);
  expect(side).toBeLessThan(500);
  expect(side * (scale as number)).toBeCloseTo(1100);
  expect((x as number) + side / 2).toBeCloseTo(195);
});

test('a still picture gives every piece its own gradient and leaves out what is hidden', () => {
  const still = sceneStillXml('heartbeat', 0)!;
  // All the sprites end up in one document here, where two gradients with the same id would clash.
  const ids = [...still.matchAll(/id="(g\d+)"/g)].map(([, id]) => id);
  expect(new Set(ids).size).toBe(ids.length);
  for (const id of ids) expect(still).toContain(`url(#${id})`);
  // Splitting gives one more than the number of groups, which doesn't matter when two counts are
  // compared.
  const shown = (t: number) => sceneStillXml('starry_night', t)!.split('<g opacity').length;
  expect(shown(0.02)).not.toBe(shown(0.5));
});
