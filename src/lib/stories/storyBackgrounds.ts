type Stops = readonly [string, string];

const SUNSET: Stops = ['#ffb13d', '#ff5c7a'];

/** What lies behind a voice story, by the key that stories keep: from the top left corner to the bottom right one. */
export const STORY_BGS: ReadonlyMap<string, Stops> = new Map<string, Stops>([
  ['sunset', SUNSET],
  ['dusk', ['#7b5cff', '#ff5c9d']],
  ['night', ['#0f2027', '#2c5364']],
  ['mint', ['#00c2b8', '#37d67a']],
  ['ember', ['#ff2d4b', '#ff7a4d']],
  ['mono', ['#2b2b2b', '#000000']],
]);

export const STORY_BG_KEYS: readonly string[] = [...STORY_BGS.keys()];

export function bgStops(key: string | null | undefined): Stops {
  return STORY_BGS.get(key ?? '') ?? SUNSET;
}
