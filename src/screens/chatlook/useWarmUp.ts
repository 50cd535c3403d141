import { useEffect, useState } from 'react';
import { CHAT_FONTS, loadAllChatFonts, loadChatFont } from '#/lib/chat/chatFonts';
import { PICKER_THEMES } from '#/lib/chatScenes/chatThemes';
import { warmScene } from '#/lib/chatScenes/warm';
import { pause } from '#/lib/pause';

const LIVE_MS = 520;
const SCENES_MS = 700;
const EACH_SCENE_MS = 120;
const FONTS_MS = 2200;
const EACH_FONT_MS = 60;

/** Gets ready, one after the other, what may be looked at next, while the sheet is open. */
export function useWarmUp(open: boolean, onFonts: boolean): { live: boolean; fontsReady: boolean } {
  const [live, setLive] = useState(false);
  const [fontsReady, setFontsReady] = useState(false);
  useEffect(() => {
    if (!open) return undefined;
    let isOpen = true;
    let next: ReturnType<typeof setTimeout>;
    const scenes = PICKER_THEMES.filter(({ scene }) => scene).values();
    const warmNext = () => {
      const { value, done } = scenes.next();
      if (done) return;
      warmScene(value.id);
      next = setTimeout(warmNext, EACH_SCENE_MS);
    };
    async function warmFonts() {
      for (const { id } of CHAT_FONTS) {
        if (!isOpen) return;
        await loadChatFont(id);
        await pause(EACH_FONT_MS);
      }
      if (isOpen) setFontsReady(true);
    }
    const timers = [
      setTimeout(() => setLive(true), LIVE_MS),
      setTimeout(warmNext, SCENES_MS),
      setTimeout(() => void warmFonts(), FONTS_MS),
    ];
    return () => {
      isOpen = false;
      setLive(false);
      [...timers, next].forEach(clearTimeout);
    };
  }, [open]);
  useEffect(() => {
    if (!open || !onFonts || fontsReady) return undefined;
    let isOpen = true;
    void loadAllChatFonts().then(() => isOpen && setFontsReady(true));
    return () => {
      isOpen = false;
    };
  }, [open, onFonts, fontsReady]);
  return { live, fontsReady };
}
