import { INK } from '../kit';
import { coverDoc } from '../svg';
import { card, full, type SceneArt } from './card';
import { junoScenes } from './juno';
import { pipScenes } from './pip';
import { singlesA } from './singlesA';
import { singlesB } from './singlesB';
import { taviScenes } from './tavi';
import { CH, CW, type NoteScene, type NoteSceneInfo } from './types';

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
  ['pip_wakes', 'Good Morning, Pip', '#ffe8c8', '#2a1420', INK.orange, 3200],
  ['juno_ball', 'Biscuit, Fetch!', '#c8ecff', '#2a1420', INK.green, 3200],
  ['tavi_lanterns', 'Lantern Shop', '#5a3058', '#ffffff', INK.sun, 3200],
  ['pip_garden', "Pip's Garden", '#d8f4ff', '#2a1420', INK.green, 3200],
  ['juno_leaves', 'Leaf Pile', '#ffe4b8', '#2a1420', INK.red, 3200],
  ['tavi_tea', 'Quiet Tea', '#e8f0d0', '#2a1420', INK.green, 3200],
  ['pip_tapes', 'Tape Tower', '#fff4d0', '#2a1420', INK.orange, 3200],
  ['juno_kite', 'Star Kite', '#c0e4ff', '#2a1420', INK.pink, 3200],
  ['tavi_moon', 'Rooftop Moon', '#1c2a68', '#ffffff', '#fff3c8', 3200],
  ['pip_mail', 'Letters from Pip', '#ffe4d4', '#2a1420', INK.blue, 3200],
  ['juno_sled', 'Sled Run', '#dcecff', '#2a1420', INK.blue, 3200],
  ['tavi_sweeps', 'Sweeping Up', '#ffecd4', '#2a1420', INK.orange, 3200],
  ['pip_band', 'Pip on Stage', '#3a1a68', '#ffffff', '#8dffd6', 3200],
  ['juno_popcorn', 'Movie Night', '#3a1a38', '#ffffff', INK.sun, 3200],
  ['tavi_cats', 'Cat Company', '#dcf8e0', '#2a1420', INK.green, 3200],
  ['pip_rain', 'Pip in the Rain', '#cfdbe8', '#2a1420', INK.blue, 3200],
  ['juno_beach', 'Beach Day', '#c8ecf4', '#2a1420', INK.teal, 3200],
  ['tavi_drums', 'Drum Evening', '#ffe0a8', '#2a1420', INK.red, 3200],
  ['pip_stars', 'Hanging Stars', '#1a1a58', '#ffffff', INK.sun, 3200],
  ['juno_paint', 'Wet Paint', '#fff4e0', '#2a1420', INK.blue, 3200],
  ['tavi_pinwheels', 'Pinwheels', '#cff4e8', '#2a1420', INK.teal, 3200],
  ['pip_wash', 'Washing Day', '#d8f8ff', '#2a1420', INK.teal, 3200],
  ['juno_puddles', 'Puddle Season', '#d0dce4', '#2a1420', INK.federal, 3200],
  ['tavi_snow', 'First Snow', '#5a6a9a', '#ffffff', INK.lilac, 3200],
  ['pip_fixes', 'Pip Fixes It', '#d8e8f0', '#2a1420', INK.orange, 3200],
  ['juno_bus', 'The Mint Bus', '#d0f0ec', '#2a1420', INK.teal, 3200],
  ['tavi_books', 'Reading Lamp', '#fff0d8', '#2a1420', INK.red, 3200],
  ['pip_party', "Pip's Party", '#ffd8d8', '#2a1420', INK.pink, 3200],
  ['juno_camp', 'Campfire', '#14284a', '#ffffff', INK.orange, 3200],
  ['tavi_fireworks', 'Sparks Above', '#1c1040', '#ffffff', INK.pink, 3200],
];

const ART = new Map<string, () => SceneArt>(
  Object.entries({ ...singlesA, ...singlesB, ...pipScenes, ...junoScenes, ...taviScenes }),
);

export const NOTE_SCENES: readonly NoteSceneInfo[] = SCENES.map(([id, name, paper, text, accent]) => ({
  id,
  name,
  paper,
  text,
  accent,
}));

export const DEFAULT_NOTE_SCENE = 'pip_wakes';

const rows = new Map(SCENES.map((row) => [row[0], row]));
const built = new Map<string, NoteScene>();

/** Built when first asked for. An id that a later version knows gets the default scene, no id gets none. */
export function noteScene(id: string | null | undefined): NoteScene | null {
  if (!id) return null;
  const row = rows.get(id) ?? rows.get(DEFAULT_NOTE_SCENE)!;
  const known = built.get(row[0]);
  if (known) return known;
  const scene = build(row);
  built.set(scene.id, scene);
  return scene;
}

function build([id, name, paper, text, accent, dur]: (typeof SCENES)[number]): NoteScene {
  const drawn = ART.get(id)?.();
  const bg = drawn ? card(id, paper, drawn) : coverDoc(CW, CH, '', full(paper));
  return { id, name, paper, text, accent, dur, bg, sprites: drawn?.sprites ?? [] };
}
