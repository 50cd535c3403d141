/*
 * Pins down what the note scenes contain and how they move. Scenes are fetched by id through
 * noteScene; their sprites are recognised by the shape of their drawing and compared with a fixed
 * list, and each background is parsed and searched for constructs that mustn't occur. Movement is
 * checked on rows that have passed through normKf or playedKf, first by general rules for all
 * scenes and then by exact numbers for a few. A change to a shared helper can therefore fail here
 * even if no scene was edited.
 */
import { Resvg } from '@resvg/resvg-js';
import { expect, test } from 'vitest';
import { type SpritePainter, spriteDoc } from '../svg';
import { card } from './card';
import { DEFAULT_NOTE_SCENE, NOTE_SCENES, noteScene } from './catalogue';
import { art, NOTE_SPRITES } from './kit';
import { burst, normKf, playedKf } from './motion';

/**
 * The first part finds tags and attributes that may not appear. The last three words catch a
 * failed sum or a forgotten argument that was written into the text as if it were a number or
 * colour.
 */
const UNKNOWN_TO_ANDROID = /<(style|filter|mask|use|image)|style=|NaN|undefined|Infinity/;

/**
 * Returns the ids that url(#...) refers to but no element carries: a fill of url(#sky) without an
 * id="sky" gives ['sky']. The space before id in the pattern keeps attributes such as data-id from
 * counting.
 */
function danglingIds(svg: string): string[] {
  const ids = new Set([...svg.matchAll(/ id="([^"]+)"/g)].map(([, id]) => id));
  return [...svg.matchAll(/url\(#([^)]+)\)/g)].map(([, id]) => id!).filter((id) => !ids.has(id));
}

// Other versions of the app and the server know scenes by these ids, in this order.
const CAST = `
penguin_slide: 5 flake, 4 puff, penguin, bang, 4 sparkle, penguin, heart
whale_song: 5 bubble, 4 fish, whale, 4 note, jelly, 2 sparkle
octo_juggle: 2 beam, 2 octopus, 3 ball, 3 star, 3 sparkle
bunny_hop: cloud, 3 daisy, carrot, bunny, 2 butterfly, heart, sparkle
panda_munch: panda, 2 bamboo, 4 puff, panda, 4 leafy, 2 heart, sparkle
astro_float: planet, ufo, astro, sparkle, star, sparkle, star, sparkle, streak, heart
robo_dance: 3 gear, robot, 2 eqBars, 3 note, 3 puff
balloon_ride: 2 cloud, 2 hotAir, 3 gull, 3 sparkle, heart
snow_buddy: 6 flake, 3 puff, snowman, 5 sparkle, 2 pine, heart
pumpkin_party: puff, pumpkin, puff, pumpkin, puff, pumpkin, ghost, 3 bat, 3 star, bang
boba_bliss: 2 boba, 4 puff, 4 sparkle, 4 heart, star, heart, 2 sparkle
cupcake_pop: cupcake, 3 sprinkle, cupcake, 3 sprinkle, cupcake, 3 sprinkle, cupcake, 3 sprinkle, 3 sparkle, heart
vinyl_vibes: puff, vinyl, headphones, 2 eqBars, 4 note, 2 sparkle
sail_away: 4 waveL, sailboat, 3 gull, fish, 6 drop, sparkle, heart
jelly_glow: glow, jelly, glow, jelly, glow, jelly, glow, jelly, 5 bubble, 5 sparkle
firefly_night: 9 glow, 3 mushroom, bunny, zz, sparkle
sakura_breeze: 10 petal, catSit, butterfly, 5 petal, heart, 2 sparkle
egg_hatch: dino, eggBot, eggTop, 2 egg, 6 confetti, heart, 2 sparkle
magic_hat: bunny, topHat, wand, 4 sparkle, 9 star, heart
rainy_window: puff, 6 drop, catSit, zz, coffee, 3 puff, bolt, heart, sparkle
pocket_magic: pip, pipO, puff, waffle, clock, copter, blade, door, 12 sparkle
wiggle_dance: 2 beam, kidBack, kid, 4 note, 3 sparkle
shadow_clones: ninja, 3 smoke, 3 ninja, 8 sparkle, bang
prop_copter: 3 cloud, 4 streak, copter, blade, pipO, 7 sparkle, heart
snack_attack: kid, 3 snackBox, 9 sprinkle, heart, star, bang
spiral_orb: focus, ninja, 2 windOrb, 4 sparkle, 2 ring, 10 sparkle
magic_door: focus, door, doorOpen, pipO, 8 sparkle, 3 heart, sparkle
fetch_buddy: cloud, kid, ball, pup, heart, sparkle
ramen_slurp: ninja, ramen, 6 squiggle, 3 heart, 2 fishcake, star
mouse_panic: pip, pipO, mouse, 3 drop, bang, puff
super_kid: focus, 4 streak, cape, kid, 8 sparkle, bang, 2 cloud
star_storm: ninja, target, streak, shuriken, streak, shuriken, streak, shuriken, kunai, 8 sparkle, bang
sweet_bean_feast: pipO, 3 waffle, 9 sparkle, 3 heart, star
sofa_peekaboo: pup, kid, 2 sofa, bang, 3 heart, 2 sparkle
leaf_dash: leaf, 5 puff, 4 streak, ninja, 5 puff, 4 leafy, bang, sparkle
time_warp: 2 warp, pip, pipO, 4 clock, 9 sparkle
crayon_time: 16 dot, crayon, sun, kid, heart, sparkle
red_eye: puff, eyeShell, iris, eyeShell, iris, 4 bolt, 5 dot, 2 ring, 5 sparkle
moon_flight: moon, sparkle, star, sparkle, star, sparkle, star, sparkle, star, 2 streak, cloud, copter, blade, pipO
puddle_jump: 8 drop, puddle, umbrella, kid, 7 drop, 2 ring, sparkle
fox_fury: focus, 7 tail, foxFace, ninja, 5 ember, 2 ring, 5 sparkle
bell_chime: focus, bellBig, 3 ring, pipO, 4 note, 5 sparkle
bus_ride: 2 cloud, 5 dash, bus, 2 wheel, kidHead, 2 note, heart
toad_summon: seal, ninja, 3 smoke, toad, 3 note, 6 sparkle, ring
rainy_rainbow: 3 cloud, 9 drop, umbrella, pip, pipO, rainbow, sun, 5 sparkle, 2 ring
ice_cream_oops: sun, kid, cone, scoops, 2 drop, bang, iceCream, 8 sparkle, heart
log_swap: ninja, log, kunai, 2 smoke, ninja, 8 sparkle, bang, heart
big_laugh: pipO, 8 drop, 4 laugh, 3 star, 3 heart
camp_out: puff, 2 log, 3 flame, 4 dot, kid, pup, 2 zz, streak, 2 star
fire_breath: puff, ninja, 3 ember, fireball, 2 ring, 6 ember, 2 smoke, 4 ember
`;

/** Which figure a picture shows, whatever its colours. */
const shape = (svg: string) => svg.replace(/"(#[0-9a-f]+|none)"/g, '""');
const figureOf = new Map(
  Object.entries<SpritePainter>(NOTE_SPRITES).map(([key, paint]) => [
    shape(spriteDoc(paint('#1', '#2', '#3'))),
    key,
  ]),
);

test('every scene has its figures, back to front', () => {
  // The first scene, plain_grey, has no sprites and no line in the list, so it is left out here
  // and checked by itself below.
  const scenes = NOTE_SCENES.slice(1).map(({ id }) => {
    const counted: [key: string, count: number][] = [];
    for (const { xml } of noteScene(id)!.sprites) {
      // A drawing that matches no figure becomes a question mark, which makes the comparison fail
      // but still shows its place in the scene.
      const key = figureOf.get(shape(xml)) ?? '?';
      const last = counted.at(-1);
      // Only neighbours are counted together, so the order of painting stays visible: log_swap
      // lists its ninja twice because other sprites lie between.
      if (last?.[0] === key) last[1]++;
      else counted.push([key, 1]);
    }
    return `${id}: ${counted.map(([key, count]) => (count > 1 ? `${count} ${key}` : key)).join(', ')}`;
  });
  expect(scenes).toEqual(CAST.trim().split('\n'));
  expect(NOTE_SCENES[0]!.id).toBe('plain_grey');
  expect(DEFAULT_NOTE_SCENE).toBe('pocket_magic');
});

test('every scene is drawn whole and moves by rows that an animation takes', () => {
  for (const { id } of NOTE_SCENES) {
    const scene = noteScene(id)!;
    expect(scene.sprites.length > 0, id).toBe(id !== 'plain_grey');
    // Building the renderer parses the SVG and throws if it is malformed. System fonts are off, so
    // the result doesn't depend on the machine.
    expect(() => new Resvg(scene.bg, { font: { loadSystemFonts: false } }), id).not.toThrow();
    expect(scene.bg, id).not.toMatch(UNKNOWN_TO_ANDROID);
    expect(danglingIds(scene.bg), id).toEqual([]);
    for (const { kf } of scene.sprites) {
      // Scenes may write equal times or run past 1, so the rules are checked on the played rows:
      // they start at exactly 0, end at exactly 1, hold only finite numbers, and each time is
      // later than the one before.
      const rows = playedKf(kf);
      expect([rows[0]![0], rows.at(-1)![0]], id).toEqual([0, 1]);
      expect(
        rows.every((row, i) => row.every(Number.isFinite) && (!i || row[0] > rows[i - 1]![0])),
        id,
      ).toBe(true);
    }
  }
});

test('an unknown scene is the default one, no id is no scene', () => {
  expect(noteScene('from_a_later_version')!.id).toBe(DEFAULT_NOTE_SCENE);
  // Every plain object inherits a property of this name, so a bare lookup would find something
  // that isn't a scene.
  expect(noteScene('constructor')!.id).toBe(DEFAULT_NOTE_SCENE);
  expect(noteScene('')).toBeNull();
  expect(art('heart', '#ff0000')).toBe(art('heart', '#ff0000', '#ff0000', '#ff0000'));
});

test('rows are put in order, filled and cut where the play ends', () => {
  expect(normKf([[0.5, 10, 20]])).toEqual([0, 0.5, 1].map((t) => [t, 10, 20, 1, 0, 1, 1]));
  // Equal times are pushed apart by 0.0005 each, so a jump becomes a very short move and times
  // keep rising. Below, a move from 0 to 10 that ends at time 2 is cut at 1, halfway, where x is
  // 5.
  const together = normKf([[0.3, 1, 0], [0.3, 2, 0], [0.3, 3, 0]]); // prettier-ignore
  expect(together.map(([t, x]) => [Number(t.toFixed(4)), x])).toEqual([[0, 1], [0.3, 1], [0.3005, 2], [0.301, 3], [1, 3]]); // prettier-ignore
  expect(playedKf([[0, 0, 0], [2, 10, 0]]).at(-1)).toEqual([1, 5, 0, 1, 0, 1, 1]); // prettier-ignore
});

test('a seed fixes where the inks lie and where pieces fly', () => {
  const svg = card('bus_ride', '#bfe8ff', { inks: ['#5ec8e5', '#ffe800'] });
  expect(svg).toContain('cx="18.8" cy="36.4" rx="105.6" ry="69.8"');
  expect(svg).toContain('cx="208.7" cy="168.9" rx="95.7" ry="68.3"');
  const [first] = burst({
    at: [240, 150],
    t: 0.64,
    count: 7,
    key: 'drop',
    colors: ['#fff'],
    radius: 40,
    size: 14,
    seed: 81,
  });
  const [, x, y, , turn] = first!.kf[3]!;
  expect(Math.hypot(x - 240, y - 150)).toBeCloseTo(33.6286, 3);
  expect(turn).toBeCloseTo(-15.39, 2);
});

/** Where a sprite's play has it, as told in rows. */
function rowsOf(id: string, index: number): number[][] {
  // Rounding to five places hides floating-point noise, which toEqual would otherwise report as a
  // difference.
  return normKf(noteScene(id)!.sprites[index]!.kf).map((row) => row.map((value) => Number(value.toFixed(5))));
}

test('the sprites of some scenes play by exactly these rows', () => {
  expect(rowsOf('pocket_magic', 3).slice(1, 5)).toEqual([
    [0.3, 62, 148, 0.2, 0, 0, 1],
    [0.3005, 62, 148, 1, 0, 1, 1],
    [0.32, 84.5, 109.75, 1, 45, 1, 1],
    [0.34, 107, 79, 1, 90, 1, 1],
  ]);
  expect(rowsOf('pocket_magic', 6).slice(0, 4)).toEqual([
    [0, 62, 148, 0, 90, 0, 1],
    [0.54, 62, 148, 0.2, 90, 0, 1],
    [0.5405, 62, 127, 1, 90, 1, 1],
    [0.56, 86.5, 111.875, 1, 90, 1, 1],
  ]);
  expect(rowsOf('penguin_slide', 5)[2]).toEqual([0.22, 13.63636, 148, 0.8, 0, 0.9, 1]);
  expect(rowsOf('penguin_slide', 9)[7]).toEqual([0.6, 203, 75, 1, 223, 1, 1]);
  // Index 4 is the first copy, after the ninja and three puffs of smoke. It starts at 0.44 and
  // takes 0.14, so 0.517 is 55 percent of the way, where it overshoots to 1.28 times its size.
  expect(rowsOf('shadow_clones', 4)[2]).toEqual([0.517, 250, 124, 1.28, 0, 1, 1]);
  expect(rowsOf('bus_ride', 7)[2]).toEqual([0.36, 78, 124, 1, -2, 1, 0.97]);
  expect(rowsOf('egg_hatch', 2).slice(-10, -8)).toEqual([
    [0.47, 70, 132, 1, 0, 1, 1],
    [0.49875, 81.25, 101.75, 1, 67.5, 1, 1],
  ]);
  expect(noteScene('shadow_clones')!.bg).toContain('cx="72.7" cy="16.8" rx="75.7" ry="45.1"');
});
