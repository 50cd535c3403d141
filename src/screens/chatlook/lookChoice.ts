import { PHOTO_THEME } from '#/lib/chatScenes/chatThemes';

/** null for what stays as it is. */
export interface ChatLookChoice {
  theme: string | null;
  font: string | null;
}

interface Looks {
  given: { theme: string; font: string };
  chosen: { theme: string; font: string };
  hasPhoto: boolean;
}

/** Over a photo every theme is a change, also the one that the server keeps. */
export function lookChoice({ given, chosen, hasPhoto }: Looks): ChatLookChoice {
  const isNew = hasPhoto ? chosen.theme !== PHOTO_THEME.id : chosen.theme !== given.theme;
  return { theme: isNew ? chosen.theme : null, font: chosen.font !== given.font ? chosen.font : null };
}
