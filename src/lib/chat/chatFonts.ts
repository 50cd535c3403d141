import { useEffect, useReducer } from 'react';
import type { TextStyle } from 'react-native';
import { isFontLoaded, loadFont, orSystem } from '#/platform/fonts';
import { tryLater } from '../serverBack';
import { fontStyle } from '../stories/storyFonts';
import * as fontFiles from './chatFontFiles';

const files = { ...fontFiles };

/** A face that chats and notes can be written in. */
export interface ChatFont {
  /** Kept with chats and notes. */
  id: string;
  name: string;
  /** Its file is a family of its own, whatever its weight; the system's font has none. */
  family?: keyof typeof files;
  /** Of a chat's text, in points. */
  size: number;
}

const DEFAULT: ChatFont = { id: 'default', name: 'Default', size: 14 };

/** In the order in which they are offered. */
export const CHAT_FONTS: readonly ChatFont[] = [
  DEFAULT,
  font('marshmallow', 'Marshmallow', 'Fredoka_600SemiBold', 15),
  font('typewriter', 'Typewriter', 'SpecialElite_400Regular', 14.5),
  font('neon', 'Neon Sign', 'TiltNeon_400Regular', 15),
  font('headline', 'Headline', 'Anton_400Regular', 15),
  font('scribble', 'Scribble', 'Caveat_600SemiBold', 19),
  font('loveletter', 'Love Letter', 'DancingScript_600SemiBold', 18),
  font('bubblegum', 'Bubblegum', 'BubblegumSans_400Regular', 17),
  font('retro', 'Retro Wave', 'Righteous_400Regular', 15),
  font('arcade', 'Arcade', 'VT323_400Regular', 19),
  font('comic', 'Comic Strip', 'ComicNeue_700Bold', 15),
  font('notebook', 'Notebook', 'PatrickHand_400Regular', 17),
  font('marker', 'Marker', 'PermanentMarker_400Regular', 15),
  font('groovy', 'Groovy', 'Shrikhand_400Regular', 15),
  font('poet', 'Poet', 'CormorantGaramond_600SemiBold_Italic', 17),
  font('pirate', 'Pirate', 'PirataOne_400Regular', 17),
  font('spaceship', 'Spaceship', 'Orbitron_600SemiBold', 13),
  font('jellybean', 'Jellybean', 'Sniglet_400Regular', 15),
  font('surf', 'Surf Shop', 'Pacifico_400Regular', 15),
  font('diner', 'Diner', 'Lobster_400Regular', 16.5),
  font('doodle', 'Doodle', 'IndieFlower_400Regular', 16.5),
  font('hacker', 'Hacker', 'JetBrainsMono_500Medium', 13.5),
  font('magazine', 'Magazine', 'DMSerifDisplay_400Regular', 16),
  font('chunky', 'Chunky', 'Nunito_800ExtraBold', 14.5),
  font('spooky', 'Spooky', 'Creepster_400Regular', 17),
  font('wedding', 'Wedding', 'GreatVibes_400Regular', 21),
  font('block', 'Block Party', 'RubikMonoOne_400Regular', 12),
];

function font(id: string, name: string, family: keyof typeof files, size: number): ChatFont {
  return { id, name, family, size };
}

const byId = new Map(CHAT_FONTS.map((each) => [each.id, each]));
const loading = new Map<string, Promise<void>>();

/** Other people set these ids: one that is unknown here gives the default font. */
export function chatFont(id: string | null | undefined): ChatFont {
  return byId.get(id ?? '') ?? DEFAULT;
}

/** Ends without an error even when the file can't be had; the next call tries again. */
export async function loadChatFont(id: string | null | undefined): Promise<void> {
  const { family } = chatFont(id);
  if (!family || isFontLoaded(family)) return;
  let load = loading.get(family);
  if (!load) {
    load = loadFont(family, files[family])
      .catch(() => undefined)
      .finally(() => loading.delete(family));
    loading.set(family, load);
  }
  await load;
}

export async function loadAllChatFonts(): Promise<void> {
  await Promise.all(CHAT_FONTS.map(({ id }) => loadChatFont(id)));
}

/** How a chat's text is set; nothing for the system's font and until the file has come. */
export function useChatFontStyle(id: string | null | undefined): TextStyle | undefined {
  const { family, size } = chatFont(id);
  const ready = !family || isFontLoaded(family);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!family || ready) return undefined;
    let gone = false;
    let stop = () => {};
    const load = async (tries: number) => {
      await loadChatFont(id);
      if (gone) return;
      if (isFontLoaded(family)) drawAgain();
      else stop = tryLater(tries, () => void load(tries + 1));
    };
    void load(0);
    return () => {
      gone = true;
      stop();
    };
  }, [id, family, ready]);
  if (!family || !ready) return undefined;
  // Without a normal weight, a bold parent would have browsers draw a false bold.
  const lineHeight = Math.round(size * 1.35);
  return { fontFamily: orSystem(family), fontSize: size, lineHeight, fontWeight: 'normal' };
}

/** How a note's text is set. Notes know the chats' fonts and the stories'. */
export function useNoteFontStyle(id: string | null | undefined, size: number): TextStyle {
  const isChatFont = byId.has(id ?? '');
  const chatStyle = useChatFontStyle(isChatFont ? id : 'default');
  const set = (fontSize: number) => ({ fontSize, lineHeight: Math.round(fontSize * 1.3) });
  if (!isChatFont) return { ...fontStyle(id), ...set(size) };
  if (!chatStyle) return { fontWeight: '700', ...set(size) };
  const scaled = Math.round(((size * chatFont(id).size) / 14) * 10) / 10;
  return { fontFamily: chatStyle.fontFamily, fontWeight: 'normal', ...set(scaled) };
}
