import type { TextStyle } from 'react-native';
import { LOGO_FONT } from '#/lib/brand';
import { orSystem } from '#/platform/fonts';
import { MEDIUM_SANS } from '#/platform/mediumSans';

interface StoryFont {
  label: string;
  /** The platform's default face when absent. */
  family?: string;
  weight: NonNullable<TextStyle['fontWeight']>;
}

const CLASSIC: StoryFont = { label: 'Classic', weight: '800' };

/** The faces of a text on a story, by the key that stories keep, in the editor's order. */
export const STORY_FONTS: ReadonlyMap<string, StoryFont> = new Map<string, StoryFont>([
  ['classic', CLASSIC],
  ['script', { label: 'Script', family: orSystem(LOGO_FONT), weight: '400' }],
  ['serif', { label: 'Serif', family: 'serif', weight: '600' }],
  ['mono', { label: 'Mono', family: 'monospace', weight: '600' }],
  ['round', { label: 'Round', family: MEDIUM_SANS, weight: '700' }],
]);

export const STORY_FONT_KEYS: readonly string[] = [...STORY_FONTS.keys()];

export function fontStyle(key: string | null | undefined): Pick<TextStyle, 'fontFamily' | 'fontWeight'> {
  const { family, weight } = STORY_FONTS.get(key ?? '') ?? CLASSIC;
  return { fontFamily: family, fontWeight: weight };
}
