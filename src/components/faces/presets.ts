import type { AccessoryName } from './accessories';

export interface FacePreset {
  /** The disc behind the cat. */
  bg: string;
  fur: string;
  pattern: 'none' | 'tabby' | 'patches' | 'spots';
  /** The colour of the pattern. */
  shade?: string;
  earTip: 'sharp' | 'notch';
  eyes: 'round' | 'glow' | 'wide' | 'sleepy' | 'wink';
  eyeColor?: string;
  /** Of glowing eyes. */
  iris?: string;
  mouth: 'w' | 'smirk' | 'smile' | 'neutral';
  blush?: boolean;
  tail: 'left' | 'right';
  accessory: AccessoryName;
}

/**
 * The thirty faces, v01 first. The server keeps only a face's number, so a change here changes the picture of
 * everybody who chose it.
 */
// prettier-ignore
const presets: [FacePreset, ...FacePreset[]] = [
  { bg: '#FFD93D', fur: '#161616', pattern: 'none', earTip: 'sharp', eyes: 'glow', iris: '#e0b23c', mouth: 'w', tail: 'right', accessory: 'none' },
  { bg: '#2b2b31', fur: '#8a7f74', pattern: 'tabby', shade: '#5c534a', earTip: 'notch', eyes: 'round', mouth: 'w', blush: true, tail: 'right', accessory: 'bowRed' },
  { bg: '#F4D9C6', fur: '#161616', pattern: 'none', earTip: 'notch', eyes: 'glow', iris: '#7cc98a', mouth: 'neutral', tail: 'left', accessory: 'star' },
  { bg: '#B7CBA0', fur: '#7a6a58', pattern: 'patches', shade: '#4d4237', earTip: 'sharp', eyes: 'round', mouth: 'smirk', tail: 'left', accessory: 'sparkleWhite' },
  { bg: '#1e2440', fur: '#0d0d10', pattern: 'none', earTip: 'sharp', eyes: 'wide', mouth: 'neutral', blush: true, tail: 'right', accessory: 'none' },
  { bg: '#c9c9cf', fur: '#161616', pattern: 'none', earTip: 'notch', eyes: 'wide', mouth: 'smile', tail: 'left', accessory: 'bowWhite' },
  { bg: '#dfe6ee', fur: '#f4f4f4', pattern: 'none', earTip: 'sharp', eyes: 'sleepy', mouth: 'neutral', blush: true, tail: 'right', accessory: 'none' },
  { bg: '#7d1f24', fur: '#141414', pattern: 'none', earTip: 'sharp', eyes: 'wide', mouth: 'neutral', tail: 'left', accessory: 'none' },
  { bg: '#d9748a', fur: '#f4f4f4', pattern: 'patches', shade: '#e6994f', earTip: 'sharp', eyes: 'round', mouth: 'w', tail: 'right', accessory: 'sparkleGold' },
  { bg: '#efe3da', fur: '#fbfbfb', pattern: 'none', earTip: 'sharp', eyes: 'round', mouth: 'w', blush: true, tail: 'left', accessory: 'bowWhite' },
  { bg: '#9b9b9b', fur: '#0e0e0e', pattern: 'none', earTip: 'sharp', eyes: 'wide', mouth: 'neutral', tail: 'right', accessory: 'beanieGreen' },
  { bg: '#0e0e10', fur: '#050506', pattern: 'none', earTip: 'sharp', eyes: 'wide', mouth: 'neutral', tail: 'left', accessory: 'star' },
  { bg: '#5EC9C0', fur: '#3a3a3a', pattern: 'none', earTip: 'notch', eyes: 'round', mouth: 'smile', tail: 'right', accessory: 'sunglasses' },
  { bg: '#EFE1C7', fur: '#8a6a4a', pattern: 'tabby', shade: '#5c4630', earTip: 'notch', eyes: 'round', mouth: 'smile', tail: 'left', accessory: 'sparkleGold' },
  { bg: '#f4b3c2', fur: '#e8e8e8', pattern: 'none', earTip: 'notch', eyes: 'wink', mouth: 'smirk', tail: 'right', accessory: 'flower' },
  { bg: '#FF8A3D', fur: '#161616', pattern: 'none', earTip: 'sharp', eyes: 'glow', iris: '#ffb020', mouth: 'neutral', tail: 'left', accessory: 'headphones' },
  { bg: '#dfe9ff', fur: '#c7cbd6', pattern: 'spots', shade: '#8b8f9c', earTip: 'sharp', eyes: 'round', mouth: 'w', blush: true, tail: 'right', accessory: 'bowPink' },
  { bg: '#3a4a7c', fur: '#161616', pattern: 'none', earTip: 'sharp', eyes: 'glow', iris: '#7ce0ff', mouth: 'neutral', tail: 'left', accessory: 'none' },
  { bg: '#f6e58d', fur: '#e8b23c', pattern: 'tabby', shade: '#c98a1f', earTip: 'sharp', eyes: 'round', mouth: 'w', tail: 'right', accessory: 'collar' },
  { bg: '#e3d5ca', fur: '#a9866a', pattern: 'patches', shade: '#7a5c42', earTip: 'notch', eyes: 'round', mouth: 'smirk', tail: 'left', accessory: 'sparkleWhite' },
  { bg: '#20232b', fur: '#39404d', pattern: 'none', earTip: 'sharp', eyes: 'wide', mouth: 'neutral', tail: 'right', accessory: 'sunglasses' },
  { bg: '#ffffff', fur: '#161616', pattern: 'none', earTip: 'sharp', eyes: 'wide', mouth: 'neutral', tail: 'left', accessory: 'bowWhite' },
  { bg: '#f7c9d9', fur: '#fdfdfd', pattern: 'none', earTip: 'sharp', eyes: 'sleepy', mouth: 'neutral', blush: true, tail: 'right', accessory: 'flower' },
  { bg: '#2f6f4f', fur: '#161616', pattern: 'none', earTip: 'notch', eyes: 'glow', iris: '#9be08a', mouth: 'w', tail: 'left', accessory: 'beanieGreen' },
  { bg: '#c2b8f0', fur: '#f4f4f4', pattern: 'spots', shade: '#5c5670', earTip: 'sharp', eyes: 'round', mouth: 'smile', tail: 'right', accessory: 'sparkleGold' },
  { bg: '#0b0b0e', fur: '#1c1c22', pattern: 'none', earTip: 'notch', eyes: 'wide', mouth: 'neutral', tail: 'left', accessory: 'star' },
  { bg: '#ffe0b3', fur: '#c97a3a', pattern: 'tabby', shade: '#8a4f22', earTip: 'sharp', eyes: 'round', mouth: 'w', tail: 'right', accessory: 'sunglasses' },
  { bg: '#e8eef2', fur: '#4a4f5c', pattern: 'none', earTip: 'sharp', eyes: 'wink', mouth: 'smirk', tail: 'left', accessory: 'headphones' },
  { bg: '#ffd6e0', fur: '#c9a4b0', pattern: 'patches', shade: '#8a6270', earTip: 'notch', eyes: 'round', mouth: 'w', blush: true, tail: 'right', accessory: 'bowPink' },
  { bg: '#101820', fur: '#f4f4f4', pattern: 'none', earTip: 'sharp', eyes: 'sleepy', mouth: 'neutral', tail: 'left', accessory: 'star' },
];

/** Only the digits of an id count. Numbers beyond the last face start over; anything else is the first. */
export function facePreset(id: string | null | undefined): FacePreset {
  const number = Number((id ?? '').replace(/[^0-9]/g, '')) || 1;
  return presets[(number - 1) % presets.length] ?? presets[0];
}
