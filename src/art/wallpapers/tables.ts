/*
 * Holds the wallpapers as plain data: the papers, the rows that choose paper, spots, grain and
 * layers, and the settings of the layers by seed. A number in a row's layers leads into SCATTERS
 * or CONFETTI and also starts the random generator, so renumbering an entry changes its print. The
 * two tables must share no number, since print looks in CONFETTI first and takes everything else
 * for a scatter. Inks are written by name and become colours at printing; the type-only imports
 * check the names without loading kit or motifs.
 */
import type { S } from '../motifs';
import type { INK } from '../kit';

/** The colour of the wallpaper's paper counts as an ink, too. */
export type Ink = keyof typeof INK | 'paper';
/**
 * A key of S, so a misspelt motif in the tables fails to compile, and so does an entry that still
 * uses a motif removed from S.
 */
type Motif = keyof typeof S;

/**
 * A paper colour turns up in several places: as the sheet under the picture, as the second colour
 * of scattered items that name none, and wherever an ink is given as 'paper'. Changing one here
 * recolours those details of the motifs, too. The keys are separate from the ink names: the paper
 * called ink is the sheet #141218, while the ink called paper means whichever of these the row has
 * chosen.
 */
export const PAPER = {
  cream: '#f5eddc',
  peach: '#ffe2cc',
  cobalt: '#12236b',
  blush: '#ffe0ea',
  navy: '#16163a',
  tomato: '#e8442e',
  butter: '#fff1bf',
  ink: '#141218',
  grape: '#3b1d6e',
  mintp: '#d8f1e6',
  plum: '#2a0f2e',
  pinkp: '#ff9ccc',
  sky: '#dce9ff',
  forest: '#0e2a22',
  teal: '#0c3a3c',
  lilacp: '#efe2ff',
  wine: '#3a0b1c',
  choco: '#2b1a14',
} as const;

/**
 * One wallpaper. print asks PICTURES for the id first and reads layers only if there is no
 * picture, so layers on a row that has one would not be drawn. cat_nap has no picture, so its
 * layers [11, 12] print scatter 11 and then scatter 12 on top.
 */
export interface WallpaperRow {
  /**
   * More than a key: page builds the ids inside the SVG from it, and the soft spots take their
   * seed from its length and first letter. 'cat_nap' gives 7 * 97 + 99 = 778, so renaming a
   * wallpaper can move its spots. 'cherry_kiss' and 'coffee_talk' both give 11 * 97 + 99 = 1166
   * and share their outlines in different inks. Keep it unique, because a later duplicate would
   * replace the earlier row in the lookup map.
   */
  id: string;
  /**
   * Goes into WALLPAPERS but not into the printed picture, so it can change without altering a
   * print.
   */
  name: string;
  /**
   * A key of PAPER, not a colour; WALLPAPERS and print each look the colour up.
   */
  paper: keyof typeof PAPER;
  /**
   * Counts as false in WALLPAPERS when left out. Printing does not read it, so setting it brings
   * no lighter grain; the row has to name that itself.
   */
  dark?: boolean;
  /** Of the soft spots behind the picture; without inks there are none. */
  spots?: readonly [Ink, Ink];
  /**
   * A colour with its opacity, laid over the finished picture as the topmost sheet. Without it
   * page uses rgba(40,20,20,0.16), a dark grain; the rows marked dark all give their own.
   */
  grain?: string;
  /** Seeds of its layers of motifs, from back to front; a picture of its own has none here. */
  layers?: readonly number[];
}

/**
 * White grain for dark papers, where page's dark default would hardly show.
 */
const FAINT = 'rgba(255,255,255,0.08)';
/**
 * A little stronger than FAINT; the rows that use it have no soft spots.
 */
const PALE = 'rgba(255,255,255,0.1)';

// prettier-ignore
export const ROWS: readonly WallpaperRow[] = [
  { id: 'cat_nap', name: 'Cat Nap Club', paper: 'cream', spots: ['aqua', 'pink'], layers: [11, 12] },
  { id: 'meowtropolis', name: 'Meowtropolis', paper: 'navy', dark: true, grain: PALE },
  { id: 'purr_pile', name: 'Purr Pile', paper: 'mintp', spots: ['orange', 'teal'], layers: [31, 32] },
  { id: 'yarn_riot', name: 'Yarn Riot', paper: 'peach', spots: ['sun', 'coral'] },
  { id: 'cat_moon', name: 'Moon Kitty', paper: 'grape', dark: true, grain: PALE },
  { id: 'loaf_mode', name: 'Loaf Mode', paper: 'butter' },
  { id: 'box_kitty', name: 'If I Fits', paper: 'sky', spots: ['coral', 'federal'], layers: [71, 72] },
  { id: 'space_kitten', name: 'Space Kitten', paper: 'ink', dark: true, grain: PALE },
  { id: 'fish_dreams', name: 'Fish Dreams', paper: 'lilacp', spots: ['aqua', 'violet'], layers: [91] },
  { id: 'paw_parade', name: 'Paw Parade', paper: 'teal', dark: true, spots: ['mint', 'coral'], grain: FAINT, layers: [95] },
  { id: 'crush_mode', name: 'Crush Mode', paper: 'blush' },
  { id: 'love_letters', name: 'Love Letters', paper: 'wine', dark: true, spots: ['red', 'burgundy'], grain: FAINT, layers: [111, 112] },
  { id: 'heart_static', name: 'Heart Static', paper: 'ink', dark: true, spots: ['purple', 'pink'], grain: FAINT },
  { id: 'cherry_kiss', name: 'Cherry Kiss', paper: 'cream', spots: ['pink', 'green'], layers: [131] },
  { id: 'cupid_arcade', name: 'Cupid Arcade', paper: 'cobalt', dark: true, spots: ['blue', 'pink'], grain: FAINT, layers: [141] },
  { id: 'rose_garden', name: 'Rose Riot', paper: 'pinkp', spots: ['red', 'burgundy'], layers: [151, 152] },
  { id: 'butterfly_effect', name: 'Butterfly Effect', paper: 'sky', spots: ['violet', 'aqua'], layers: [161, 162] },
  { id: 'mushroom_rave', name: 'Mushroom Rave', paper: 'plum', dark: true, grain: PALE },
  { id: 'sunday_market', name: 'Sunday Market', paper: 'butter', spots: ['orange', 'green'], layers: [181] },
  { id: 'midnight_snack', name: 'Midnight Snack', paper: 'navy', dark: true, spots: ['purple', 'blue'], grain: FAINT, layers: [191, 192] },
  { id: 'coffee_talk', name: 'Coffee Talk', paper: 'peach', spots: ['orange', 'burgundy'], layers: [201] },
  { id: 'cosmic_zine', name: 'Cosmic Zine', paper: 'ink', dark: true, grain: FAINT },
  { id: 'ufo_sighting', name: 'Take Me Home', paper: 'forest', dark: true, spots: ['teal', 'green'], grain: FAINT, layers: [221, 222] },
  { id: 'ghost_party', name: 'Ghost Party', paper: 'lilacp', spots: ['violet', 'aqua'], grain: 'rgba(60,20,90,0.18)', layers: [231, 232] },
  { id: 'sea_beast', name: 'Deep Sea Disco', paper: 'cobalt', dark: true, spots: ['blue', 'aqua'], grain: FAINT },
  { id: 'cactus_club', name: 'Cactus Club', paper: 'peach', spots: ['teal', 'coral'] },
  { id: 'palm_static', name: 'Palm Static', paper: 'blush' },
  { id: 'rainbow_goo', name: 'Rainbow Goo', paper: 'cream', spots: ['aqua', 'sun'] },
  { id: 'eye_contact', name: 'Eye Contact', paper: 'butter', spots: ['pink', 'blue'], layers: [281] },
  { id: 'flower_power', name: 'Flower Power', paper: 'mintp', spots: ['orange', 'aqua'], layers: [291] },
  { id: 'lucky_dice', name: 'Lucky Streak', paper: 'forest', dark: true, spots: ['green', 'red'], grain: FAINT, layers: [301] },
  { id: 'mixtape', name: 'Mixtape', paper: 'sky', spots: ['pink', 'aqua'], layers: [311] },
  { id: 'thunder_mood', name: 'Thunder Mood', paper: 'ink', dark: true, spots: ['blue', 'purple'], grain: FAINT, layers: [321, 322] },
  { id: 'smiley_riot', name: 'Smiley Riot', paper: 'pinkp', spots: ['orange', 'blue'], layers: [331] },
  { id: 'pixel_garden', name: 'Pixel Garden', paper: 'cream', spots: ['aqua', 'pink'], layers: [341] },
  { id: 'tomato_sauce', name: 'Hot Sauce', paper: 'tomato', dark: true, spots: ['burgundy', 'orange'], grain: 'rgba(60,0,0,0.18)', layers: [351] },
  { id: 'city_cats', name: 'Rooftop Cats', paper: 'choco', dark: true, spots: ['burgundy', 'orange'], grain: FAINT, layers: [361, 362] },
];

/**
 * Settings of one scatter layer. print translates grid, mis, by and items and passes the other
 * fields on as they stand, so one left out takes scatter's default. No row can set k, which stays
 * at 1.45: it enlarges the motifs and, being above 1.2, also thins the grid.
 */
export interface ScatterRow {
  /**
   * Counts before thinning: scatter divides both by 1.3 and rounds, keeping at least 2 columns and
   * 3 rows. [3, 7] becomes 2 columns and 5 rows, with places of 195 by 168.8 units. One more place
   * is added beyond each edge, so that motifs can run off the sheet, which makes 4 by 7, or 28
   * places. Small changes may do nothing: 2 columns give the same result as 3.
   */
  grid: readonly [cols: number, rows: number];
  /**
   * Smallest and largest scale before the factor k. [1.6, 2.3] becomes 2.32 to 3.335, and as a
   * sprite's square is 40 units wide, it takes up about 93 to 133 units on the sheet.
   */
  size: readonly [number, number];
  /**
   * Largest tilt in degrees to either side: 18 allows angles from -18 to 18, and 0 keeps the
   * motifs upright.
   */
  rot: number;
  /**
   * The chance, from 0 to 1, that a place stays empty. Without it scatter draws no number for the
   * test, so adding even a small skip shifts the later draws and rearranges the whole layer. An
   * empty place uses three numbers, one for the test and two more.
   */
  skip?: number;
  /**
   * Farthest shift from the middle of a place, as a part of its width and height; 0.28 when left
   * out. A grid of [4, 9] thins to 3 columns of 130 units, so 0.12 moves a motif by up to 15.6
   * units sideways, where the default allows 36.4.
   */
  jitter?: number;
  /** Of the copy that was printed beside its place. */
  mis?: Ink;
  /**
   * Has no effect without mis. Left out, the copy lies 3.2 to the right and 2.4 up. A zero counts
   * as given, so [6, 0] is a purely sideways shift. The move is in units of the sheet and comes
   * outside the motif's own turn and scale, so it has the same length and direction throughout the
   * layer.
   */
  by?: readonly [dx: number, dy: number];
  /**
   * The list that pick chooses from for each filled place. One to three inks follow the motif: the
   * second falls back to the paper and the third to the first, so ['catSleep', 'pink'] is painted
   * with pink, paper and pink. The first has no fallback, and print casts the lists to
   * ScatterItem, so the compiler does not notice an entry without inks. An entry may be repeated
   * to give it more chances, as the pink catSleep is under seed 11.
   */
  items: readonly (readonly [Motif, ...Ink[]])[];
}

/** By seed. */
// prettier-ignore
export const SCATTERS: Readonly<Record<number, ScatterRow>> = {
  11: { grid: [3, 7], size: [1.6, 2.3], rot: 18, mis: 'aqua', items: [['catSleep', 'pink'], ['catSleep', 'federal'], ['catSleep', 'pink']] },
  12: { grid: [5, 11], size: [0.55, 0.8], rot: 25, skip: 0.45, items: [['zz', 'federal'], ['moon', 'sun'], ['sparkle', 'pink']] },
  31: { grid: [4, 9], size: [1.25, 1.55], rot: 14, jitter: 0.12, mis: 'orange', items: [['catFace', 'teal'], ['catFace', 'federal'], ['catFace', 'teal']] },
  42: { grid: [3, 7], size: [1.5, 2.3], rot: 30, mis: 'sun', items: [['yarn', 'pink'], ['yarn', 'blue'], ['catSit', 'black', 'paper'], ['yarn', 'red'], ['paw', 'burgundy']] },
  71: { grid: [3, 7], size: [1.7, 2.2], rot: 8, mis: 'coral', items: [['catPeek', 'black', 'paper', 'sun'], ['catPeek', 'federal', 'paper', 'orange'], ['catPeek', 'black', 'paper', 'coral']] },
  82: { grid: [3, 6], size: [1.3, 1.9], rot: 30, skip: 0.35, mis: 'pink', items: [['planet', 'aqua', 'paper', 'pink'], ['rocket', 'white', 'paper', 'orange'], ['planet', 'yellow', 'paper', 'aqua']] },
  91: { grid: [4, 9], size: [1.1, 1.6], rot: 35, mis: 'aqua', items: [['fish', 'purple'], ['fishBone', 'purple'], ['fish', 'pink'], ['catSleep', 'federal'], ['drop', 'aqua']] },
  95: { grid: [5, 11], size: [0.9, 1.25], rot: 30, jitter: 0.2, mis: 'coral', items: [['paw', 'mint'], ['paw', 'yellow'], ['heart', 'coral'], ['paw', 'mint']] },
  101: { grid: [3, 8], size: [1.3, 2.4], rot: 25, mis: 'pink', items: [['heart', 'red'], ['heartOpen', 'red'], ['heart', 'pink'], ['sparkle', 'red']] },
  111: { grid: [3, 8], size: [1.6, 2.1], rot: 22, mis: 'red', items: [['envelope', 'cream', 'burgundy', 'red'], ['envelope', 'lilac', 'burgundy', 'pink'], ['heart', 'pink']] },
  121: { grid: [3, 7], size: [1.8, 2.8], rot: 10, mis: 'aqua', by: [6, 0], items: [['heart', 'pink'], ['heartOpen', 'pink'], ['heart', 'coral']] },
  131: { grid: [4, 9], size: [1.2, 1.6], rot: 25, mis: 'pink', items: [['cherry', 'red', 'paper', 'green'], ['lips', 'red'], ['cherry', 'red', 'paper', 'green'], ['heart', 'pink']] },
  141: { grid: [4, 9], size: [1.1, 1.8], rot: 0, mis: 'aqua', by: [3, 3], items: [['pixHeart', 'pink'], ['pixHeart', 'yellow'], ['arrowHeart', 'pink', 'paper', 'yellow'], ['pixHeart', 'coral']] },
  151: { grid: [3, 8], size: [1.8, 2.5], rot: 30, mis: 'burgundy', items: [['rose', 'red', 'paper', 'green'], ['rose', 'burgundy', 'paper', 'teal'], ['tulip', 'red', 'paper', 'green']] },
  161: { grid: [3, 8], size: [1.5, 2.2], rot: 35, mis: 'violet', items: [['butterfly', 'blue', 'paper', 'pink'], ['butterfly', 'orange', 'paper', 'sun'], ['butterfly', 'pink', 'paper', 'violet']] },
  171: { grid: [3, 8], size: [1.6, 2.4], rot: 18, mis: 'aqua', items: [['mushroom', 'red', 'cream', 'cream'], ['mushroom', 'pink', 'cream', 'lilac'], ['mushroom', 'orange', 'cream', 'cream'], ['sparkle', 'yellow']] },
  181: { grid: [4, 9], size: [1.2, 1.6], rot: 40, mis: 'orange', items: [['strawberry', 'red', 'paper', 'green'], ['lemon', 'sun'], ['cherry', 'red', 'paper', 'green'], ['lemon', 'yellow']] },
  191: { grid: [3, 8], size: [1.5, 2.2], rot: 35, mis: 'aqua', items: [['donut', 'pink', 'paper', 'sun'], ['pizza', 'sun', 'paper', 'red'], ['donut', 'lilac', 'paper', 'orange']] },
  201: { grid: [4, 9], size: [1.2, 1.6], rot: 20, mis: 'orange', items: [['coffee', 'burgundy', 'paper', 'orange'], ['bean', 'black', 'paper'], ['coffee', 'federal', 'paper', 'orange'], ['bean', 'burgundy', 'paper']] },
  212: { grid: [3, 6], size: [1.6, 2.6], rot: 30, skip: 0.3, mis: 'pink', items: [['planet', 'orange', 'paper', 'aqua'], ['planet', 'violet', 'paper', 'yellow'], ['star', 'yellow'], ['moon', 'white']] },
  222: { grid: [3, 7], size: [1.7, 2.3], rot: 18, mis: 'pink', items: [['ufo', 'mint', 'paper', 'yellow'], ['ufo', 'lilac', 'paper', 'green'], ['planet', 'yellow', 'paper', 'pink']] },
  231: { grid: [4, 8], size: [1.4, 1.8], rot: 18, mis: 'aqua', items: [['ghost', 'white', 'purple', 'pink'], ['ghost', 'white', 'purple', 'orange'], ['ghost', 'white', 'purple', 'aqua']] },
  241: { grid: [4, 9], size: [1.2, 1.7], rot: 30, mis: 'pink', items: [['fish', 'sun', 'paper'], ['shell', 'coral', 'paper'], ['fish', 'aqua', 'paper'], ['drop', 'mint']] },
  251: { grid: [4, 8], size: [1.5, 2.1], rot: 8, mis: 'teal', items: [['cactus', 'green', 'paper', 'pink'], ['cactus', 'teal', 'paper', 'red'], ['sun', 'orange']] },
  261: { grid: [3, 7], size: [2, 2.8], rot: 10, skip: 0.25, mis: 'pink', items: [['palm', 'teal', 'paper', 'burgundy'], ['palm', 'green', 'paper', 'burgundy']] },
  281: { grid: [4, 10], size: [1.1, 1.6], rot: 25, mis: 'pink', items: [['eye', 'black', 'white', 'blue'], ['eye', 'black', 'white', 'green'], ['eye', 'black', 'white', 'pink']] },
  291: { grid: [3, 7], size: [2, 3], rot: 40, mis: 'orange', items: [['daisy', 'white', 'paper', 'sun'], ['daisy', 'pink', 'paper', 'sun'], ['daisy', 'orange', 'paper', 'purple']] },
  301: { grid: [4, 9], size: [1.2, 1.6], rot: 40, mis: 'red', items: [['dice', 'white', 'red'], ['eightBall', 'black', 'white'], ['star', 'yellow'], ['dice', 'yellow', 'black']] },
  311: { grid: [3, 8], size: [1.5, 1.9], rot: 25, mis: 'pink', items: [['cassette', 'federal', 'paper', 'pink'], ['cassette', 'orange', 'paper', 'federal'], ['note', 'federal'], ['note', 'pink']] },
  321: { grid: [3, 8], size: [1.8, 2.4], rot: 8, mis: 'blue', items: [['cloud', 'lilac'], ['bolt', 'yellow'], ['cloud', 'aqua'], ['drop', 'aqua']] },
  331: { grid: [4, 9], size: [1.2, 1.6], rot: 30, mis: 'blue', items: [['smile', 'yellow', 'black'], ['wink', 'yellow', 'black'], ['shock', 'orange', 'black'], ['lol', 'yellow', 'black']] },
  341: { grid: [5, 10], size: [1, 1.3], rot: 0, mis: 'aqua', by: [3, 3], items: [['pixFlower', 'pink', 'paper', 'green'], ['pixFlower', 'orange', 'paper', 'green'], ['pixFlower', 'purple', 'paper', 'teal'], ['pixHeart', 'red']] },
  351: { grid: [4, 9], size: [1.2, 1.7], rot: 30, mis: 'black', items: [['pizza', 'sun', 'paper', 'burgundy'], ['bolt', 'yellow'], ['heart', 'cream'], ['star', 'yellow']] },
  362: { grid: [5, 8], size: [1.5, 2], rot: 0, jitter: 0.1, mis: 'orange', items: [['building', 'burgundy', 'sun'], ['building', 'orange', 'yellow'], ['catSit', 'cream', 'paper'], ['building', 'burgundy', 'sun']] },
};

/**
 * Settings of one confetti layer, strewn over the whole sheet without a grid, so pieces may
 * overlap or gather. They get no copy beside them. For each piece the motif is picked first, then
 * come x, y, scale, angle and ink.
 */
export interface ConfettiRow {
  /**
   * The exact number of pieces. They come one after another from a single generator, so raising 40
   * to 50 keeps the first 40 as they were and adds 10 on top.
   */
  n: number;
  /**
   * The ink picked for a piece is its first colour. The second and third are 'none', so whatever a
   * motif paints with those stays open.
   */
  inks: readonly Ink[];
  /**
   * Choose motifs that read well in a single colour, since a piece gets no other.
   */
  keys: readonly Motif[];
  /**
   * Smallest and largest scale, used as they stand, because confetti has no factor k. [0.15, 0.4]
   * makes a sprite's square 6 to 16 units wide; the same numbers in a scatter would give 8.7 to
   * 23.2.
   */
  size: readonly [number, number];
}

/** By seed. */
// prettier-ignore
export const CONFETTI: Readonly<Record<number, ConfettiRow>> = {
  22: { n: 40, inks: ['yellow', 'white', 'pink'], keys: ['sparkle', 'dot', 'star'], size: [0.15, 0.4] },
  32: { n: 34, inks: ['orange', 'pink'], keys: ['heart', 'dot'], size: [0.25, 0.4] },
  51: { n: 60, inks: ['yellow', 'white', 'lilac'], keys: ['star', 'sparkle', 'dot'], size: [0.15, 0.45] },
  62: { n: 26, inks: ['red', 'orange'], keys: ['sparkle', 'dot'], size: [0.2, 0.35] },
  72: { n: 30, inks: ['federal', 'coral'], keys: ['heart', 'plus'], size: [0.2, 0.35] },
  81: { n: 80, inks: ['white', 'yellow', 'aqua'], keys: ['dot', 'sparkle', 'star'], size: [0.1, 0.4] },
  112: { n: 30, inks: ['pink', 'cream'], keys: ['heart', 'sparkle'], size: [0.2, 0.4] },
  152: { n: 20, inks: ['green'], keys: ['dot'], size: [0.3, 0.45] },
  162: { n: 40, inks: ['violet', 'pink'], keys: ['sparkle', 'dot'], size: [0.15, 0.3] },
  192: { n: 40, inks: ['yellow', 'pink', 'aqua'], keys: ['dot', 'plus'], size: [0.15, 0.3] },
  211: { n: 90, inks: ['white', 'yellow'], keys: ['dot', 'sparkle'], size: [0.08, 0.35] },
  221: { n: 70, inks: ['mint', 'white'], keys: ['dot', 'sparkle'], size: [0.1, 0.35] },
  232: { n: 50, inks: ['pink', 'orange', 'purple'], keys: ['sparkle', 'dot', 'plus'], size: [0.15, 0.3] },
  271: { n: 50, inks: ['red', 'orange', 'sun', 'green', 'blue', 'purple'], keys: ['drop', 'dot', 'sparkle'], size: [0.2, 0.5] },
  322: { n: 50, inks: ['aqua'], keys: ['drop'], size: [0.2, 0.3] },
  361: { n: 40, inks: ['sun', 'cream'], keys: ['star', 'dot'], size: [0.12, 0.3] },
};
