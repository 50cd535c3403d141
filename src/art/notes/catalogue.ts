/*
 * Keeps the table of note scenes and turns its rows into what callers use. NOTE_SCENES is the
 * light part, copied from the table as the module loads, without running a scene's drawing
 * function. noteScene() gives the full scene: it finds the row, looks in a cache, and on a miss
 * lets build() join the row to its art and draw the background. The table, the art map and
 * WITHOUT_AISLE are tied together by the id alone, so a renamed id has to change in each of them.
 */
import { INK } from '../kit';
import { coverDoc } from '../svg';
import { animals } from './animals';
import { card, full, type SceneArt } from './card';
import { kidsAtPlay } from './kidsAtPlay';
import { kidsOut } from './kidsOut';
import { ninjas } from './ninjas';
import { robotCat } from './robotCat';
import { things } from './things';
import { CH, CW, type NoteScene, type NoteSceneInfo } from './types';

/**
 * Ids must be unique and at least two characters long, as card() seeds its blots from the length
 * and the second character: 'pocket_magic' gives 12 * 131 + 111 = 1683. The columns are told apart
 * by position, and the three colours are plain strings, so the type check won't notice paper and
 * text swapped.
 */
const SCENES: readonly (readonly [
  id: string,
  name: string,
  paper: string,
  text: string,
  accent: string,
  dur: number,
])[] = [
  ['plain_grey', 'Plain Grey', '#3a3a3c', '#ffffff', '#c7c7cc', 1000],
  ['penguin_slide', 'Penguin Slide', '#d6f0ff', '#0e2a44', INK.aqua, 3000],
  ['whale_song', 'Whale Song', '#0a4a8a', '#ffffff', '#9fd8ff', 3200],
  ['octo_juggle', 'Octo Juggle', '#3a1a5a', '#ffffff', INK.pink, 3000],
  ['bunny_hop', 'Bunny Hop', '#c8efff', '#2a1420', INK.pink, 3000],
  ['panda_munch', 'Panda Munch', '#c8eec0', '#2a1420', INK.green, 3200],
  ['astro_float', 'Space Float', '#0c1034', '#ffffff', INK.aqua, 3400],
  ['robo_dance', 'Robo Dance', '#16204a', '#ffffff', INK.pink, 3200],
  ['balloon_ride', 'Balloon Ride', '#ffd0c0', '#2a1420', INK.orange, 3200],
  ['snow_buddy', 'Snow Buddy', '#2a4a8a', '#ffffff', INK.aqua, 3200],
  ['pumpkin_party', 'Pumpkin Party', '#2a1450', '#ffffff', INK.orange, 3200],
  ['boba_bliss', 'Boba Bliss', '#ffe0ee', '#2a1420', INK.pink, 3000],
  ['cupcake_pop', 'Cupcake Pop', '#fff0d8', '#2a1420', INK.pink, 3200],
  ['vinyl_vibes', 'Vinyl Vibes', '#1a1040', '#ffffff', INK.pink, 3200],
  ['sail_away', 'Sail Away', '#ffc8a0', '#2a1420', INK.blue, 3200],
  ['jelly_glow', 'Jelly Glow', '#06103a', '#ffffff', INK.aqua, 3400],
  ['firefly_night', 'Firefly Night', '#0a2a1a', '#ffffff', '#c5ffa8', 3200],
  ['sakura_breeze', 'Sakura Breeze', '#ffe0ec', '#2a1420', INK.pink, 3200],
  ['egg_hatch', 'Egg Hatch', '#d8f4d0', '#2a1420', INK.green, 3200],
  ['magic_hat', 'Magic Hat', '#2a1458', '#ffffff', INK.sun, 3200],
  ['rainy_window', 'Cozy Rain', '#3a2a30', '#fff4e6', '#ffb347', 3400],
  ['pocket_magic', 'Pocket Magic', '#cfeaff', '#2a1420', INK.blue, 3000],
  ['wiggle_dance', 'Wiggle Dance', '#ffe08a', '#2a1420', INK.red, 3000],
  ['shadow_clones', 'Clone Squad', '#ffb26a', '#2a1420', INK.orange, 3200],
  ['prop_copter', 'Sky Hop', '#a8dcff', '#2a1420', INK.sun, 3000],
  ['snack_attack', 'Snack Attack', '#bfe8ff', '#2a1420', INK.red, 2800],
  ['spiral_orb', 'Spiral Orb', '#0e1a3a', '#ffffff', '#47b8ff', 3200],
  ['magic_door', 'Magic Door', '#e8d4ff', '#2a1420', INK.pink, 3200],
  ['fetch_buddy', 'Fetch Buddy', '#c8f0ff', '#2a1420', INK.green, 3000],
  ['ramen_slurp', 'Ramen Slurp', '#ffe4c4', '#2a1420', INK.red, 3200],
  ['mouse_panic', 'Mouse Panic', '#ffd9a8', '#2a1420', INK.orange, 3000],
  ['super_kid', 'Super Kid', '#2c2a7a', '#ffffff', '#ffd23d', 2800],
  ['star_storm', 'Star Storm', '#f1ead8', '#2a1420', INK.federal, 3000],
  ['sweet_bean_feast', 'Sweet Bean Feast', '#fff0b8', '#2a1420', INK.orange, 3200],
  ['sofa_peekaboo', 'Peekaboo!', '#ffd9c2', '#2a1420', INK.pink, 3000],
  ['leaf_dash', 'Leaf Dash', '#d6f0c4', '#2a1420', INK.green, 3000],
  ['time_warp', 'Time Warp', '#2a1458', '#ffffff', INK.pink, 3200],
  ['crayon_time', 'Crayon Time', '#fffaf0', '#2a1420', INK.orange, 3000],
  ['red_eye', 'Red Eye', '#0d0507', '#ffffff', '#ff3344', 3200],
  ['moon_flight', 'Moon Flight', '#101640', '#ffffff', INK.sun, 3200],
  ['puddle_jump', 'Puddle Jump', '#cfdbe8', '#2a1420', INK.blue, 3000],
  ['fox_fury', 'Fox Fury', '#7a1010', '#ffffff', INK.orange, 3200],
  ['bell_chime', 'Bell Chime', '#fff0b0', '#2a1420', INK.sun, 3000],
  ['bus_ride', 'Bus Ride', '#bfe8ff', '#2a1420', INK.sun, 2800],
  ['toad_summon', 'Toad Summon', '#4a2a7a', '#ffffff', '#6dbf4b', 3400],
  ['rainy_rainbow', 'Rainy Rainbow', '#c4d2e2', '#2a1420', INK.blue, 3200],
  ['ice_cream_oops', 'Ice Cream Oops', '#ffe8f0', '#2a1420', INK.pink, 3200],
  ['log_swap', 'Log Swap', '#e8c89a', '#2a1420', INK.orange, 3200],
  ['big_laugh', 'Big Laugh', '#ffe4ec', '#2a1420', INK.pink, 3000],
  ['camp_out', 'Camp Out', '#14184a', '#ffffff', INK.sun, 3000],
  ['fire_breath', 'Fire Breath', '#ff9a6a', '#2a1420', INK.red, 3200],
];

/**
 * Scenes with a figure in the middle, or with none that words could cover. Their notes are written over the whole width:
 * that takes the fewest lines, and so covers the least of the picture.
 */
const WITHOUT_AISLE = new Set(
  (
    'plain_grey whale_song robo_dance balloon_ride snow_buddy pumpkin_party cupcake_pop vinyl_vibes sail_away ' +
    'magic_hat rainy_window spiral_orb magic_door red_eye bus_ride'
  ).split(' '),
);

/**
 * The values are functions, so nothing is drawn here. Where two modules use the same id, the one
 * spread later wins, without an error.
 */
const ART = new Map<string, () => SceneArt>(
  Object.entries({ ...animals, ...things, ...robotCat, ...kidsAtPlay, ...kidsOut, ...ninjas }),
);

export const NOTE_SCENES: readonly NoteSceneInfo[] = SCENES.map(([id, name, paper, text, accent]) => ({
  id,
  name,
  paper,
  text,
  accent,
}));

/**
 * Must be the id of a row in SCENES: noteScene() relies on finding it.
 */
export const DEFAULT_NOTE_SCENE = 'pocket_magic';

/**
 * Of two rows with the same id, the later one would be kept here, while NOTE_SCENES would list
 * both.
 */
const rows = new Map(SCENES.map((row) => [row[0], row]));
const built = new Map<string, NoteScene>();

/** Built when first asked for. An unknown id, as of a later version, gets the default scene; no id gets none. */
export function noteScene(id: string | null | undefined): NoteScene | null {
  // An empty string counts as no id as well.
  if (!id) return null;
  const row = rows.get(id) ?? rows.get(DEFAULT_NOTE_SCENE)!;
  // Looked up by the id of the row, not by the one asked for. Unknown ids thus share the default
  // scene's entry, and the cache can't outgrow the table.
  const known = built.get(row[0]);
  if (known) return known;
  const scene = build(row);
  built.set(scene.id, scene);
  // Later calls return this same object, so a caller that changed it would change it for the
  // others.
  return scene;
}

function build([id, name, paper, text, accent, dur]: (typeof SCENES)[number]): NoteScene {
  // Undefined for a row without art: its scene is then bare paper with no sprites, and has no
  // grain either.
  const drawn = ART.get(id)?.();
  const bg = drawn ? card(id, paper, drawn) : coverDoc(CW, CH, '', full(paper));
  // A new scene gets the aisle unless its id is added to the set.
  const aisle = !WITHOUT_AISLE.has(id);
  return { id, name, paper, text, accent, aisle, dur, bg, sprites: drawn?.sprites ?? [] };
}
