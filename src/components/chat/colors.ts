import { createContext, useContext, useMemo } from 'react';
import { StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { useChatFontStyle } from '#/lib/chat/chatFonts';
import { useChatPhoto, type ChatPhoto } from '#/lib/chat/chatPhotos';
import { chatTheme, PHOTO_THEME, themeInk, type ChatTheme, type ThemeInk } from '#/lib/chatScenes/chatThemes';
import { useTheme, type ThemePalette } from '../theme';

export type { ThemeInk };

/** How a chat is dressed. Screens give it to all that they draw. */
export interface ChatLook {
  /** null on the app's own background. */
  ink: ThemeInk | null;
  /** Of message texts; undefined for the app's own font. */
  font: TextStyle | undefined;
  /** The bubbles of others where the chat has no colours of its own. */
  ground: keyof ThemePalette & ('card' | 'fill');
}

export const ChatLookContext = createContext<ChatLook>({ ink: null, font: undefined, ground: 'fill' });

/** What the theme and the font of a chat make of it; a photo of this phone, by its key, goes before the theme. */
export function useChatLook(
  look: { theme: string; font: string },
  ground: ChatLook['ground'],
  photoKey: string | null = null,
): { theme: ChatTheme; look: ChatLook; photo: ChatPhoto | null } {
  const photo = useChatPhoto(photoKey);
  const theme = photo ? PHOTO_THEME : chatTheme(look.theme);
  const font = useChatFontStyle(look.font);
  const family = font?.fontFamily;
  return useMemo(
    () => ({ theme, look: { ink: themeInk(theme), font, ground }, photo }),
    // eslint-disable-next-line react-hooks/exhaustive-deps -- a font's style is made anew each time
    [theme, family, ground, photo],
  );
}

/**
 * For words beside the bubbles. Scenes and photos are light here and dark there: words over them bring their own ground.
 * null on the app's own background.
 */
export function usePill() {
  const { ink } = useContext(ChatLookContext);
  if (!ink) return null;
  return { color: ink.pillText, backgroundColor: ink.pill, borderRadius: 12, overflow: 'hidden' } as const;
}

export interface ChatColors extends ThemeInk {
  /** Names, times and lines beside the bubbles. */
  faint: string;
  /** What lies behind badges and faces: see-through over a picture. */
  edge: string;
  /** Around the bubbles of others over a theme: white ones stand out from white paper and clouds. */
  rim: ViewStyle | undefined;
  font: TextStyle | undefined;
}

const RIM: ViewStyle = { borderWidth: StyleSheet.hairlineWidth, borderColor: 'rgba(20,20,20,0.12)' };

export function useChatColors(): ChatColors {
  const theme = useTheme();
  const { ink, font, ground } = useContext(ChatLookContext);
  return useMemo(
    () => ({
      otherBubble: ink?.otherBubble ?? theme[ground],
      otherText: ink?.otherText ?? theme.text,
      pill: ink?.pill ?? theme.fill,
      pillText: ink?.pillText ?? theme.text2,
      faint: ink?.otherText ?? theme.text3,
      edge: ink ? 'transparent' : theme.bg,
      rim: ink ? RIM : undefined,
      font,
    }),
    [theme, ink, font, ground],
  );
}
