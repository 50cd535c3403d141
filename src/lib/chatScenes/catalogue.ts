import { classic } from './records/classic';
import { second } from './records/second';
import { third } from './records/third';
import type { ChatSceneRecord } from './types';

/** A scene's place in this list decides where its pieces lie and how they are coloured: ids are only ever added. */
const SCENE_ORDER = [
  'love_bloom heartbeat rose_petals cupid_clouds candy_hearts lantern_night starry_night northern_lights under_sea',
  'snow_day rainy_city firefly_woods sakura autumn_walk cloud_nine golden_hour koi_pond meadow jelly_drift',
  'retro_drive orbit disco_night lava_lamp bubblegum party_time hacker eight_bit lofi_beats paper_planes',
  'sleepy_kitty spooky',
  'orvane_sky comet_night torii_moon neon_rain matsuri toon_hills pirate_seas toon_space candy_land ocean_sunset',
  'milky_way misty_forest thunderstorm campfire snow_cabin love_notes love_moon love_birds ninja_village',
  'spirit_forest magic_girl sunset_crossing hanabi_night crayon_doodle gadget_sky dino_island rainbow_sunny',
  'monster_party golden_savanna ember_mountain',
  'toon_sky_hop dorayaki_rain time_tunnel door_field kinder_day snack_sky crayon_world sunset_stroll chakra_storm',
  'ramen_night scarlet_moon toad_pond nine_flames',
].flatMap((line) => line.split(' '));

/** Of the oldest scenes only these are still offered; the others go on showing where a chat has them. */
const STILL_OFFERED = new Set(['paper_planes', 'sleepy_kitty', 'spooky']);

const records = new Map([...classic, ...second, ...third].map((record) => [record.id, record]));

/** Other people set these ids. */
export function sceneRecord(id: string | null | undefined): ChatSceneRecord | undefined {
  return records.get(id ?? '');
}

export function sceneSeed(id: string): number {
  return SCENE_ORDER.indexOf(id) + 3;
}

export interface SceneEntry {
  id: string;
  name: string;
  dark: boolean;
  paper: string;
  /** Shown where a chat has it, and offered no more. */
  legacy: boolean;
}

/** All scenes, the newest first. */
export const SCENES: readonly SceneEntry[] = [...third, ...second, ...classic].map(
  ({ id, name, dark, paper }) => ({
    id,
    name,
    dark,
    paper,
    legacy: sceneSeed(id) - 3 < classic.length && !STILL_OFFERED.has(id),
  }),
);
