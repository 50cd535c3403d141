/** One path of an icon on the 24 by 24 grid; its paint comes from the group that `Icon` draws it in. */
export interface Shape {
  /**
   * May hold several strokes: in `plus`, `M12 5v14M5 12h14` is a vertical and a horizontal line.
   */
  d: string;
  strokeDasharray?: number[];
  transform?: string;
}
export type Drawing = Shape[];

/**
 * The maps below are keyed by plain strings, so the compiler doesn't check that a name listed here
 * has a drawing there.
 */
export type IconName =
  | 'plus'
  | 'chevron-down'
  | 'chevron-up'
  | 'chevron-left'
  | 'chevron-right'
  | 'close'
  | 'heart'
  | 'send'
  | 'gear'
  | 'comment'
  | 'bookmark'
  | 'download'
  | 'reply'
  | 'edit'
  | 'copy'
  | 'mic'
  | 'mic-off'
  | 'user-plus'
  | 'flag'
  | 'globe'
  | 'speaker'
  | 'video'
  | 'camera'
  | 'image'
  | 'repost'
  | 'waveform'
  | 'feed'
  | 'search'
  | 'info'
  | 'users'
  | 'users-plus'
  | 'dots-v'
  | 'user'
  | 'at'
  | 'mail'
  | 'phone'
  | 'shield'
  | 'key'
  | 'monitor'
  | 'ban'
  | 'lock'
  | 'spark'
  | 'check'
  | 'help'
  | 'doc'
  | 'box'
  | 'logout'
  | 'smile'
  | 'frown'
  | 'story-add'
  | 'bell-off'
  | 'sun'
  | 'clock'
  | 'bell'
  | 'trash'
  | 'pin'
  | 'expand'
  | 'eye-off'
  | 'volume'
  | 'volume-off'
  | 'chart'
  | 'play'
  | 'pause'
  | 'heart-solid'
  | 'dots-h'
  | 'call-end'
  | 'home-fill'
  | 'feed-fill'
  | 'text'
  | 'sticker'
  | 'brush'
  | 'collage'
  | 'undo'
  | 'scissors'
  | 'split'
  | 'crop';

/**
 * Shared by `heart` and `heart-solid`, so the outlined and the solid heart keep the same contour.
 */
export const HEART =
  'M20.8 4.6a5.5 5.5 0 0 0-7.8 0L12 5.6l-1.1-1a5.5 5.5 0 0 0-7.8 7.8L12 21l8.8-8.6a5.5 5.5 0 0 0 0-7.8Z';

/**
 * A Map finds only what was put in, so a name like `constructor` finds nothing, as it would on a
 * plain object. `help` must stay, since names without a drawing show it.
 */
export const strokeIcons = new Map<string, Drawing>([
  ['plus', [{ d: 'M12 5v14M5 12h14' }]],
  ['close', [{ d: 'M18 6 6 18M6 6l12 12' }]],
  ['check', [{ d: 'M20 6 9 17l-5-5' }]],
  ['heart', [{ d: HEART }]],
  ['help', [{ d: 'M2 12a10 10 0 1 0 20 0a10 10 0 1 0-20 0M9.1 9a3 3 0 0 1 5.8 1c0 2-3 3-3 3M12 17h.01' }]],
]);

/**
 * These are painted as areas, so each part is a closed contour: `pause` is two separate bars, 4
 * wide and 16 high.
 */
export const filledIcons = new Map<string, Drawing>([
  ['play', [{ d: 'M8 5v14l11-7z' }]],
  ['pause', [{ d: 'M6 4h4v16H6zM14 4h4v16h-4z' }]],
  ['heart-solid', [{ d: HEART }]],
]);
